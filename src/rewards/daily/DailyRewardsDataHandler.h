// How the player goes through the calendars: which week it is, which day is due, and what comes later. The progress is kept in
// the profile.
#pragma once
#include "player/DailyRewardsProgress.h"
#include "rewards/daily/RewardCalendar.h"

#include <optional>
#include <set>

namespace game {

class DailyRewardsDataHandler {
public:
    using Progress = DailyRewardsProgress::RewardsProgressData;

    // All others need a profile.
    static DailyRewardsProgress* FindProgress();
    static Progress& GetRewardsData(bool isSeasonal);
    // The week that was continued or begun last; none before.
    const RewardsForWeek* GetCachedRewardsForWeek(bool isSeasonal) const;
    const SeasonalRewardsForWeek* GetSeasonalWeek() const {
        return m_cachedSeasonalForWeek ? &*m_cachedSeasonalForWeek : nullptr;
    }

    // A new day has begun since the last present. The first time that anybody asks only begins to count.
    static bool IsDayDue(Progress& progress);
    // Goes on with the player's week, or begins the next one. False when there is none.
    bool TryGetRewardsForWeek();
    // The same for the festival that is on. A week that was begun may be ended after it.
    bool TryGetRewardsForSeasonalWeek();
    // The day that was shown then is taken: the next one may be due at once.
    void SaveProgress(bool isSeasonal, int64_t shownTime);

    // The things to wear that the weeks to come will give, the first of each kind. They can't be had otherwise before.
    std::set<std::string, std::less<>> DetermineFutureRewards();

    // The regular week after those that were completed, the latest of them last: the first follower that is not among them, else
    // the one that was completed longest ago.
    const RewardsFileLocation* PickRewardsForWeek(const std::vector<std::string>& pastWeekIDs);

private:
    const std::vector<RewardsFileLocation>& GetAllDailyRewardsLocations();
    std::vector<const RewardsFileLocation*> FutureRewardWeekOrder();
    bool StartRewardsForWeek();
    bool StartRewardsForSeasonalWeek();
    bool UpdateOutOfAdvent(const SeasonalRewardsForWeek& week);
    static void SaveNewWeek(Progress& progress, const std::string& weekId);

    std::vector<RewardsFileLocation> m_locations; // empty until the bundle has them
    std::optional<RewardsForWeek> m_cachedDailyForWeek;
    std::optional<SeasonalRewardsForWeek> m_cachedSeasonalForWeek;
};

} // namespace game
