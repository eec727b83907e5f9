/*
 * Starts at the first digit: "level 12b" gives 12.
 */
#include "framework/StringUtil.h"

#include <charconv>

namespace game {

std::optional<int32_t> StringHelper::ReadFirstInt(std::string_view text) {
    // Without a digit, npos is cut to the size and std::from_chars fails on nothing.
    text.remove_prefix(std::min(text.find_first_of("0123456789"), text.size()));
    int32_t number = 0;
    const auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    return result.ec == std::errc() ? std::optional(number) : std::nullopt;
}

} // namespace game
