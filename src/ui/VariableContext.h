// What the game fills into texts: "<COUNT> moves left" with the variable COUNT.
#pragma once
#include "engine/core/Describe.h"

#include <map>
#include <memory>
#include <string>

namespace game {

class VariableContext {
public:
    using Callback = engine::Query<std::string, const std::string&>; // gives the value for a variable's name

    VariableContext() = default;
    VariableContext(std::string value, bool isTerm = false) : m_value(std::move(value)), m_isTerm(isTerm) {}
    VariableContext(int64_t number) : m_value(std::to_string(number)) {}
    explicit VariableContext(Callback callback) : m_valueCallback(std::move(callback)) {}
    static void Describe(engine::Describer<VariableContext>& type);

    // From the callback while there is one, else the value, translated when it is a term.
    std::string GetValue(const std::string& name) const;

private:
    std::string m_value;
    bool m_isTerm = false;
    Callback m_valueCallback;
};

// By name, without brackets.
using StringVariableContextDictionary = std::map<std::string, VariableContext, std::less<>>;
// The texts of a popup share one set.
using TextVariables = std::shared_ptr<StringVariableContextDictionary>;

} // namespace game
