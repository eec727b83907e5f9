/*
 * Walks a JSON tree and a type description side by side. ReadValue picks by kind and hands
 * records, lists and maps to their own methods, which call ReadValue again for what they contain.
 * ReadFields, ReadList and ReadMap combine results without stopping, so one bad value makes the
 * answer false while its neighbours are still read. Messages gather in m_problems through Report.
 * WriteJson goes the other way by the same kinds.
 */
#include "engine/data/JsonFields.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <charconv>
#include <fmt/format.h>

namespace engine {

bool ParseColour(std::string_view text, Colour& colour) {
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#')
        return false;
    uint32_t bits = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    // from_chars stops at the first character that is no hex digit, so "#12G456" ends early and is
    // refused before colour is touched.
    if (error != std::errc() || end != text.data() + text.size())
        return false;
    // With nine characters the last two digits are the alpha: "#F2564F80" gives the colour
    // 0xF2564F and the alpha 128 / 255, about 0.5.
    colour = text.size() == 9 ? Colour::FromRgb(bits >> 8, float(bits & 255) / 255) : Colour::FromRgb(bits);
    return true;
}

void JsonReader::Report(const Json& where, std::string_view problem) {
    m_problems.push_back(fmt::format("{}:{}: {}", m_file, where.GetLine(), problem));
    LogError(m_problems.back());
}

// The result is always false, so that callers can return it directly. The quoted value is cut to
// 60 bytes, or a large object would fill the log.
bool JsonReader::Mismatch(const Json& json, const ValueType& type) {
    Report(json, fmt::format("{} is no {}", json.Write().substr(0, 60), type.name));
    return false;
}

bool JsonReader::ReadFields(const Json& json, void* object, const Type& type, std::initializer_list<std::string_view> skip) {
    if (!json.IsObject()) {
        Report(json, fmt::format("{} needs its members in braces", type.GetName()));
        return false;
    }
    bool good = true;
    // Fields marked SetsOthers are read first, wherever they stand in the data. Whatever they
    // change in other fields, the members read after them have the last word.
    type.VisitFields([&](const Field& field) {
        if (const Json* value = Has(field.marks, Marks::SetsOthers) ? json.Find(field.name) : nullptr)
            good &= ReadField(*value, object, field);
    });
    for (const auto& [name, value] : json.GetMembers()) {
        if (std::find(skip.begin(), skip.end(), name) != skip.end())
            continue;
        const Field* field = type.FindField(name);
        // A field marked NotInData counts as unknown. With Unknown::Ignored such members are
        // dropped without a message and the result stays good.
        if (!field || Has(field->marks, Marks::NotInData)) {
            if (m_unknown == Unknown::Reported) {
                Report(value, fmt::format("{} has no member \"{}\"", type.GetName(), name));
                good = false;
            }
            continue;
        }
        if (!Has(field->marks, Marks::SetsOthers))
            good &= ReadField(value, object, *field);
    }
    // Both run even when a member did not fit, because others may have changed by then.
    type.AfterLoad(object);
    type.AfterChange(object);
    return good;
}

bool JsonReader::ReadField(const Json& json, void* object, const Field& field) {
    if (field.address)
        return ReadValue(json, field.address(object), *field.type);
    // A field without an address is reached through get and set, so a copy is read. It starts from
    // the present value, which lets a record that names few members keep the rest. If reading
    // fails, set is not called; a field with an address may be left partly changed instead.
    const ValueMemory value(*field.type);
    field.get(object, value.Get());
    if (!ReadValue(json, value.Get(), *field.type))
        return false;
    field.set(object, value.Get());
    return true;
}

bool JsonReader::ReadValue(const Json& json, void* value, const ValueType& type) {
    // A type with its own reader also decides what null means; none of the rules below apply to
    // it.
    if (type.readJson)
        return type.readJson(*this, json, value);
    // A null leaves settings as they are, as a missing member does.
    if (json.IsNull() && type.kind != Kind::Pointer && type.kind != Kind::Reference && type.kind != Kind::Asset)
        return true;
    switch (type.kind) {
    case Kind::Bool:
        if (json.GetKind() != Json::Kind::Bool && !json.IsNumber())
            return Mismatch(json, type);
        *static_cast<bool*>(value) = json.IsNumber() ? json.GetNumber() != 0 : json.GetBool();
        return true;
    case Kind::Integer:
        return (json.IsNumber() && type.StoreInteger(value, json.GetInteger())) || Mismatch(json, type);
    case Kind::Float:
        // A float is narrowed before the test: 1e39 is finite as a double but infinite as a float,
        // so it is reported and not stored.
        if (!json.IsNumber() || !std::isfinite(type.size == sizeof(float) ? float(json.GetNumber()) : json.GetNumber()))
            return Mismatch(json, type);
        if (type.size == sizeof(float))
            *static_cast<float*>(value) = float(json.GetNumber());
        else
            *static_cast<double*>(value) = json.GetNumber();
        return true;
    case Kind::Text:
        if (!json.IsText())
            return Mismatch(json, type);
        *static_cast<std::string*>(value) = json.GetText();
        return true;
    case Kind::Enumeration: {
        // Numbers go straight to StoreInteger. A text has to equal one of the names exactly,
        // including upper and lower case.
        if (json.IsNumber() && type.StoreInteger(value, json.GetInteger()))
            return true;
        for (const EnumerationValue& each : type.values())
            if (json.IsText() && each.name == json.GetText())
                return type.StoreInteger(value, each.value);
        return Mismatch(json, type);
    }
    case Kind::Record:
        return ReadRecord(json, value, type);
    case Kind::List:
        return ReadList(json, value, type);
    case Kind::Map:
        return ReadMap(json, value, type);
    case Kind::Pointer:
        // Null empties the pointer. Anything else needs an element first, so that there is an
        // address to read into.
        type.resize(value, json.IsNull() ? 0 : 1);
        return json.IsNull() || ReadValue(json, type.at(value, 0), type.element());
    case Kind::Reference: {
        // Resolved into a local first, so a reference that fails leaves the old one in place. Null
        // clears it without asking ReadReference.
        Ref<Object> reference;
        if (!json.IsNull() && !ReadReference(json, reference, type.record()))
            return false;
        *static_cast<Ref<Object>*>(value) = reference;
        return true;
    }
    case Kind::Asset:
        if (!json.IsNull() && !json.IsText())
            return Mismatch(json, type);
        if (!type.setAsset(value, json.GetText()))
            Report(json, fmt::format("there is no {} \"{}\"", type.name, json.GetText()));
        return true; // the name stays: what shows it can show that it is missing
    }
    return false;
}

bool JsonReader::ReadRecord(const Json& json, void* value, const ValueType& type) {
    const Type& record = type.record();
    if (json.IsObject())
        return ReadFields(json, value, record);
    // The cast is valid because the record was compared with Colour first. A text that does not
    // parse is no list either and ends as a mismatch below.
    if (&record == &TypeOf<Colour>() && json.IsText() && ParseColour(json.GetText(), *static_cast<Colour*>(value)))
        return true;
    // [1, 2, 3] for vectors and colours
    const auto fields = record.GetOwnFields();
    const bool onlyFloats = std::all_of(fields.begin(), fields.end(),
                                        [](const Field& field) { return field.type->kind == Kind::Float && field.address; });
    // Items go to fields by position. For three floats, [1, 2] sets two and leaves the third,
    // while four items are a mismatch. AfterLoad and AfterChange do not run for this form.
    if (!json.IsList() || !onlyFloats || json.GetItems().size() > fields.size())
        return Mismatch(json, type);
    for (size_t i = 0; i < json.GetItems().size(); ++i)
        if (!ReadValue(json.GetItems()[i], fields[i].address(value), *fields[i].type))
            return false;
    return true;
}

bool JsonReader::ReadList(const Json& json, void* value, const ValueType& type) {
    if (!json.IsList())
        return Mismatch(json, type);
    const size_t count = json.GetItems().size();
    type.resize(value, 0); // items start from their defaults
    type.resize(value, count);
    // Some containers can't grow to any size: with room for 4 and 6 items in the data, nothing is
    // read, and the old items have already been reset.
    if (type.count(value) < count) {
        Report(json, fmt::format("more than {} values", type.count(value)));
        return false;
    }
    bool good = true;
    for (size_t i = 0; i < count; ++i)
        good &= ReadValue(json.GetItems()[i], type.at(value, i), type.element());
    return good;
}

bool JsonReader::ReadMap(const Json& json, void* value, const ValueType& type) {
    if (!json.IsObject())
        return Mismatch(json, type);
    const Json* const pairs = json.Find("m_kvps");
    const Json* const keys = json.Find("m_keys");
    const Json* const values = json.Find("m_values");
    // Three forms are understood: a list of pairs, two parallel lists, and plain members whose
    // names are the keys. The parallel lists count only when there are no pairs, so
    // {"m_keys":["a"],"m_values":[1]} maps a to 1.
    const bool isParallel = keys && values && (!pairs || pairs->GetItems().empty());
    if (isParallel && keys->GetItems().size() != values->GetItems().size()) // nobody knows what belongs to what
        return Mismatch(json, type);
    // The data replaces the entries instead of adding to them. The check of the sizes comes before
    // this, so a map refused there keeps its old ones.
    type.clear(value);
    bool good = true;
    if (isParallel) {
        for (size_t i = 0; i < keys->GetItems().size(); ++i)
            good &= ReadEntry(keys->GetItems()[i], values->GetItems()[i], value, type);
    } else if (pairs) {
        for (const Json& pair : pairs->GetItems())
            good &= ReadEntry(pair["m_key"], pair["m_value"], value, type);
    } else {
        for (const auto& [name, member] : json.GetMembers()) {
            // Names are text, so for integer keys "7" is turned into the number 7, while "7a"
            // stays text.
            Json key(name);
            if (int64_t number = 0;
                type.key().kind == Kind::Integer &&
                std::from_chars(name.data(), name.data() + name.size(), number).ptr == name.data() + name.size())
                key = Json(number);
            key.SetLine(member.GetLine());
            good &= ReadEntry(key, member, value, type);
        }
    }
    return good;
}

bool JsonReader::ReadEntry(const Json& key, const Json& value, void* map, const ValueType& type) {
    const ValueMemory scratch(type.key());
    // The value is read straight into the place that insert returns. A bad key stops before
    // insert; a bad value leaves its entry in the map.
    return ReadValue(key, scratch.Get(), type.key()) && ReadValue(value, type.insert(map, scratch.Get()), type.element());
}

bool JsonReader::ReadReference(const Json& json, Ref<Object>&, const Type& type) {
    Report(json, fmt::format("a reference to a {} has no meaning here", type.GetName()));
    return false;
}

Json WriteJson(const void* value, const ValueType& type) {
    if (type.writeJson)
        return type.writeJson(value);
    switch (type.kind) {
    case Kind::Bool:
        return *static_cast<const bool*>(value);
    case Kind::Integer:
    case Kind::Enumeration:
        // Enumerations are written as numbers, not as names; ReadValue takes both.
        return type.LoadInteger(value);
    case Kind::Float:
        return type.size == sizeof(float) ? double(*static_cast<const float*>(value)) : *static_cast<const double*>(value);
    case Kind::Text:
        return *static_cast<const std::string*>(value);
    case Kind::Record: {
        const Type& record = type.record();
        auto* object = const_cast<void*>(value); // the table gives addresses for reading and writing alike
        // This comes before the first field is visited, so that what it changes in the object is
        // written too.
        record.BeforeStore(object);
        Json json = Json::Object();
        record.VisitFields([&](const Field& field) {
            if (Has(field.marks, Marks::NotInData))
                return;
            if (field.address)
                return json.Set(field.name, WriteJson(field.address(object), *field.type));
            const ValueMemory scratch(*field.type);
            field.get(object, scratch.Get());
            json.Set(field.name, WriteJson(scratch.Get(), *field.type));
        });
        return json;
    }
    case Kind::List: {
        Json json = Json::List();
        for (size_t i = 0; i < type.count(value); ++i)
            json.Add(WriteJson(type.at(const_cast<void*>(value), i), type.element()));
        return json;
    }
    case Kind::Map: {
        struct Context {
            Json pairs = Json::List();
            const ValueType& type;
        } context{.type = type};
        // The callback captures nothing; the list and the type reach it through the data pointer.
        type.visit(const_cast<void*>(value), &context, [](void* data, const void* key, void* mapped) {
            auto& target = *static_cast<Context*>(data);
            Json pair = Json::Object();
            pair.Set("m_key", WriteJson(key, target.type.key()));
            pair.Set("m_value", WriteJson(mapped, target.type.element()));
            target.pairs.Add(std::move(pair));
        });
        Json json = Json::Object();
        json.Set("m_kvps", std::move(context.pairs));
        return json;
    }
    case Kind::Pointer:
        // An empty pointer becomes null, which ReadValue turns back into an empty pointer.
        return type.count(value) ? WriteJson(type.at(const_cast<void*>(value), 0), type.element()) : Json();
    case Kind::Reference:
        return Json();
    case Kind::Asset:
        return type.getAsset(value);
    }
    return {};
}

} // namespace engine
