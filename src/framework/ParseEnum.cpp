/*
 * Searches the described members of an enumeration by name or value, so that the header's
 * templates share code that doesn't depend on their type. The lists are searched in order: of two
 * members with the same value, the first gives the name.
 */
#include "framework/ParseEnum.h"

#include "engine/core/Log.h"
#include "framework/NumberText.h"

#include <fmt/format.h>

namespace game::detail {

std::optional<int64_t> FindEnumMember(const engine::ValueType& enumeration, std::string_view text) {
    const std::string_view name = Trim(text);
    for (const engine::EnumerationValue& member : enumeration.values())
        if (EqualsIgnoringCase(member.name, name))
            return member.value;
    // Names go first. A number is returned as it is, even when no member has that value.
    if (const std::optional<int32_t> number = ParseInt(name))
        return *number;
    engine::LogError(fmt::format("Failed to convert {} to enum {} returning default", text, enumeration.name));
    return std::nullopt;
}

// Neither trims nor reads digits, unlike FindEnumMember.
std::optional<int64_t> FindExactEnumMember(const engine::ValueType& enumeration, std::string_view name) {
    for (const engine::EnumerationValue& member : enumeration.values())
        if (member.name == name)
            return member.value;
    return std::nullopt;
}

std::string NameEnumMember(const engine::ValueType& enumeration, int64_t value) {
    for (const engine::EnumerationValue& member : enumeration.values())
        if (member.value == value)
            return std::string(member.name);
    return std::to_string(value);
}

} // namespace game::detail
