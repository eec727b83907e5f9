/*
 * Turns the calls described in scene data into pairs of target and action, and makes them when an
 * event is raised. Reading resolves the target first, then the action on it, then the argument,
 * because each step needs the result of the one before. A call joins the event's list when all
 * three fit. Raising walks a copy of that list.
 */
#include "engine/data/DesignerEvent.h"

#include "engine/core/Component.h"
#include "engine/data/JsonFields.h"

#include <fmt/format.h>

namespace engine {

// Does nothing without a target or an action. An empty argument (monostate) stands for "pass on
// what the event brings".
void DesignerCall::Make(const ActionArgument& fromEvent) const {
    Object* object = target.Get();
    if (!object || !action)
        return;
    // An exception ends here in the log, so that the calls after this one are still made.
    try {
        action->Call(*object, std::holds_alternative<std::monostate>(argument) ? fromEvent : argument);
    } catch (...) {
        LogCurrentException("action " + std::string(action->name));
    }
}

void DesignerEventBase::MakeCalls(const ActionArgument& argument) const {
    const std::vector<DesignerCall> calls = m_calls; // a call may change them, or destroy the event's owner
    for (const DesignerCall& call : calls)
        call.Make(argument);
}

namespace {

// Points the call to the object itself or to the component that has the action.
bool FindTarget(JsonReader& reader, const Json& json, SceneObject& object, DesignerCall& call) {
    const std::string& name = json["action"].GetText();
    const std::string& component = json["component"].GetText();
    // Without "component" the object's own action goes before one of the same name on a component.
    if (component.empty() && (call.action = TypeOf<SceneObject>().FindAction(name))) {
        call.target = &object;
        return true;
    }
    for (Component* candidate : object.GetComponents()) {
        const Action* action = candidate->GetType().FindAction(name);
        const Type* wanted = component.empty() ? nullptr : FindType(component);
        // An unknown component type matches no candidate, so it ends in the "has no action" report
        // below.
        if (!action || (!component.empty() && (!wanted || !candidate->GetType().IsA(*wanted))))
            continue;
        // The loop goes on after the first match to notice a second one, since picking by order
        // would be arbitrary.
        if (call.action) {
            reader.Report(json, fmt::format("several components of \"{}\" have the action \"{}\": name the \"component\"",
                                            object.GetName(), name));
            return false;
        }
        call.action = action;
        call.target = candidate;
    }
    if (!call.action)
        reader.Report(json, fmt::format("\"{}\" has no action \"{}\"", object.GetName(), name));
    return call.action;
}

bool ReadArgument(JsonReader& reader, const Json& json, DesignerCall& call) {
    const Action& action = *call.action;
    // A missing "argument" is null too. The call's argument then stays empty and Make passes on
    // the event's.
    if (json.IsNull())
        return true;
    if (!action.argumentType) {
        reader.Report(json, fmt::format("the action \"{}\" takes no argument", action.name));
        return false;
    }
    const ValueMemory value(*action.argumentType);
    if (!reader.ReadValue(json, value.Get(), *action.argumentType))
        return false;
    call.argument = action.toArgument(value.Get());
    return true;
}

bool ReadCall(JsonReader& reader, const Json& json, std::vector<DesignerCall>& calls) {
    if (!json.IsObject()) {
        reader.Report(json, "a call stands in braces");
        return false;
    }
    for (const auto& [name, value] : json.GetMembers()) {
        if (name == "target" || name == "action" || name == "argument" || name == "component")
            continue;
        reader.Report(value, fmt::format("a call has no member \"{}\"", name));
        return false;
    }
    // Stands in for a missing "target"; it gets the line of the call so that messages point there.
    Json own(".");
    own.SetLine(json.GetLine());
    const Json* target = json.Find("target");
    Ref<Object> object;
    if (!reader.ReadReference(target ? *target : own, object, TypeOf<Object>()))
        return false;
    if (!object)
        return true; // it waits for another scene
    DesignerCall call;
    if (!FindTarget(reader, json, static_cast<SceneObject&>(*object), call) || !ReadArgument(reader, json["argument"], call))
        return false;
    calls.push_back(std::move(call));
    return true;
}

} // namespace

bool ReadDesignerCalls(JsonReader& reader, const Json& json, std::vector<DesignerCall>& calls) {
    calls.clear();
    bool good = true;
    // No short circuit: after a bad call the rest are still read, so one pass reports the errors
    // of them all.
    for (const Json& call : json.GetList())
        good &= ReadCall(reader, call, calls);
    return good;
}

} // namespace engine
