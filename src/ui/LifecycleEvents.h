// Calls wired to the life of an object.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/DesignerEvent.h"

namespace game {

// Passes each of the five lifecycle calls of a component on to an event of its own, so that scene
// data can wire actions to them without code. It keeps no state besides the events.
class LifecycleEvents final : public engine::Component {
public:
    static void Describe(engine::Describer<LifecycleEvents>& type);
    void WhenCreated() override { m_created.Raise(); }
    void WhenStarted() override { m_started.Raise(); }
    void WhenEnabled() override { m_enabled.Raise(); }
    void WhenDisabled() override { m_disabled.Raise(); }
    void WhenDestroyed() override { m_destroyed.Raise(); }

private:
    engine::DesignerEvent<> m_created, m_started, m_enabled, m_disabled, m_destroyed;
};

} // namespace game
