/*
 * Turns text into numbers and truth values and back. The number parsers share one template, which
 * trims, drops a leading plus and leaves the rest to engine::ReadNumber. Trim and Split return
 * views into the caller's text, which must outlive them.
 */
#include "framework/NumberText.h"

#include "engine/core/ReadNumber.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace game {

namespace {

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
    text = Trim(text);
    // "+5" is read as "5", but "+-5" keeps its plus instead of turning into -5.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    return engine::ReadNumber<T>(text);
}

// Changes only A to Z, whatever the locale; std::tolower would depend on it.
char ToLower(char character) {
    return character >= 'A' && character <= 'Z' ? char(character + ('a' - 'A')) : character;
}

} // namespace

std::string_view Trim(std::string_view text) {
    constexpr std::string_view space = " \t\r\n\v\f";
    const size_t first = text.find_first_not_of(space);
    return first == std::string_view::npos ? std::string_view() : text.substr(first, text.find_last_not_of(space) + 1 - first);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    if (text.empty())
        return parts;
    // Leaves the part behind the last separator for the line after the loop, so "a," gives "a" and
    // an empty part.
    for (size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + 1))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

std::optional<int32_t> ParseInt(std::string_view text) {
    return ParseNumber<int32_t>(text);
}
std::optional<int64_t> ParseLong(std::string_view text) {
    return ParseNumber<int64_t>(text);
}

std::optional<float> ParseFloat(std::string_view text) {
    const std::optional<float> value = ParseNumber<float>(text);
    // Infinity and NaN count as no number.
    return value && std::isfinite(*value) ? value : std::nullopt;
}

std::optional<bool> ParseBool(std::string_view text) {
    text = Trim(text);
    if (EqualsIgnoringCase(text, "true"))
        return true;
    if (EqualsIgnoringCase(text, "false"))
        return false;
    return std::nullopt;
}

std::string FormatFloat(float value) {
    return fmt::format("{:.7G}", value);
}
std::string_view FormatBool(bool value) {
    return value ? "True" : "False";
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    // With both ends given, std::equal also compares the lengths: "tru" doesn't equal "true".
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return ToLower(x) == ToLower(y); });
}

} // namespace game
