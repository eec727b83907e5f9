// Requests are signed with a key of the game or of the player, so that the backend knows who asks.
#pragma once
#include "backend/rest/AccountModels.h"

#include <map>
#include <mutex>
#include <utility>

namespace game::rest {

using Parameters = std::vector<std::pair<std::string, std::string>>;

// The game itself, for what concerns no player.
inline const std::string kAppToken = "apptoken";

// One who signs. Keys are DER: PKCS#8, and SubjectPublicKeyInfo.
struct SigningInfo {
    std::string OnBehalfOf; // kAppToken, or "player " and the id
    std::string Token;
    std::string PrivateKey;
    std::string PublicKey;
};

struct KeyPair {
    std::string PrivateKey;
    std::string PublicKey;

    // A new one. Throws when the device can't make any.
    static KeyPair Generate();
    VerificationParams GetVerificationParams() const;
};

// The identity in a PKCS#12 file. Throws when the file holds none under that name, or has another password.
KeyPair ReadCertificate(const std::string& bytes, const std::string& password, const std::string& name);

// What a signature covers: the decoded path, the query as it was before its encoding, and the body.
std::string GetTextToSign(std::string_view method, std::string_view path, Parameters query, std::string_view body);
std::string Sign(std::string_view text, const std::string& privateKey); // throws for a key that can't be read
bool IsSignedBy(std::string_view text, std::string_view signature, const std::string& publicKey);

std::string EncodeBase64Url(std::string_view bytes); // "-" and "_", no padding
std::optional<std::string> DecodeBase64Url(std::string text);
// Without the letters that no address has.
std::string RemoveIllegal(std::string text);

// The identities of this device. Any thread may ask.
class OstrelAuthenticator {
public:
    // Replaces the one of that name.
    void AddSigningInfo(SigningInfo info);
    std::optional<SigningInfo> GetSigningInfo(const std::string& onBehalfOf) const;

private:
    mutable std::mutex m_mutex;
    std::map<std::string, SigningInfo> m_tokens;
};

} // namespace game::rest
