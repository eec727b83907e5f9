/*
 * Keeps toggles in step by searching all toggles whenever one is switched on, as a group holds no
 * list of its members. A click goes through WhenClicked, which may refuse it, to SetOn, which
 * stores the state, shows the mark, switches the others off and raises the event last.
 */
#include "engine/canvas/Toggle.h"

namespace engine {

namespace {
// All toggles of the group but this one, switched on or not.
template <class Visitor>
void VisitOthers(const Toggle& toggle, Visitor&& visit) {
    if (!toggle.GetGroup())
        return;
    for (Component* component : FindComponentsOfType(TypeOf<Toggle>(), true))
        if (auto* other = static_cast<Toggle*>(component); other != &toggle && other->GetGroup() == toggle.GetGroup())
            visit(*other);
}
} // namespace

void ToggleGroup::Describe(Describer<ToggleGroup>& type) {
    type.Base<Component>().Field<&ToggleGroup::m_allowsNone>("allowsNone");
}

void Toggle::Describe(Describer<Toggle>& type) {
    type.Base<Control>()
        .Field<&Toggle::m_isOn>("isOn")
        .Field<&Toggle::m_mark>("mark")
        .Field<&Toggle::m_group>("group")
        .Field<&Toggle::m_onChanged>("onChanged")
        .AfterChange<&Toggle::ShowMark>()
        .Action("SetOn", &Toggle::SwitchOn);
}

void Toggle::ShowMark() {
    if (Graphic* mark = m_mark.Get())
        mark->SetEnabled(m_isOn);
}

void Toggle::WhenEnabled() {
    Control::WhenEnabled();
    ShowMark();
}

bool Toggle::IsOnlyOneOn() const {
    bool isOnly = m_isOn;
    VisitOthers(*this, [&](const Toggle& other) { isOnly &= !other.m_isOn; });
    return isOnly;
}

void Toggle::WhenClicked(PointerEvent& /*event*/) {
    // Only a click is refused here: SetOn doesn't ask the group, so code and scene data can still
    // switch the last one off.
    if (CanBeUsed() && !(m_group && !m_group->AllowsNone() && IsOnlyOneOn()))
        SetOn(!m_isOn);
}

void Toggle::SetOn(bool isOn, bool notify) {
    if (m_isOn == isOn)
        return;
    m_isOn = isOn;
    ShowMark();
    // With A on, switching B on raises false from A before true from B.
    if (isOn)
        VisitOthers(*this, [&](Toggle& other) { other.SetOn(false, notify); });
    if (notify)
        m_onChanged.Raise(isOn);
}

} // namespace engine
