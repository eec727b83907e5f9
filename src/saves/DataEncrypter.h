// XXTEA, the cipher of stored profiles.
#pragma once
#include <array>
#include <cstdint>
#include <string>

namespace game {

class DataEncrypter {
public:
    using Key = std::array<uint32_t, 4>;

    // The key that this game was built with.
    static const Key& GetProfileKey();

    explicit DataEncrypter(const Key& key = GetProfileKey()) : m_key(key) {}

    // Pads with zero bytes to whole words of 4. Fewer than two words are left as they are.
    void Encrypt(std::string& bytes) const;
    // The padding stays.
    void Decrypt(std::string& bytes) const;

private:
    Key m_key;
};

} // namespace game
