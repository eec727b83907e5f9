/*
 * Connects calls set up in scene data with the message bus. An InstantMessage listens under its
 * key from creation to destruction, while what it sends goes to the key given by the caller.
 * NestedEvent stays off the bus and only counts its depth.
 */
#include "framework/InstantMessage.h"

namespace game {

void InstantMessage::Describe(engine::Describer<InstantMessage>& type) {
    type.Base<Component>()
        .Field<&InstantMessage::m_listenerKey>("m_listenerKey")
        .Field<&InstantMessage::m_listenerActions>("m_listenerActions")
        .Action("SendInstantMessage", &InstantMessage::SendInstantMessage);
}

void InstantMessage::WhenCreated() {
    // An empty key is refused by AddListener, so a component without one only sends.
    InstantMessageSystem::AddListener(m_listenerKey, engine::Bind<&InstantMessage::Listener>(this));
}
void InstantMessage::WhenDestroyed() {
    // The bus finds a listener by comparison, so this must bind the same method and object as
    // WhenCreated.
    InstantMessageSystem::RemoveListener(m_listenerKey, engine::Bind<&InstantMessage::Listener>(this));
}

void InstantMessage::SendInstantMessage(std::string message) {
    InstantMessageSystem::SendMessage(message);
}

bool InstantMessage::Listener() {
    m_listenerActions.Raise();
    // Without calls set up, the message doesn't count as handled by this listener.
    return m_listenerActions.HasCalls();
}

void NestedEvent::Describe(engine::Describer<NestedEvent>& type) {
    type.Base<Component>()
        .Field<&NestedEvent::m_firstEnterActions>("m_firstEnterActions")
        .Field<&NestedEvent::m_finalLeaveActions>("m_finalLeaveActions")
        .Action("Enter", &NestedEvent::Enter)
        .Action("Leave", &NestedEvent::Leave);
}

void NestedEvent::Enter() {
    // The old level is compared: Enter, Enter, Leave, Leave raises only at the first and the last.
    if (m_nestedLevel++ == 0)
        m_firstEnterActions.Raise();
}
void NestedEvent::Leave() {
    if (m_nestedLevel-- == 1)
        m_finalLeaveActions.Raise();
}

} // namespace game
