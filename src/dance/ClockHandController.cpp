#include "dance/ClockHandController.h"

#include "engine/core/Application.h"
#include "engine/core/Transform.h"
#include "framework/TimeUtil.h"
#include "services/AudioHandler.h"

namespace game {

void ClockHandController::Describe(engine::Describer<ClockHandController>& type) {
    type.Base<Component>()
        .Field<&ClockHandController::m_hourHand>("m_hourHand")
        .Field<&ClockHandController::m_minuteHand>("m_minuteHand")
        .Field<&ClockHandController::m_chimes>("m_chimes")
        .Field<&ClockHandController::m_chimeSeconds>("m_chimeSeconds")
        .Field<&ClockHandController::m_strikes>("m_strikes")
        .Field<&ClockHandController::m_strikeSeconds>("m_strikeSeconds")
        .Action("StrikeOnce", &ClockHandController::StrikeOnce);
}

void ClockHandController::WhenEnabled() {
    engine::Application::OnPause().Add(engine::Bind<&ClockHandController::ForgetHour>(this));
    m_previousHour.reset();
}
void ClockHandController::WhenDisabled() {
    engine::Application::OnPause().Remove(engine::Bind<&ClockHandController::ForgetHour>(this));
}
// Hours that pass while nobody looks don't strike.
void ClockHandController::ForgetHour(bool /*paused*/) {
    m_previousHour.reset();
}

void ClockHandController::EachFrame() {
    const auto now = TimeUtil::LocalTime();
    const auto sinceMidnight =
        std::chrono::duration_cast<std::chrono::minutes>(now - std::chrono::floor<std::chrono::days>(now)).count();
    const int hour = int(sinceMidnight / 60), minute = int(sinceMidnight % 60);
    if (minute != m_shownMinute) {
        m_shownMinute = minute;
        // Seen from the front, clockwise is negative.
        if (engine::SceneObject* const hand = GetObject().FindBelow(m_hourHand))
            hand->GetTransform().SetLocalAngles({0, 0, -30.f * float(hour)});
        if (engine::SceneObject* const hand = GetObject().FindBelow(m_minuteHand))
            hand->GetTransform().SetLocalAngles({0, 0, -6.f * float(minute)});
    }
    if (m_previousHour && *m_previousHour != hour)
        StartRoutine(Chime(hour));
    m_previousHour = hour;
}

engine::Routine ClockHandController::Chime(int hour) {
    if (!m_chimes.empty()) {
        AudioHandler::Play(m_chimes);
        co_yield engine::Seconds(m_chimeSeconds);
    }
    for (int strikes = m_strikes.empty() ? 0 : (hour + 11) % 12 + 1; strikes > 0; --strikes) {
        AudioHandler::Play(m_strikes);
        co_yield engine::Seconds(m_strikeSeconds);
    }
}

} // namespace game
