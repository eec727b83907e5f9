/*
 * Holds a designer event and a minimum quality level for each time of day, and raises the event
 * that fits the time it is given. While enabled, the component is in TimeManager's list, which
 * calls TriggerTimeEvents when the time changes. CheckTime goes the other way: it asks the manager
 * to work out the time and tell this controller alone.
 */
#include "dance/TimeController.h"

#include "dance/TimeManager.h"
#include "services/QualityHelper.h"

namespace game {

void TimeEvents::Describe(engine::Describer<TimeEvents>& type) {
    type.Field<&TimeEvents::m_minQuality>("m_minQuality").Field<&TimeEvents::m_action>("m_action");
}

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

// Sets the same minimum for all six times in place of the default VeryHigh.
TimeController::TimeController(CustomQualityLevels minQuality) {
    for (TimeEvents* const events : {&m_sunrise, &m_morning, &m_afternoon, &m_midday, &m_sunset, &m_night})
        events->m_minQuality = minQuality;
}

void TimeController::WhenEnabled() {
    if (TimeManager* const manager = TimeManager::Instance())
        manager->RegisterTimeController(*this);
}

void TimeController::WhenDisabled() {
    if (TimeManager* const manager = TimeManager::Instance())
        manager->RemoveTimeController(*this);
}

void TimeController::CheckTime() {
    if (TimeManager* const manager = TimeManager::Instance())
        manager->CheckTime(*this);
}

// Null for None and for values outside the enumeration, so callers must check the result.
TimeEvents* TimeController::FindEvents(TimeOfDay time) {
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
    default:
        return nullptr;
    }
}

// The level counts upwards: a device at exactly the minimum still qualifies.
bool TimeController::SuitsDevice(TimeOfDay time) {
    const TimeEvents* const events = FindEvents(time);
    return events && QualityHelper::GetQualityLevel() >= int(events->m_minQuality);
}

// SuitsDevice is false when there are no events for the time, so the pointer can be used unchecked
// after it.
void TimeController::TriggerTimeEvents(TimeOfDay time) {
    if (SuitsDevice(time))
        FindEvents(time)->m_action.Raise();
}

} // namespace game
