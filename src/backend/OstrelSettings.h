// Which backend the game talks to, and how it proves to be this game. The values come from the build: see cmake/Backend.cmake.
#pragma once
#include "backend/rest/Signing.h"

#include <filesystem>

namespace game {

struct OstrelSettings {
    std::string Environment = "prod";
    std::string URL; // ends with "/"; empty for no backend at all
    std::string AppToken;
    std::filesystem::path CertificatePath; // PKCS#12
    std::string CertificateKey = "brixoquibs";
    double RetryTime = 10; // seconds within which a failed call is repeated

    // The key by which the backend knows this game. It comes with the program, so it proves little. Throws when it can't be read.
    rest::SigningInfo ReadAppIdentity() const;

    static const OstrelSettings& Get() { return Edit(); }
    // Another server than the build's, or none. For the start of the program.
    static void SetServer(std::string url);
    static void SetRetryTime(double seconds) { Edit().RetryTime = seconds; }

private:
    static OstrelSettings& Edit();
    static std::string GetCertificatePassword();
};

} // namespace game
