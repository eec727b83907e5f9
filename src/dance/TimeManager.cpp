/*
 * Works out the current time of day and passes it to the registered controllers. A time set
 * through ShowTimeOfDay comes first, then the one named by the story's next task, then the local
 * clock. SetTimeOfDay makes that choice, and both forms of CheckTime start with it. The general
 * form speaks only when the result differs from the last one it announced, while the form for one
 * controller repeats the current time.
 */
#include "dance/TimeManager.h"

#include "dance/TimeController.h"
#include "framework/InstantMessageSystem.h"
#include "framework/ParseEnum.h"
#include "framework/TimeUtil.h"
#include "match3/play/LevelStory.h"

namespace game {

namespace {

constexpr int kMinutesOfDay = 24 * 60;

} // namespace

void TimesOfDay::Describe(engine::Describer<TimesOfDay>& type) {
    type.Field<&TimesOfDay::hour>("hour").Field<&TimesOfDay::minute>("minute");
}

void TimeManager::Describe(engine::Describer<TimeManager>& type) {
    type.Base<Component>()
        .Field<&TimeManager::m_sunriseTime>("m_sunriseTime")
        .Field<&TimeManager::m_morningTime>("m_morningTime")
        .Field<&TimeManager::m_middayTime>("m_middayTime")
        .Field<&TimeManager::m_afternoonTime>("m_afternoonTime")
        .Field<&TimeManager::m_sunsetTime>("m_sunsetTime")
        .Field<&TimeManager::m_nightTime>("m_nightTime")
        .Action("CheckTime", static_cast<void (TimeManager::*)()>(&TimeManager::CheckTime))
        .Action("ShowTimeOfDay", &TimeManager::ShowTimeOfDay);
}

void TimeManager::WhenCreated() {
    if (!RegisterInstance())
        return;
    InstantMessageSystem::AddListener(LevelStory::TODAY_UPDATED, engine::Bind<&TimeManager::OnDiaryInitialised>(this));
    InstantMessageSystem::AddListener(LevelStory::DAY_UPDATED, engine::Bind<&TimeManager::OnDayUpdated>(this));
}

void TimeManager::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(LevelStory::TODAY_UPDATED, engine::Bind<&TimeManager::OnDiaryInitialised>(this));
    InstantMessageSystem::RemoveListener(LevelStory::DAY_UPDATED, engine::Bind<&TimeManager::OnDayUpdated>(this));
}

// Later changes of a day come with what is shown next.
bool TimeManager::OnDiaryInitialised() {
    InstantMessageSystem::RemoveListener(LevelStory::TODAY_UPDATED, engine::Bind<&TimeManager::OnDiaryInitialised>(this));
    CheckTime();
    return true;
}

// Its weather comes at once, too.
bool TimeManager::OnDayUpdated() {
    CheckTime();
    return true;
}

// Measures how many minutes ago each mark was last reached, wrapping around midnight, and takes
// the smallest. At 02:00 with night at 21:00 this gives (120 - 1260 + 1440) % 1440 = 300, against
// 480 for sunset at 18:00, so it is still night. If two marks share a minute, the earlier row
// wins.
TimeOfDay TimeManager::GetTimeOfDay(std::chrono::minutes sinceMidnight) const {
    const std::pair<TimesOfDay, TimeOfDay> marks[] = {
        {m_sunriseTime, TimeOfDay::Morning},     {m_morningTime, TimeOfDay::Morning}, {m_middayTime, TimeOfDay::Midday},
        {m_afternoonTime, TimeOfDay::Afternoon}, {m_sunsetTime, TimeOfDay::Sunset},   {m_nightTime, TimeOfDay::Night}};
    TimeOfDay latest = TimeOfDay::None;
    int shortest = kMinutesOfDay;
    for (const auto& [mark, time] : marks) {
        const int passed = (int(sinceMidnight.count()) - mark.hour * 60 - mark.minute + kMinutesOfDay) % kMinutesOfDay;
        if (passed >= shortest)
            continue;
        shortest = passed;
        latest = time;
    }
    return latest;
}

void TimeManager::ShowTimeOfDay(TimeOfDay time) {
    m_shownTimeOfDay = time;
    CheckTime();
}

// Returns false if there is no time to announce. Without a story the old value stays in
// m_currentTimeOfDay; a shown time needs no story.
bool TimeManager::SetTimeOfDay() {
    if (m_shownTimeOfDay != TimeOfDay::None) {
        m_currentTimeOfDay = m_shownTimeOfDay;
        return true;
    }
    const LevelStory* const story = LevelStory::Known();
    if (!story)
        return false;
    const LocalDateTime now = TimeUtil::LocalTime();
    const auto task = story->GetNextTaskConfig();
    // Subtracting the start of the day from the local time leaves the time since midnight, cut to
    // whole minutes.
    m_currentTimeOfDay =
        task ? ParseEnum<TimeOfDay>(task->TimeOfDay)
             : GetTimeOfDay(std::chrono::floor<std::chrono::minutes>(now - std::chrono::floor<std::chrono::days>(now)));
    return m_currentTimeOfDay != TimeOfDay::None;
}

void TimeManager::CheckTime() {
    if (!SetTimeOfDay() || m_currentTimeOfDay == m_previousTimeOfDay)
        return;
    m_previousTimeOfDay = m_currentTimeOfDay;
    // Goes through a copy, because controllers that are enabled or disabled by these events change
    // the list itself.
    for (TimeController* const controller : std::vector(m_timeControllers))
        controller->TriggerTimeEvents(m_currentTimeOfDay);
}

// Leaves m_previousTimeOfDay alone, so a controller that asks for itself doesn't keep the others
// from hearing of a change.
void TimeManager::CheckTime(TimeController& controller) {
    if (SetTimeOfDay())
        controller.TriggerTimeEvents(m_currentTimeOfDay);
}

} // namespace game
