#include "engine/data/DesignerEvent.h"

namespace engine {

void DesignerCall::Make(const ActionArgument& fromEvent) const {
    Object* object = target.Get();
    if (!object || !action)
        return;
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

} // namespace engine
