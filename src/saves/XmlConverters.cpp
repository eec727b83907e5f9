/*
 * Turns single values into save text and back, choosing by the kind in the type's description.
 * GetTypeWord is the gate: the reader and the writer ask it first and leave out a value whose word
 * is empty. The two converters rely on that, for they treat a kind without a case of its own as a
 * Vector3.
 */
#include "saves/XmlConverters.h"

#include "engine/core/Describe.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"

#include <fmt/format.h>

namespace game {

using engine::Kind;
using engine::Vector3;

namespace {

// Types are compared by address, so the description has to be the very object that ValueTypeOf
// returns.
bool IsVector3(const engine::ValueType& type) {
    return &type == &engine::ValueTypeOf<Vector3>();
}

// Works on a copy, so a part that fails leaves the caller's vector as it was. "1,2" fails at its
// second part, because a comma must still follow there; the third part may run to the end of the
// text.
bool ParseVector(std::string_view text, Vector3& vector) {
    Vector3 result;
    for (int i = 0; i < 3; ++i) {
        const size_t comma = text.find(',');
        const std::optional<float> part = ParseFloat(text.substr(0, comma));
        if (!part || (i < 2 && comma == std::string_view::npos))
            return false;
        result[i] = *part;
        text = comma == std::string_view::npos ? std::string_view() : text.substr(comma + 1);
    }
    vector = result;
    return true;
}

template <class T>
bool Store(const std::optional<T>& parsed, void* value) {
    if (parsed)
        *static_cast<T*>(value) = *parsed;
    return parsed.has_value();
}

bool SetEnumByName(std::string_view name, void* value, const engine::ValueType& type) {
    const std::optional<int64_t> member = detail::FindExactEnumMember(type, name);
    return member && type.StoreInteger(value, *member);
}

} // namespace

std::string_view GetTypeWord(const engine::ValueType& type) {
    switch (type.kind) {
    case Kind::Bool:
        return "bool";
    case Kind::Integer:
        // Unsigned integers and signed ones of 1 or 2 bytes get no word, so saves skip them.
        return !type.isSigned ? "" : type.size == 4 ? "int" : type.size == 8 ? "long" : "";
    case Kind::Float:
        return type.size == sizeof(float) ? "float" : "";
    case Kind::Text:
        return "string";
    case Kind::Enumeration:
        return type.values().empty() ? "" : type.name;
    case Kind::Record:
        return IsVector3(type) ? "vector" : "";
    default:
        return "";
    }
}

std::string ConvertValueToText(const void* value, const engine::ValueType& type) {
    switch (type.kind) {
    case Kind::Bool:
        return std::string(FormatBool(*static_cast<const bool*>(value)));
    case Kind::Integer:
        return std::to_string(type.LoadInteger(value));
    case Kind::Float:
        return FormatFloat(*static_cast<const float*>(value));
    case Kind::Text:
        return *static_cast<const std::string*>(value);
    case Kind::Enumeration:
        return detail::NameEnumMember(type, type.LoadInteger(value));
    default:
        break;
    }
    // Just Vector3 may arrive here; another type's memory would be read as three floats.
    const auto& vector = *static_cast<const Vector3*>(value);
    return fmt::format("{},{},{}", FormatFloat(vector.x), FormatFloat(vector.y), FormatFloat(vector.z));
}

bool ConvertTextToValue(std::string_view text, void* value, const engine::ValueType& type) {
    switch (type.kind) {
    case Kind::Bool:
        return Store(ParseBool(text), value);
    case Kind::Integer:
        // Store writes as many bytes as the parser's result has, so the parser must match the size
        // of the value in memory.
        return type.size == 4 ? Store(ParseInt(text), value) : Store(ParseLong(text), value);
    case Kind::Float:
        return Store(ParseFloat(text), value);
    case Kind::Text:
        return Store(std::optional<std::string>(text), value);
    case Kind::Enumeration:
        return SetEnumByName(text, value, type);
    default:
        return ParseVector(text, *static_cast<Vector3*>(value));
    }
}

} // namespace game
