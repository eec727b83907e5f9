/*
 * Raises the event that designers have set for a time of day, without keeping the time itself.
 * While enabled, the controller is registered with the TimeManager, and CheckTime hands it to that
 * manager. TriggerTimeEvents takes a time, finds the matching event and raises it.
 */
#include "diary/TimeController.h"

#include "diary/TimeManager.h"

namespace game {

void TimeController::Describe(engine::Describer<TimeController>& type) {
    type.Base<Component>()
        .Field<&TimeController::m_sunrise>("m_sunrise")
        .Field<&TimeController::m_morning>("m_morning")
        .Field<&TimeController::m_afternoon>("m_afternoon")
        .Field<&TimeController::m_midday>("m_midday")
        .Field<&TimeController::m_sunset>("m_sunset")
        .Field<&TimeController::m_night>("m_night")
        .Action("CheckTime", &TimeController::CheckTime);
}

void TimeController::WhenEnabled() {
    if (TimeManager* const manager = TimeManager::Instance())
        manager->RegisterTimeController(*this);
}

void TimeController::WhenDisabled() {
    // The manager may be absent here as well as on enabling, so each use asks for it anew.
    if (TimeManager* const manager = TimeManager::Instance())
        manager->RemoveTimeController(*this);
}

void TimeController::CheckTime() {
    if (TimeManager* const manager = TimeManager::Instance())
        manager->CheckTime(*this);
}

// The pointer leads into this object and is valid only as long as it lives.
engine::DesignerEvent<>* TimeController::FindEvent(TimeOfDay time) {
    switch (time) {
    case TimeOfDay::Sunrise:
        return &m_sunrise;
    case TimeOfDay::Morning:
        return &m_morning;
    case TimeOfDay::Midday:
        return &m_midday;
    case TimeOfDay::Afternoon:
        return &m_afternoon;
    case TimeOfDay::Sunset:
        return &m_sunset;
    case TimeOfDay::Night:
        return &m_night;
    // A time without an event gives null, which TriggerTimeEvents takes as nothing to raise.
    default:
        return nullptr;
    }
}

void TimeController::TriggerTimeEvents(TimeOfDay time) {
    if (engine::DesignerEvent<>* const event = FindEvent(time))
        event->Raise();
}

} // namespace game
