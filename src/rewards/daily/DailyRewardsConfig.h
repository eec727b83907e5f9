// The calendars at the designers' desk, and how they become files of the content bundle.
#pragma once
#include "rewards/daily/RewardCalendar.h"

#include <filesystem>

namespace game {

struct DailyRewardsConfig {
    template <class Week>
    struct WeekConfig {
        std::string Name; // of its file
        Week Rewards;     // left out while it has no id
    };
    std::vector<WeekConfig<RewardsForWeek>> m_allWeeklyRewards;
    std::vector<WeekConfig<SeasonalRewardsForWeek>> m_allSeasonalWeeklyRewards;

    // Writes the weeks and their two lists into "dailyRewards" of that folder; nothing without weeks. False when a file could not
    // be written: the lists then lack its week.
    bool WriteBundle(const std::filesystem::path& folder) const;
};

} // namespace game
