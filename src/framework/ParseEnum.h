// Enumeration members named by settings, saves and the backend.
#pragma once
#include "engine/core/Describe.h"

#include <optional>
#include <string>
#include <string_view>

namespace game {

namespace detail {
// The value of the member with that name, or of a text of digits. None, and an error in the log, when there is no such member.
std::optional<int64_t> FindEnumMember(const engine::ValueType& enumeration, std::string_view text);
std::optional<int64_t> FindExactEnumMember(const engine::ValueType& enumeration, std::string_view name);
std::string NameEnumMember(const engine::ValueType& enumeration, int64_t value);
} // namespace detail

// The member with that name, in any letter case. For a text that names none the default, and an error in the log.
template <class E>
E ParseEnumWithDefault(std::string_view text, E otherwise) {
    const std::optional<int64_t> value = detail::FindEnumMember(engine::ValueTypeOf<E>(), text);
    return value ? E(*value) : otherwise;
}
template <class E>
E ParseEnum(std::string_view text) {
    return ParseEnumWithDefault(text, E());
}
// The same; false when the text names no member.
template <class E>
bool ParseEnum(std::string_view text, E& value) {
    const std::optional<int64_t> found = detail::FindEnumMember(engine::ValueTypeOf<E>(), text);
    value = E(found.value_or(0));
    return found.has_value();
}

// The member with exactly that name, as saves and the backend spell it. None, and nothing logged, for any other text.
template <class E>
std::optional<E> FindEnum(std::string_view name) {
    const std::optional<int64_t> value = detail::FindExactEnumMember(engine::ValueTypeOf<E>(), name);
    return value ? std::optional(E(*value)) : std::nullopt;
}

// The name of the member, or the digits of a value that has none.
template <class E>
std::string GetEnumName(E value) {
    return detail::NameEnumMember(engine::ValueTypeOf<E>(), int64_t(value));
}

} // namespace game
