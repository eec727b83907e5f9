/*
 * Fills described structs from parsed JSON and prints them for logs, by walking their tables of
 * fields. ReadModel and ReadRecord call each other: a record hands down each member that it finds,
 * pointers and lists hand down their elements, until a plain value is stored. A mismatch at any
 * depth throws, so the templates in the header never return a half-filled model. ToString walks
 * the same tables in the other direction.
 */
#include "backend/rest/ModelText.h"

#include <cctype>
#include <fmt/format.h>
#include <strings.h>

namespace game::rest {

using engine::Json;
using engine::Kind;

namespace {

// An exact name wins over one that differs in case, even if that one comes earlier: with "ID"
// before "id", a search for "id" finds the second.
const Json* FindMember(const Json& json, std::string_view name) {
    if (const Json* exact = json.Find(name))
        return exact;
    for (const auto& [other, value] : json.GetMembers())
        if (other.size() == name.size() && strncasecmp(other.data(), name.data(), name.size()) == 0)
            return &value;
    return nullptr;
}

// The message names the wanted type and leaves out what came instead, since that may be secret.
void Require(bool fits, const engine::ValueType& type) {
    if (!fits)
        throw std::runtime_error("a reply of the backend has something else in place of " + std::string(type.name));
}

// Members that are absent or null keep the value they had. The templates start from Model{}, so an
// optional stays empty.
void ReadRecord(const Json& json, void* model, const engine::Type& record) {
    record.VisitFields([&](const engine::Field& field) {
        if (const Json* member = FindMember(json, field.name); member && !member->IsNull())
            detail::ReadModel(*member, field.address(model), *field.type);
    });
}

// "session_token" is SessionToken.
std::string GetPropertyName(std::string_view jsonName) {
    // Only first letters change, the others keep their case: "dbEvalKey" gives DbEvalKey.
    std::string name;
    bool begins = true;
    for (const char c : jsonName) {
        if (c != '_')
            name += begins ? char(std::toupper(c)) : c;
        begins = c == '_';
    }
    return name;
}

// What stands in place of a text that isn't for people.
std::string_view GetLabel(std::string_view jsonName) {
    if (jsonName == "public_key")
        return "(bytes)";
    return jsonName == "auth" || jsonName == "session_token" ? "(secret)" : "";
}

} // namespace

std::string detail::ToString(const void* constValue, const engine::ValueType& type) {
    void* const value = const_cast<void*>(constValue); // the table knows no other kind
    // Must come before the switch, so that a type with its own JSON form isn't printed by its
    // kind.
    if (type.writeJson)
        return "(values)";
    switch (type.kind) {
    case Kind::Pointer:
        // An empty pointer gives an empty text, by which the record below knows that there is
        // nothing to hide.
        return type.count(value) ? ToString(type.at(value, 0), type.element()) : "";
    case Kind::Bool:
        return *static_cast<const bool*>(value) ? "True" : "False";
    case Kind::Integer:
        return std::to_string(type.LoadInteger(value));
    case Kind::Float:
        // The size tells which of the two types lies there. Each is printed as itself, so a float
        // of 0.1 shows as 0.1 and not with the digits that widening would add.
        return type.size == sizeof(float) ? fmt::format("{}", *static_cast<const float*>(value))
                                          : fmt::format("{}", *static_cast<const double*>(value));
    case Kind::Text:
        return *static_cast<const std::string*>(value);
    case Kind::Record:
        break;
    default:
        return "(list)";
    }
    std::string text = fmt::format("class {} {{\n", type.record().GetName());
    type.record().VisitFields([&](const engine::Field& field) {
        std::string member = ToString(field.address(value), *field.type);
        if (const std::string_view label = GetLabel(field.name); !label.empty() && !member.empty())
            member = label;
        text += fmt::format("  {}: {}\n", GetPropertyName(field.name), member);
    });
    return text + "}\n";
}

void detail::ReadModel(const Json& json, void* model, const engine::ValueType& type) {
    if (type.readJson) {
        engine::JsonReader reader("reply");
        type.readJson(reader, json, model);
        return;
    }
    switch (type.kind) {
    case Kind::Pointer:
        // Makes the element first, as at(model, 0) needs one to point to.
        type.resize(model, 1);
        return ReadModel(json, type.at(model, 0), type.element());
    case Kind::Bool:
        Require(json.GetKind() == Json::Kind::Bool, type);
        *static_cast<bool*>(model) = json.GetBool();
        return;
    case Kind::Integer:
        // Refuses a JSON value that is no number, and also a number that StoreInteger turns down.
        return Require(json.IsNumber() && type.StoreInteger(model, json.GetInteger()), type);
    case Kind::Float:
        // Only members of a double's size are filled; a smaller one ends in the exception.
        Require(json.IsNumber() && type.size == sizeof(double), type);
        *static_cast<double*>(model) = json.GetNumber();
        return;
    case Kind::Text:
        Require(json.IsText(), type);
        *static_cast<std::string*>(model) = json.GetText();
        return;
    case Kind::List:
        Require(json.IsList(), type);
        // Sized before reading, so a null item keeps its place: [1, null, 3] gives three elements,
        // the middle one as resize left it.
        type.resize(model, json.GetItems().size());
        for (size_t i = 0; i < json.GetItems().size(); ++i)
            if (!json.GetItems()[i].IsNull())
                ReadModel(json.GetItems()[i], type.at(model, i), type.element());
        return;
    case Kind::Record:
        Require(json.IsObject(), type);
        return ReadRecord(json, model, type.record());
    default:
        Require(false, type);
    }
}

Json ParseReply(const std::string& text) {
    Json json;
    std::string error;
    // The parser's own error text is left out of the exception.
    if (!Json::Parse(text, json, error))
        throw std::runtime_error("a reply of the backend is no JSON");
    return json;
}

} // namespace game::rest
