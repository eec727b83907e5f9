/*
 * Keeps the one set of backend settings, which the first access fills from the build's macros, and
 * reads with it the keys that identify the game. Both ways of setting the URL go through
 * EndWithSlash, so a path can be appended directly, while an empty URL stays empty.
 */
#include "backend/OstrelSettings.h"

#include "engine/data/Files.h"

#include <array>
#include <string_view>

namespace game {

namespace {

constexpr char kMask = 0x5A;

// The program holds the password only in this form.
constexpr auto kMaskedPassword = [] {
    constexpr std::string_view password = GAME_BACKEND_PASSWORD;
    std::array<char, password.size()> masked{};
    for (size_t i = 0; i < masked.size(); ++i)
        masked[i] = char(password[i] ^ kMask);
    return masked;
}();

std::string EndWithSlash(std::string url) {
    return url.empty() || url.ends_with('/') ? url : url + '/';
}

} // namespace

rest::SigningInfo OstrelSettings::ReadAppIdentity() const {
    const rest::KeyPair keys =
        rest::ReadCertificate(engine::ReadFile(CertificatePath).value_or(""), GetCertificatePassword(), CertificateKey);
    return {rest::kAppToken, AppToken, keys.PrivateKey, keys.PublicKey};
}

std::string OstrelSettings::GetCertificatePassword() {
    std::string password(kMaskedPassword.begin(), kMaskedPassword.end());
    // The same XOR a second time gives the character back: 0x41 becomes 0x1B, then 0x41 again.
    for (char& c : password)
        c = char(c ^ kMask);
    return password;
}

OstrelSettings& OstrelSettings::Edit() {
    // Never deleted, so that the settings remain usable while other statics are destroyed at exit.
    static auto* settings = new OstrelSettings{
        .URL = EndWithSlash(GAME_BACKEND_URL), .AppToken = GAME_BACKEND_TOKEN, .CertificatePath = GAME_BACKEND_CERTIFICATE};
    return *settings;
}

void OstrelSettings::SetServer(std::string url) {
    Edit().URL = EndWithSlash(std::move(url));
}

} // namespace game
