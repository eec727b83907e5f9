/*
 * Chooses the weather from the story's next task, or from the calendar month if there is no such
 * task, and raises the designer event stored for it. Enabling the component and day messages both
 * lead to SetupWeather. While no story is known, a one-time listener for TODAY_UPDATED brings
 * control back there.
 */
#include "dance/SeasonManager.h"

#include "framework/InstantMessageSystem.h"
#include "framework/ParseEnum.h"
#include "framework/TimeUtil.h"
#include "match3/play/LevelStory.h"

namespace game {

using engine::Bind;

void SeasonManager::Describe(engine::Describer<SeasonManager>& type) {
    type.Base<Component>()
        .Field<&SeasonManager::m_dateActions>("m_dateActions")
        .Field<&SeasonManager::m_weatherDictionary>("m_weatherDictionary");
}
void SeasonManager::DateActions::Describe(engine::Describer<DateActions>& type) {
    type.Field<&DateActions::m_month>("m_month").Field<&DateActions::m_weather>("m_weather");
}

void SeasonManager::WhenCreated() {
    if (RegisterInstance())
        InstantMessageSystem::AddListener(LevelStory::DAY_UPDATED, Bind<&SeasonManager::OnDiaryDayUpdated>(this));
}
// The TODAY_UPDATED listener may still be waiting if the story never became known, so both are
// removed.
void SeasonManager::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(LevelStory::DAY_UPDATED, Bind<&SeasonManager::OnDiaryDayUpdated>(this));
    InstantMessageSystem::RemoveListener(LevelStory::TODAY_UPDATED, Bind<&SeasonManager::OnDiaryTodayUpdated>(this));
}

bool SeasonManager::OnDiaryDayUpdated() {
    SetupWeather();
    return true;
}
// Only the first one: the diary is there.
bool SeasonManager::OnDiaryTodayUpdated() {
    InstantMessageSystem::RemoveListener(LevelStory::TODAY_UPDATED, Bind<&SeasonManager::OnDiaryTodayUpdated>(this));
    return OnDiaryDayUpdated();
}

void SeasonManager::SetupWeather() {
    const LevelStory* const story = LevelStory::Known();
    if (!story) {
        InstantMessageSystem::AddListener(LevelStory::TODAY_UPDATED, Bind<&SeasonManager::OnDiaryTodayUpdated>(this));
        return;
    }
    if (const auto task = story->GetNextTaskConfig())
        return MakeWeather(task->Weather.empty() ? Weather::None : ParseEnum<Weather>(task->Weather));
    // The month is stored even if no row matches it, so its rows are looked through once and not
    // at each update.
    const std::chrono::year_month_day today(std::chrono::floor<std::chrono::days>(TimeUtil::LocalTime()));
    const int month = int(unsigned(today.month()));
    if (std::exchange(m_currentMonth, month) == month)
        return;
    // Month counts from 0 and the calendar from 1: March is 2 in the data and 2 + 1 = 3 here.
    for (const DateActions& row : m_dateActions)
        if (int(row.m_month) + 1 == month)
            MakeWeather(row.m_weather);
}

void SeasonManager::MakeWeather(Weather weather) {
    if (const auto event = m_weatherDictionary.find(weather); event != m_weatherDictionary.end())
        event->second.Raise();
}

} // namespace game
