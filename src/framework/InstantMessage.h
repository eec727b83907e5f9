// Messages without code: components that scene data wires to the message bus.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/DesignerEvent.h"
#include "framework/InstantMessageSystem.h"

namespace game {

// Makes its calls when a message comes, and sends messages for buttons and animations.
class InstantMessage final : public engine::Component {
public:
    static void Describe(engine::Describer<InstantMessage>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    void SendInstantMessage(std::string message);

private:
    bool Listener();

    std::string m_listenerKey;
    engine::DesignerEvent<> m_listenerActions;
};

// Makes calls at the first of several nested enters and at the last leave.
class NestedEvent final : public engine::Component {
public:
    static void Describe(engine::Describer<NestedEvent>& type);

    void Enter();
    void Leave();

private:
    engine::DesignerEvent<> m_firstEnterActions;
    engine::DesignerEvent<> m_finalLeaveActions;
    int m_nestedLevel = 0;
};

} // namespace game
