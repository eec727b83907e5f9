/*
 * The pool owns each event for its whole life; m_inactiveEvents only points at free ones, and the
 * one freed last is handed out first.
 */
#include "match3/rules/TileEvent.h"

namespace game {

TileEvent& TileEventPool::GetEvent(const TileEvent& content) {
    if (m_inactiveEvents.empty())
        m_inactiveEvents.push_back(m_events.emplace_back(std::make_unique<TileEvent>()).get());
    TileEvent& event = *m_inactiveEvents.back();
    m_inactiveEvents.pop_back();
    event = content;
    return event;
}

void TileEventPool::FreeEvent(TileEvent& event) {
    event.m_type = TileEvent::EventType::None;
    m_inactiveEvents.push_back(&event);
}

} // namespace game
