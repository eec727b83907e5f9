/*
 * Keeps a secret as a prefix followed by Base64 of nonce, encrypted text and tag, in that order.
 * Set seals with a new nonce each time, Get takes the parts apart again, and SetSealed accepts
 * what a save holds. Both directions use the key that GetDeviceKey keeps in a file. Failures give
 * an empty text.
 */
#include "saves/SecretText.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "saves/Base64.h"

#include <memory>
#include <mutex>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace game {

namespace {

constexpr std::string_view kPrefix = "sealed:";
constexpr size_t kKeySize = 32;
constexpr size_t kNonceSize = 12;
constexpr size_t kTagSize = 16;

// Casts const away to suit OpenSSL's signatures; where OpenSSL writes, the caller must pass memory
// that may be changed.
unsigned char* Bytes(const char* text) {
    return reinterpret_cast<unsigned char*>(const_cast<char*>(text));
}

std::string MakeRandomBytes(size_t count) {
    std::string bytes(count, '\0');
    // An empty string stands for failure, so callers have to check for it before using the bytes.
    return RAND_bytes(Bytes(bytes.data()), int(count)) == 1 ? bytes : std::string();
}

// Made at first use; empty when the device can't keep one.
std::string GetDeviceKey() {
    static std::mutex mutex; // saves are read on a thread of their own
    // Without the lock two threads could each make a key at first use, and what was sealed with
    // the overwritten one could not be opened.
    const std::lock_guard lock(mutex);
    const std::filesystem::path file = engine::Folders::GetPersistent() / "device.key";
    engine::FileContent stored = engine::ReadFilePatiently(file, std::chrono::milliseconds(600));
    // A new key here would replace one that may well exist, and the secrets sealed with it would
    // be lost.
    if (stored.outcome == engine::FileContent::Outcome::Unknown)
        return {}; // perhaps it can be read another time
    if (stored.bytes.size() == kKeySize)
        return std::move(stored.bytes);
    const std::string key = MakeRandomBytes(kKeySize);
    // The key counts only once it is on disk; otherwise secrets would be sealed with a key that is
    // gone at the next start.
    return !key.empty() && engine::WriteFile(file, key) ? key : std::string();
}

// AES-256-GCM in place. False when the bytes don't belong to the tag.
bool Cipher(bool encrypt, const std::string& key, const char* nonce, char* text, size_t size, char* tag) {
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    int written = 0;
    // The chain stops at the first failure. When decrypting, the tag must be set before the final
    // call, which checks it; when encrypting, it exists only after that call.
    return EVP_CipherInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(key.data()), Bytes(nonce), encrypt) == 1 &&
           EVP_CipherUpdate(context.get(), Bytes(text), &written, Bytes(text), int(size)) == 1 &&
           (encrypt || EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, kTagSize, tag) == 1) &&
           EVP_CipherFinal_ex(context.get(), Bytes(text) + written, &written) == 1 &&
           (!encrypt || EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, kTagSize, tag) == 1);
}

} // namespace

std::string SecretText::Get() const {
    if (IsEmpty())
        return {};
    const std::string key = GetDeviceKey();
    // The prefix can be cut off unchecked because both setters leave m_sealed either empty or
    // starting with it.
    std::string bytes = DecodeBase64(std::string_view(m_sealed).substr(kPrefix.size())).value_or("");
    if (key.empty() || bytes.size() < kNonceSize + kTagSize)
        return {};
    // Of 40 decoded bytes, 12 are the nonce and 16 the tag, which leaves 12 of text.
    const size_t size = bytes.size() - kNonceSize - kTagSize;
    char* text = bytes.data() + kNonceSize;
    return Cipher(false, key, bytes.data(), text, size, text + size) ? std::string(text, size) : std::string();
}

void SecretText::Set(std::string_view secret) {
    // Cleared first, so that a failure below leaves no earlier secret behind.
    m_sealed.clear();
    if (secret.empty())
        return;
    const std::string key = GetDeviceKey();
    std::string bytes = MakeRandomBytes(kNonceSize);
    // Judged before the resize, which would fill a missing nonce with zeros and hide that it
    // failed.
    const bool isReady = !key.empty() && !bytes.empty();
    bytes.resize(kNonceSize);
    bytes.append(secret).append(kTagSize, '\0');
    char* text = bytes.data() + kNonceSize;
    if (isReady && Cipher(true, key, bytes.data(), text, secret.size(), text + secret.size()))
        m_sealed = std::string(kPrefix) + EncodeBase64(bytes);
    else
        engine::LogError("Can't protect a secret, so it is not kept");
}

void SecretText::SetSealed(std::string text) {
    if (text.starts_with(kPrefix))
        m_sealed = std::move(text);
    else
        Set(text);
}

} // namespace game
