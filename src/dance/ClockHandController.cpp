/*
 * Reads the local time each frame, turns the two hands when the minute changes and starts the
 * chimes when the hour differs from that of the frame before. An empty m_previousHour means that
 * no hour has been seen yet, so the first frame after enabling or a pause event just records the
 * hour.
 */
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
        .Field<&ClockHandController::m_chimeOffset>("m_chimeOffset")
        .Field<&ClockHandController::m_strikes>("m_strikes")
        .Field<&ClockHandController::m_strikeOffset>("m_strikeOffset")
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
    // Taking off the start of the day leaves the time since midnight: 15:20 gives 920 minutes, so
    // hour 15 and minute 20.
    const auto sinceMidnight =
        std::chrono::duration_cast<std::chrono::minutes>(now - std::chrono::floor<std::chrono::days>(now)).count();
    const int hour = int(sinceMidnight / 60), minute = int(sinceMidnight % 60);
    if (minute != m_shownMinute) {
        m_shownMinute = minute;
        Turn(m_hourHand, 30 * hour);
        Turn(m_minuteHand, 6 * minute);
    }
    if (m_previousHour && *m_previousHour != hour)
        StartRoutine(Chime(hour));
    m_previousHour = hour;
}

void ClockHandController::Turn(const std::string& name, int degrees) {
    if (engine::SceneObject* const hand = GetObject().FindBelow(name)) {
        engine::Vector3 angles = hand->GetTransform().GetLocalAngles();
        // The other two angles stay as the scene has them. A hand that isn't found is skipped.
        angles.z = -float(degrees); // seen from the front
        hand->GetTransform().SetLocalAngles(angles);
    }
}

engine::Routine ClockHandController::Chime(int hour) {
    if (!m_chimes.empty()) {
        AudioHandler::Play(m_chimes);
        co_yield engine::Seconds(AudioHandler::GetLength(m_chimes) + m_chimeOffset);
    }
    // Turns 0 to 23 into strokes on a twelve-hour dial: 0 and 12 give 12, 13 gives 1. Without a
    // strike sound the count is 0 and the loop doesn't run.
    for (int strikes = m_strikes.empty() ? 0 : (hour + 11) % 12 + 1; strikes > 0; --strikes) {
        AudioHandler::Play(m_strikes);
        co_yield engine::Seconds(AudioHandler::GetLength(m_strikes) + m_strikeOffset);
    }
}

} // namespace game
