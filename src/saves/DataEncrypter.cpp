/*
 * Encrypts a string in place as one block of 32-bit words, so that each word depends on the
 * others. Decrypt undoes Encrypt step by step: the same number of rounds, with the sum falling to
 * zero and the words taken from last to first. Callers have to cope with the zero bytes that
 * padding leaves at the end.
 */
#include "saves/DataEncrypter.h"

#include <vector>

namespace game {

namespace {

constexpr uint32_t kDelta = 0x9E3779B9;

// Big-endian words.
std::vector<uint32_t> ConvertToWords(const std::string& bytes) {
    std::vector<uint32_t> words((bytes.size() + 3) / 4);
    for (size_t i = 0; i < bytes.size(); ++i)
        words[i / 4] |= uint32_t(uint8_t(bytes[i])) << (24 - i % 4 * 8);
    return words;
}

std::string ConvertToBytes(const std::vector<uint32_t>& words) {
    std::string bytes(words.size() * 4, '\0');
    for (size_t i = 0; i < bytes.size(); ++i)
        bytes[i] = char(words[i / 4] >> (24 - i % 4 * 8));
    return bytes;
}

uint32_t GetRounds(size_t count) {
    // Short data gets more rounds: 2 words take 32, 52 take 7, and more than 52 take 6. The count
    // must not be zero, which the callers rule out first.
    return uint32_t(6 + 52 / count);
}

// What a word takes on from its neighbours.
uint32_t Mix(uint32_t before, uint32_t after, uint32_t sum, uint32_t key) {
    return ((before >> 5 ^ after << 2) + (after >> 3 ^ before << 4)) ^ ((sum ^ after) + (key ^ before));
}

} // namespace

void DataEncrypter::Encrypt(std::string& bytes) const {
    std::vector<uint32_t> words = ConvertToWords(bytes);
    const size_t count = words.size();
    if (count < 2)
        return;
    uint32_t sum = 0;
    uint32_t before = words[count - 1];
    for (uint32_t round = GetRounds(count); round > 0; --round) {
        sum += kDelta;
        for (size_t i = 0; i < count; ++i)
            before = words[i] += Mix(before, words[i + 1 < count ? i + 1 : 0], sum, m_key[(i & 3) ^ (sum >> 2 & 3)]);
    }
    bytes = ConvertToBytes(words);
}

void DataEncrypter::Decrypt(std::string& bytes) const {
    std::vector<uint32_t> words = ConvertToWords(bytes);
    const size_t count = words.size();
    if (count < 2)
        return;
    uint32_t after = words[0];
    // The product may wrap at 32 bits just as the sum does in Encrypt, so subtracting reaches zero
    // after the same number of rounds.
    for (uint32_t sum = GetRounds(count) * kDelta; sum != 0; sum -= kDelta)
        for (size_t i = count; i-- > 0;)
            after = words[i] -= Mix(words[i > 0 ? i - 1 : count - 1], after, sum, m_key[(i & 3) ^ (sum >> 2 & 3)]);
    bytes = ConvertToBytes(words);
}

const DataEncrypter::Key& DataEncrypter::GetProfileKey() {
    static constexpr Key key{GAME_PROFILE_KEY};
    return key;
}

} // namespace game
