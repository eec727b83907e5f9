/*
 * Makes and reads key pairs, and signs and checks text with them through OpenSSL. Keys travel
 * between these functions as DER strings: Generate and ReadCertificate both end in ToPair, while
 * Sign and IsSignedBy parse their key anew at each call, so no key object outlives a call. What
 * gets signed comes from GetTextToSign, and whoever checks must build the same text byte for byte.
 * OstrelAuthenticator keeps the identities in a map behind one mutex.
 */
#include "backend/rest/Signing.h"

#include "saves/Base64.h"

#include <algorithm>
#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/pkcs12.h>
#include <openssl/provider.h>
#include <openssl/rsa.h>
#include <openssl/x509.h>
#include <stdexcept>

namespace game::rest {

namespace {

// The free function is a template argument, so the deleter carries no state. A unique_ptr doesn't
// call it for null, which lets the result of a failed OpenSSL call be wrapped first and checked
// later.
template <auto Free>
struct Freer {
    template <class T>
    void operator()(T* object) const {
        Free(object);
    }
};
using Key = std::unique_ptr<EVP_PKEY, Freer<EVP_PKEY_free>>;
using DigestContext = std::unique_ptr<EVP_MD_CTX, Freer<EVP_MD_CTX_free>>;

// Nothing is copied, so the text must outlive the pointer. The d2i functions move the pointer they
// are given, hence the local "begin" in their callers.
const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

// DER of whatever OpenSSL writes with a function of this family.
template <auto Write, class T>
std::string ToDer(const T* object) {
    // Without a buffer the function only tells the size. A null object counts as size 0, so a key
    // that couldn't be made or converted ends in the throw below.
    const int size = object ? Write(object, nullptr) : 0;
    if (size <= 0)
        throw std::runtime_error("a key can't be written");
    std::string der(size_t(size), '\0');
    // Writing moves this pointer past the last byte, so it must be a separate variable.
    auto* end = reinterpret_cast<unsigned char*>(der.data());
    Write(object, &end);
    return der;
}

// A null key is let through on purpose: ToDer throws for it, and the callers need no check of
// their own.
KeyPair ToPair(const Key& key) {
    const std::unique_ptr<PKCS8_PRIV_KEY_INFO, Freer<PKCS8_PRIV_KEY_INFO_free>> info(key ? EVP_PKEY2PKCS8(key.get()) : nullptr);
    return {ToDer<&i2d_PKCS8_PRIV_KEY_INFO>(info.get()), ToDer<&i2d_PUBKEY>(key.get())};
}

std::string HashAsHex(std::string_view text) {
    unsigned char hash[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_Digest(text.data(), text.size(), hash, &size, EVP_sha1(), nullptr);
    // Two digits a byte, with the leading zero: 10 becomes "0a". The 20 bytes of SHA-1 give 40
    // digits.
    return fmt::format("{:02x}", fmt::join(hash, hash + size, ""));
}

} // namespace

KeyPair KeyPair::Generate() {
    constexpr unsigned int kBits = 1024; // what the backend takes
    return ToPair(Key(EVP_RSA_gen(kBits)));
}

VerificationParams KeyPair::GetVerificationParams() const {
    return {"SHA1", "RSA", EncodeBase64(PublicKey)};
}

// The last argument of the provider's loading keeps OpenSSL's default algorithms available beside
// the legacy ones. As a static it is loaded once, at the first call, and stays.
KeyPair ReadCertificate(const std::string& bytes, const std::string& password, const std::string& name) {
    // Older tools protect such files with ciphers that OpenSSL keeps apart, where it has them at all.
    [[maybe_unused]] static const OSSL_PROVIDER* const legacy = OSSL_PROVIDER_try_load(nullptr, "legacy", 1);
    const unsigned char* begin = Bytes(bytes);
    const std::unique_ptr<PKCS12, Freer<PKCS12_free>> store(d2i_PKCS12(nullptr, &begin, long(bytes.size())));
    EVP_PKEY* key = nullptr;
    X509* certificate = nullptr;
    if (!store || PKCS12_parse(store.get(), password.c_str(), &key, &certificate, nullptr) != 1)
        throw std::runtime_error("the certificate can't be opened");
    // PKCS12_parse leaves both objects to the caller. They get their owners before the next check,
    // so that its throw frees them.
    const Key ownedKey(key);
    const std::unique_ptr<X509, Freer<X509_free>> ownedCertificate(certificate);
    int length = 0;
    const unsigned char* alias = certificate ? X509_alias_get0(certificate, &length) : nullptr;
    if (!key || !alias || std::string_view(reinterpret_cast<const char*>(alias), size_t(length)) != name)
        throw std::runtime_error("the certificate has another name");
    return ToPair(ownedKey);
}

// The query is a copy, sorted by name and then by value, so the caller's order doesn't matter: b=2
// and a=1 give "a=1&b=2". Without a query its line stays, empty, and the hash of the body keeps
// its place.
std::string GetTextToSign(std::string_view method, std::string_view path, Parameters query, std::string_view body) {
    std::ranges::sort(query);
    std::string parameters;
    for (const auto& [name, value] : query)
        parameters += fmt::format("{}{}={}", parameters.empty() ? "" : "&", name, value);
    return fmt::format("{}\n{}\n{}\n\n\n{}", method, path, parameters, HashAsHex(body));
}

std::string Sign(std::string_view text, const std::string& privateKey) {
    const unsigned char* begin = Bytes(privateKey);
    const Key key(d2i_AutoPrivateKey(nullptr, &begin, long(privateKey.size())));
    const DigestContext context(EVP_MD_CTX_new());
    // The first EVP_DigestSign only tells the largest size, the second the true one, to which the
    // string is cut. With a 1024-bit RSA key both are 128.
    size_t size = 0;
    if (!key || EVP_DigestSignInit(context.get(), nullptr, EVP_sha1(), nullptr, key.get()) != 1 ||
        EVP_DigestSign(context.get(), nullptr, &size, Bytes(text), text.size()) != 1)
        throw std::runtime_error("a private key can't be used");
    std::string signature(size, '\0');
    EVP_DigestSign(context.get(), reinterpret_cast<unsigned char*>(signature.data()), &size, Bytes(text), text.size());
    signature.resize(size);
    return signature;
}

// A key that can't be read gives false here, where Sign throws.
bool IsSignedBy(std::string_view text, std::string_view signature, const std::string& publicKey) {
    const unsigned char* begin = Bytes(publicKey);
    const Key key(d2i_PUBKEY(nullptr, &begin, long(publicKey.size())));
    const DigestContext context(EVP_MD_CTX_new());
    return key && EVP_DigestVerifyInit(context.get(), nullptr, EVP_sha1(), nullptr, key.get()) == 1 &&
           EVP_DigestVerify(context.get(), Bytes(signature), signature.size(), Bytes(text), text.size()) == 1;
}

std::string EncodeBase64Url(std::string_view bytes) {
    std::string text = EncodeBase64(bytes);
    // Without padding, find gives npos and min keeps the whole text.
    text.resize(std::min(text.size(), text.find('=')));
    std::ranges::replace(text, '+', '-');
    std::ranges::replace(text, '/', '_');
    return text;
}

std::string RemoveIllegal(std::string text) {
    constexpr std::string_view kLegal = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~:/?#[]@!$&'()*+,;=`.";
    std::erase_if(text, [&](char letter) { return kLegal.find(letter) == kLegal.npos; });
    return text;
}

std::optional<std::string> DecodeBase64Url(std::string text) {
    std::ranges::replace(text, '-', '+');
    std::ranges::replace(text, '_', '/');
    // Restores the padding: 6 letters get "==", 7 get "=", and the outer remainder keeps 8 from
    // getting four.
    text.append((4 - text.size() % 4) % 4, '=');
    return DecodeBase64(text);
}

void OstrelAuthenticator::AddSigningInfo(SigningInfo info) {
    const std::lock_guard lock(m_mutex);
    m_tokens.insert_or_assign(info.OnBehalfOf, info);
}

// The copy is made under the lock, so a later AddSigningInfo can't change what the caller holds.
std::optional<SigningInfo> OstrelAuthenticator::GetSigningInfo(const std::string& onBehalfOf) const {
    const std::lock_guard lock(m_mutex);
    const auto found = m_tokens.find(onBehalfOf);
    return found == m_tokens.end() ? std::nullopt : std::optional(found->second);
}

} // namespace game::rest
