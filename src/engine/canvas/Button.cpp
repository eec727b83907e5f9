/*
 * Raises an event object when the button is clicked while it is usable. Null is replaced by a new,
 * empty event on the way in, so Click needs no check.
 */
#include "engine/canvas/Button.h"

namespace engine {

void Button::Describe(Describer<Button>& type) {
    type.Base<Control>().Field<&Button::m_onClick>("onClick").AfterChange<&Button::KeepAnEvent>().Action("Click", &Button::Click);
}

void Button::SetClickEvent(std::shared_ptr<DesignerEvent<>> event) {
    m_onClick = event ? std::move(event) : std::make_shared<DesignerEvent<>>();
}

void Button::Click() {
    if (!IsActiveAndEnabled() || !CanBeUsed())
        return;
    const std::shared_ptr<DesignerEvent<>> event = m_onClick; // a listener may exchange it
    event->Raise();
}

} // namespace engine
