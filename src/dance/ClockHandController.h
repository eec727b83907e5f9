// A clock in the scenery that shows the player's time and strikes the hours.
#pragma once
#include "engine/core/Component.h"

#include <optional>

namespace game {

class ClockHandController final : public engine::Component {
public:
    static void Describe(engine::Describer<ClockHandController>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

    // It goes again: chimes, and one stroke.
    void StrikeOnce() { StartRoutine(Chime(1)); }

private:
    void ForgetHour(bool paused);
    void Turn(const std::string& name, int degrees);
    engine::Routine Chime(int hour);

    std::string m_hourHand = "HourHand"; // names of objects below this one
    std::string m_minuteHand = "MinuteHand";
    std::string m_chimes;    // sounds; empty for none
    float m_chimeOffset = 0; // seconds between the end of the sound and what follows
    std::string m_strikes;
    float m_strikeOffset = 0;

    std::optional<int> m_previousHour;
    int m_shownMinute = -1;
};

} // namespace game
