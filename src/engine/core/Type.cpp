#include "engine/core/Type.h"

#include <map>

namespace engine {

namespace {
std::map<std::string_view, const Type*>& Registry() {
    static auto* registry = new std::map<std::string_view, const Type*>;
    return *registry;
}
} // namespace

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

void RegisterType(const Type& type) { Registry().emplace(type.GetName(), &type); }

const Type* FindType(std::string_view name) {
    const auto found = Registry().find(name);
    return found == Registry().end() ? nullptr : found->second;
}

std::vector<const Type*> GetRegisteredTypes() {
    std::vector<const Type*> types;
    for (const auto& [name, type] : Registry())
        types.push_back(type);
    return types;
}

} // namespace engine
