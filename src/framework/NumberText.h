// Numbers as text, the same in every language of the device: saves, settings and level files use it.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// The text without the white space around it.
std::string_view Trim(std::string_view text);
// The parts between the separators, white space included; none for an empty text.
std::vector<std::string_view> Split(std::string_view text, char separator = ',');

// Decimal, with a sign if need be and white space around; none for anything else and for what is out of range.
std::optional<int32_t> ParseInt(std::string_view text);
std::optional<int64_t> ParseLong(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);
// True and false in any letter case.
std::optional<bool> ParseBool(std::string_view text);

// Up to 7 significant digits: 0.5, 1E-05, 1.234568E+07.
std::string FormatFloat(float value);
// "True" or "False".
std::string_view FormatBool(bool value);

// Compares without regard to the case of the letters a to z.
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

} // namespace game
