// Works out the time of day of the place behind the menu, and tells those who change with it. It follows the story: the next task
// names it. Once the day's tasks are done, it is that of the player's clock.
#pragma once
#include "dance/TimeOfDay.h"
#include "framework/Singleton.h"

#include <chrono>
#include <vector>

namespace game {

class TimeController;

struct TimesOfDay {
    static void Describe(engine::Describer<TimesOfDay>& type);

    int hour = 0;
    int minute = 0;
};

class TimeManager final : public SceneSingleton<TimeManager> {
public:
    static void Describe(engine::Describer<TimeManager>& type);

    // Looks again. Both do nothing before the diary is known; the second one tells that controller in any case.
    void CheckTime();
    void CheckTime(TimeController& controller);
    // That time from now on, whatever the story says. None ends it.
    void ShowTimeOfDay(TimeOfDay time);
    TimeOfDay CurrentTimeOfDay() const { return m_currentTimeOfDay; }
    // By the clock: the latest of the six marks that has passed.
    TimeOfDay GetTimeOfDay(std::chrono::minutes sinceMidnight) const;

    // Controllers do this themselves.
    void RegisterTimeController(TimeController& controller) { m_timeControllers.push_back(&controller); }
    void RemoveTimeController(TimeController& controller) { std::erase(m_timeControllers, &controller); }

    void WhenCreated() override;
    void WhenDestroyed() override;

private:
    bool SetTimeOfDay();
    bool OnDiaryInitialised();
    bool OnDayUpdated();

    TimesOfDay m_sunriseTime{6, 0};
    TimesOfDay m_morningTime{9, 0};
    TimesOfDay m_middayTime{12, 0};
    TimesOfDay m_afternoonTime{15, 0};
    TimesOfDay m_sunsetTime{18, 0};
    TimesOfDay m_nightTime{21, 0};
    TimeOfDay m_currentTimeOfDay = TimeOfDay::None;
    TimeOfDay m_previousTimeOfDay = TimeOfDay::None;
    TimeOfDay m_shownTimeOfDay = TimeOfDay::None;
    std::vector<TimeController*> m_timeControllers;
};

} // namespace game
