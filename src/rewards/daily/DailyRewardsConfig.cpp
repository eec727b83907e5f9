/*
 * Writes the designers' weeks as JSON files and, beside them, the two lists by which
 * DailyRewardsDataHandler later finds a week's file from its id. The regular weeks go first, then
 * the festivals, and a failed write doesn't stop the rest.
 */
#include "rewards/daily/DailyRewardsConfig.h"

#include "framework/FileUtil.h"

namespace game {

namespace {

// Adds the weeks that are written to the list.
template <class Week, class Location>
bool WriteWeeks(const std::filesystem::path& folder, const std::vector<DailyRewardsConfig::WeekConfig<Week>>& weeks,
                std::vector<Location>& list) {
    bool isWhole = true;
    for (const auto& [name, week] : weeks) {
        if (week.WeekId.empty())
            continue;
        const std::string file = name + ".json";
        // A week enters the list after its file is written, so the list names no file that failed.
        if (!FileUtil::WriteJSONFile(folder / file, week)) {
            isWhole = false;
            continue;
        }
        Location& location = list.emplace_back();
        location.WeekId = week.WeekId;
        location.FileName = file;
        // For a location type without dates this block isn't compiled.
        if constexpr (requires { location.StartDate; }) {
            location.StartDate = week.StartDate;
            location.EndDate = week.EndDate;
        }
    }
    return isWhole;
}

} // namespace

bool DailyRewardsConfig::WriteBundle(const std::filesystem::path& folder) const {
    if (m_allWeeklyRewards.empty())
        return true;
    const std::filesystem::path output = folder / "dailyRewards";
    DailyRewardsLocation weeks;
    SeasonalRewardsLocation festivals;
    bool isWhole = WriteWeeks(output, m_allWeeklyRewards, weeks.m_weeklyRewardIds);
    isWhole &= FileUtil::WriteJSONFile(output / "allDailyRewards.json", weeks);
    isWhole &= WriteWeeks(output, m_allSeasonalWeeklyRewards, festivals.m_seasonalWeeklyRewardIds);
    // The write stands before && so that it happens even when an earlier one failed.
    return FileUtil::WriteJSONFile(output / "allSeasonalRewards.json", festivals) && isWhole;
}

} // namespace game
