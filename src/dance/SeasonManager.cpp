#include "dance/SeasonManager.h"

#include "framework/TimeUtil.h"

namespace game {

void SeasonManager::Describe(engine::Describer<SeasonManager>& type) {
    type.Base<Component>()
        .Field<&SeasonManager::m_dateActions>("m_dateActions")
        .Field<&SeasonManager::m_weatherDictionary>("m_weatherDictionary");
}
void SeasonManager::DateActions::Describe(engine::Describer<DateActions>& type) {
    type.Field<&DateActions::m_month>("m_month").Field<&DateActions::m_weather>("m_weather");
}

void SeasonManager::SetupWeather() {
    const std::chrono::year_month_day today(std::chrono::floor<std::chrono::days>(TimeUtil::LocalTime()));
    const int month = int(unsigned(today.month()));
    if (month == m_currentMonth)
        return;
    m_currentMonth = month;
    for (const DateActions& row : m_dateActions)
        if (int(row.m_month) + 1 == month)
            if (const auto weather = m_weatherDictionary.find(row.m_weather); weather != m_weatherDictionary.end())
                weather->second.Raise();
}

} // namespace game
