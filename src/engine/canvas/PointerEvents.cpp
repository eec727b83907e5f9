/*
 * Keeps one event for each kind of pointer input and finds it by its PointerKind. GetEvent is the
 * single way from a kind to its member; Clear and Takes both go through it. The handlers raise the
 * members directly, so Takes only tells whether a kind is wanted.
 */
#include "engine/canvas/PointerEvents.h"

namespace engine {

void PointerEvents::Describe(Describer<PointerEvents>& type) {
    type.Base<InputTarget>()
        .Field<&PointerEvents::m_down>("down")
        .Field<&PointerEvents::m_up>("up")
        .Field<&PointerEvents::m_enter>("enter")
        .Field<&PointerEvents::m_exit>("exit")
        .Field<&PointerEvents::m_click>("click")
        .Field<&PointerEvents::m_prepareDrag>("prepareDrag")
        .Field<&PointerEvents::m_beginDrag>("beginDrag")
        .Field<&PointerEvents::m_drag>("drag")
        .Field<&PointerEvents::m_endDrag>("endDrag")
        .Field<&PointerEvents::m_scroll>("scroll")
        .Field<&PointerEvents::m_select>("select")
        .Field<&PointerEvents::m_deselect>("deselect");
}

DesignerEvent<PointerEvent&>& PointerEvents::GetEvent(PointerKind kind) {
    // The order has to be that of PointerKind, since the kind's number is the index. A kind added
    // in the middle of one but not the other would wire calls to the wrong event.
    static constexpr DesignerEvent<PointerEvent&> PointerEvents::*kEvents[] = {
        &PointerEvents::m_down,    &PointerEvents::m_up,          &PointerEvents::m_enter,     &PointerEvents::m_exit,
        &PointerEvents::m_click,   &PointerEvents::m_prepareDrag, &PointerEvents::m_beginDrag, &PointerEvents::m_drag,
        &PointerEvents::m_endDrag, &PointerEvents::m_scroll,      &PointerEvents::m_select,    &PointerEvents::m_deselect};
    return this->*kEvents[int(kind)];
}

void PointerEvents::Clear() {
    // Relies on Deselect being the last kind; one added after it would keep its calls.
    for (int kind = 0; kind <= int(PointerKind::Deselect); ++kind) {
        GetEvent(PointerKind(kind)).GetCalls().clear();
        GetEvent(PointerKind(kind)).RemoveListeners();
    }
}

bool PointerEvents::Takes(PointerKind kind) const {
    // The cast only lets the lookup be shared with the version that isn't const; nothing is
    // changed here.
    const DesignerEvent<PointerEvent&>& event = const_cast<PointerEvents*>(this)->GetEvent(kind);
    return InputTarget::Takes(kind) || event.HasCalls() || event.HasListeners();
}

} // namespace engine
