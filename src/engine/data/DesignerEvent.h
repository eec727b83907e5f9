// Events that scene data wires to actions and that code may listen to as well: button clicks, toggles, ends of animations.
//
//     "m_onClick": [{"target": "../Popup", "action": "Close"}, {"action": "SetActive", "argument": false}]
//
// Without a target it is the event's own object. Where several components of the target have the action, "component" names it.
#pragma once
#include "engine/core/Describe.h"
#include "engine/core/Event.h"
#include "engine/data/Json.h"

#include <type_traits>

namespace engine {

// One call set in scene data: an action of an object or component, with a constant argument or none.
struct DesignerCall {
    Ref<Object> target;
    const Action* action = nullptr;
    ActionArgument argument;

    // Without a constant of its own, the call passes on what the event brings.
    void Make(const ActionArgument& fromEvent) const;
};

class DesignerEventBase {
public:
    // True when scene data wired at least one call.
    bool HasCalls() const { return !m_calls.empty(); }
    std::vector<DesignerCall>& GetCalls() { return m_calls; }
    const std::vector<DesignerCall>& GetCalls() const { return m_calls; }

protected:
    void MakeCalls(const ActionArgument& argument) const;

private:
    std::vector<DesignerCall> m_calls;
};

// First the calls of the scene data, then the listeners, each in order. A copy has the calls but not the listeners.
template <class... Args>
class DesignerEvent : public DesignerEventBase {
public:
    static void Describe(Describer<DesignerEvent>&) {} // it has a form of its own, below
    DesignerEvent() = default;
    DesignerEvent(const DesignerEvent& other) : DesignerEventBase(other) {}
    DesignerEvent& operator=(const DesignerEvent& other) {
        GetCalls() = other.GetCalls();
        return *this;
    }

    void Add(Delegate<Args...> listener) { m_listeners.Add(std::move(listener)); }
    void Remove(const Delegate<Args...>& listener) { m_listeners.Remove(listener); }
    void RemoveListeners() { m_listeners.Clear(); }
    bool HasListeners() const { return m_listeners.HasListeners(); }

    void Raise(Args... args) {
        if (HasCalls())
            MakeCalls(ToArgument(args...));
        m_listeners.Raise(args...);
    }

private:
    static ActionArgument ToArgument() { return {}; }
    static ActionArgument ToArgument(PointerEvent& event) { return &event; }
    template <class First, class... Rest>
    static ActionArgument ToArgument(const First& first, const Rest&...) {
        if constexpr (std::is_same_v<First, bool> || std::is_same_v<First, std::string>)
            return first;
        else if constexpr (std::is_integral_v<First> || std::is_enum_v<First>)
            return int32_t(first);
        else if constexpr (std::is_floating_point_v<First>)
            return float(first);
        else
            return {};
    }

    Event<Args...> m_listeners;
};

// One call or a list of them.
bool ReadDesignerCalls(JsonReader& reader, const Json& json, std::vector<DesignerCall>& calls);

template <class... Args>
struct JsonForm<DesignerEvent<Args...>> {
    static bool Read(JsonReader& reader, const Json& json, DesignerEvent<Args...>& event) {
        return ReadDesignerCalls(reader, json, event.GetCalls());
    }
    static Json Write(const DesignerEvent<Args...>&) { return {}; } // only scenes have them
    template <class Each>
    static void VisitReferences(DesignerEvent<Args...>& event, Each each) {
        for (DesignerCall& call : event.GetCalls()) {
            each(call.target);
            if (auto* argument = std::get_if<Ref<Object>>(&call.argument))
                each(*argument);
        }
    }
};

} // namespace engine
