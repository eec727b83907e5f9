/*
 * Makes player names and turns them into text and back. A name counts as one number of 96 bits,
 * the two flags in its lowest byte and eleven random bytes above, written in base 28 with the
 * lowest digit first. Encode divides the digits off; Decode starts at the end of the text and
 * multiplies them back in.
 */
#include "backend/OstrelID.h"

#include <openssl/rand.h>
#include <stdexcept>

namespace game {

namespace {

constexpr std::string_view kSymbols = "23456789BCDFGHJKMNPQRSTVWXYZ"; // none that one could mistake for another, and no words
// 28 to the power of 20 is just above 2 to the power of 96, so twenty symbols can hold any number
// and nineteen could not.
constexpr size_t kSymbolCount = 20;
constexpr size_t kGroup = 6; // with the hyphen

// A number of 12 bytes, the lowest first.
using Number = std::array<uint8_t, 12>;

unsigned DivideBySymbols(Number& number) {
    unsigned remainder = 0;
    for (size_t i = number.size(); i-- > 0;) {
        remainder = remainder * 256 + number[i];
        // Fits a byte: the remainder is at most 27, and (27 * 256 + 255) / 28 is 255.
        number[i] = uint8_t(remainder / kSymbols.size());
        remainder %= kSymbols.size();
    }
    return remainder;
}

void MultiplyAndAdd(Number& number, size_t symbol) {
    size_t carry = symbol;
    for (uint8_t& byte : number) {
        carry += byte * kSymbols.size();
        byte = uint8_t(carry);
        carry >>= 8;
    }
}

} // namespace

OstrelID OstrelID::Generate(std::string_view environment) {
    OstrelID id{.Client = true, .Prod = environment == "prod"};
    if (RAND_bytes(id.ID.data(), int(id.ID.size())) != 1)
        throw std::runtime_error("the device has no random numbers");
    return id;
}

std::string OstrelID::Encode() const {
    // Both flags and eleven zero bytes make 3, which gives "52222-22222-22222-22222": '5' is
    // symbol 3 and '2' is symbol 0.
    Number number{uint8_t(int(Client) + 2 * int(Prod))};
    std::copy(ID.begin(), ID.end(), number.begin() + 1);
    std::string text;
    for (size_t i = 0; i < kSymbolCount; ++i) {
        if (text.size() % kGroup == kGroup - 1)
            text += '-';
        text += kSymbols[DivideBySymbols(number)];
    }
    return text;
}

std::optional<OstrelID> OstrelID::Decode(std::string_view text) {
    constexpr size_t kLength = kSymbolCount + kSymbolCount / (kGroup - 1) - 1;
    if (text.size() != kLength)
        return std::nullopt;
    Number number{};
    for (size_t i = kLength; i-- > 0;) {
        const bool isHyphen = i % kGroup == kGroup - 1;
        const size_t symbol = kSymbols.find(text[i]);
        if (isHyphen ? text[i] != '-' : symbol == kSymbols.npos)
            return std::nullopt;
        if (!isHyphen)
            MultiplyAndAdd(number, symbol);
    }
    OstrelID id{.Client = (number[0] & 1) != 0, .Prod = (number[0] & 2) != 0};
    std::copy(number.begin() + 1, number.end(), id.ID.begin());
    return id;
}

} // namespace game
