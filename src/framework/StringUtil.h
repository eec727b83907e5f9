// Numbers in texts.
#pragma once
#include <cstdint>
#include <fmt/ranges.h>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace game {

struct StringHelper {
    // The first run of digits in the text; none where there is none or it doesn't fit. A sign isn't part of it.
    static std::optional<int32_t> ReadFirstInt(std::string_view text);
};

struct StringUtil {
    // "1, 2, 255"
    static std::string ByteArrayToString(std::span<const uint8_t> bytes) { return fmt::format("{}", fmt::join(bytes, ", ")); }
};

} // namespace game
