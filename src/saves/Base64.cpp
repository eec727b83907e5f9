/*
 * Converts between bytes and Base64 text with OpenSSL's block functions, which need buffers of the
 * full size beforehand.
 */
#include "saves/Base64.h"

#include <openssl/evp.h>

namespace game {

std::string EncodeBase64(std::string_view bytes) {
    // Each group of 3 bytes, even an incomplete one, takes 4 characters: 4 bytes need 8, plus the
    // zero, which the resize below cuts off.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0'); // a zero ends it
    const int size = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                     reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()));
    text.resize(size_t(size));
    return text;
}

std::optional<std::string> DecodeBase64(std::string_view text) {
    const size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    std::string bytes(text.size() / 4 * 3, '\0');
    const int size = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                                     reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
    if (size < 0 || size_t(size) != bytes.size())
        return std::nullopt;
    // EVP_DecodeBlock counts padding as zero bytes: "TQ==" yields 3 bytes, of which 2 are dropped.
    bytes.resize(bytes.size() - padding);
    return bytes;
}

} // namespace game
