/*
 * Moves integers of up to eight bytes in and out of raw memory, fits an action's argument to the
 * parameter it takes, and finds members and types by name. Member lookups go from a type to its
 * bases, so the most derived description wins. Types are found through one registry of borrowed
 * pointers, so a registered Type has to outlive its use there.
 */
#include "engine/core/Type.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>

namespace engine {

namespace {
std::map<std::string_view, const Type*>& Registry() {
    static auto* registry = new std::map<std::string_view, const Type*>;
    return *registry;
}

double ToNumber(const ActionArgument& value) {
    if (const bool* isOn = std::get_if<bool>(&value))
        return *isOn;
    if (const int32_t* number = std::get_if<int32_t>(&value))
        return *number;
    const float* number = std::get_if<float>(&value);
    return number ? double(*number) : 0;
}
} // namespace

int64_t ValueType::LoadInteger(const void* value) const {
    uint64_t bits = 0;
    std::memcpy(&bits, value, size); // little-endian: the low bytes come first
    // Shifting up and back spreads the sign: for a signed byte 0xFF, bits is 255 and unused is 56,
    // which gives -1.
    const int unused = 64 - int(size) * 8;
    return isSigned ? int64_t(bits << unused) >> unused : int64_t(bits);
}

bool ValueType::StoreInteger(void* value, int64_t number) const {
    // One past the largest value: a signed byte gets 1 << 7 = 128 and takes -128 to 127, an
    // unsigned one gets 256 and takes 0 to 255. At eight bytes, 0 means no check.
    const int64_t end = size == 8 ? 0 : int64_t(1) << (int(size) * 8 - isSigned);
    if (end && (number >= end || number < (isSigned ? -end : 0)))
        return false;
    std::memcpy(value, &number, size);
    return true;
}

void Action::Call(Object& target, const ActionArgument& value) const {
    if (value.index() == argument)
        invoke(*this, target, value);
    else if (argument == ActionArgument(false).index())
        invoke(*this, target, ToNumber(value) != 0);
    else if (argument == ActionArgument(int32_t()).index())
        invoke(*this, target, int32_t(std::lround(std::clamp(ToNumber(value), double(INT32_MIN), double(INT32_MAX)))));
    else
        invoke(*this, target, float(ToNumber(value)));
}

const Field* Type::FindField(std::string_view name) const {
    for (const Field& field : m_fields)
        if (field.name == name)
            return &field;
    return m_base ? m_base->FindField(name) : nullptr;
}

const Action* Type::FindAction(std::string_view name) const {
    for (const Action& action : m_actions)
        if (action.name == name)
            return &action;
    return m_base ? m_base->FindAction(name) : nullptr;
}

void RegisterType(const Type& type) {
    // emplace keeps the first type registered under a name; a later one changes nothing.
    Registry().emplace(type.GetName(), &type);
}

const Type* FindType(std::string_view name) {
    const auto found = Registry().find(name);
    return found == Registry().end() ? nullptr : found->second;
}

} // namespace engine
