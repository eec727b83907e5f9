// A switch that is on or off.
#pragma once
#include "engine/canvas/Control.h"
#include "engine/data/DesignerEvent.h"

namespace engine {

// Lets only one of its toggles be on: switching one on switches the others off.
class ToggleGroup final : public Component {
public:
    static void Describe(Describer<ToggleGroup>& type);
    // Whether the player may switch the last one off.
    bool AllowsNone() const { return m_allowsNone; }
    void SetAllowsNone(bool allows) { m_allowsNone = allows; }

private:
    bool m_allowsNone = false;
};

class Toggle final : public Control {
public:
    static void Describe(Describer<Toggle>& type);

    bool IsOn() const { return m_isOn; }
    // With notification those that it switches off notify too.
    void SetOn(bool isOn, bool notify = true);
    DesignerEvent<bool>& OnChanged() { return m_onChanged; }
    ToggleGroup* GetGroup() const { return m_group.Get(); }
    void SetGroup(ToggleGroup* group) { m_group = group; }

    void WhenEnabled() override;
    void WhenClicked(PointerEvent& event) override;

private:
    void SwitchOn(bool isOn) { SetOn(isOn); } // for scene data
    void ShowMark();
    bool IsOnlyOneOn() const;

    bool m_isOn = false;
    Ref<Graphic> m_mark; // shown while it is on
    Ref<ToggleGroup> m_group;
    DesignerEvent<bool> m_onChanged;
};

} // namespace engine
