// Numbers in texts, read exactly and in the same way whatever the device's language is: "-1.5e3", but neither "+1" nor " 1".
#pragma once
#include <charconv>
#include <optional>
#include <string_view>
#include <type_traits>

namespace engine {

namespace detail {
// The length of what was read, 0 for none. The phones' std::from_chars knows whole numbers only.
size_t ReadFraction(std::string_view text, float& number);
size_t ReadFraction(std::string_view text, double& number);
} // namespace detail

// Takes the number off the start of the text. Where there is none, or one out of range, the text stays as it is.
template <class Number>
std::optional<Number> TakeNumber(std::string_view& text) {
    Number number{};
    size_t length = 0;
    if constexpr (std::is_floating_point_v<Number>)
        length = detail::ReadFraction(text, number);
    else if (const auto read = std::from_chars(text.data(), text.data() + text.size(), number); read.ec == std::errc())
        length = size_t(read.ptr - text.data());
    text.remove_prefix(length);
    return length > 0 ? std::optional(number) : std::nullopt;
}

// None unless the whole text is a number.
template <class Number>
std::optional<Number> ReadNumber(std::string_view text) {
    const std::optional<Number> number = TakeNumber<Number>(text);
    return text.empty() ? number : std::nullopt;
}

} // namespace engine
