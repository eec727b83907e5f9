/*
 * Turns a kind of pointer event into the matching virtual call, so whoever hands events on needs
 * no switch.
 */
#include "engine/canvas/InputTarget.h"

namespace engine {

void InputTarget::Handle(PointerKind kind, PointerEvent& event) {
    // Indexed by the number of the kind, so the order here must follow the values of PointerKind.
    static constexpr void (InputTarget::*kCalls[])(PointerEvent&) = {
        &InputTarget::WhenPointerDown, &InputTarget::WhenPointerUp, &InputTarget::WhenPointerEntered,
        &InputTarget::WhenPointerLeft, &InputTarget::WhenClicked,   &InputTarget::WhenDragPrepared,
        &InputTarget::WhenDragBegan,   &InputTarget::WhenDragged,   &InputTarget::WhenDragEnded,
        &InputTarget::WhenScrolled,    &InputTarget::WhenSelected,  &InputTarget::WhenDeselected};
    (this->*kCalls[int(kind)])(event);
}

} // namespace engine
