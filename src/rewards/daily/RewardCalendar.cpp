/*
 * Tells the engine's Describer which members of the calendar structs exist and under which text
 * names, from single rewards up through days and weeks to the lists of calendar files. The nesting
 * follows the structs: a week names its list of days, a day its list of rewards, and each of those
 * types describes itself. The names are plain strings, so renaming a member in the header doesn't
 * change them.
 */
#include "rewards/daily/RewardCalendar.h"

namespace game {

void SingleDailyReward::Describe(engine::Describer<SingleDailyReward>& type) {
    type.Field<&SingleDailyReward::Type>("Type")
        .Field<&SingleDailyReward::Attrib>("Attrib")
        .Field<&SingleDailyReward::RewardAmount>("RewardAmount")
        .Field<&SingleDailyReward::Icon>("Icon");
}
void DailyRewards::Describe(engine::Describer<DailyRewards>& type) {
    type.Field<&DailyRewards::Rewards>("Rewards");
}
void RewardsForWeek::Describe(engine::Describer<RewardsForWeek>& type) {
    type.Field<&RewardsForWeek::WeekId>("WeekId").Field<&RewardsForWeek::DailyRewards>("DailyRewards");
}
void SeasonalRewardsForWeek::Describe(engine::Describer<SeasonalRewardsForWeek>& type) {
    // Base brings in WeekId and DailyRewards from the ordinary week, so they are named in one
    // place for both kinds.
    type.Base<RewardsForWeek>()
        .Field<&SeasonalRewardsForWeek::Title>("Title")
        .Field<&SeasonalRewardsForWeek::StartDate>("StartDate")
        .Field<&SeasonalRewardsForWeek::EndDate>("EndDate")
        .Field<&SeasonalRewardsForWeek::IsAdvent>("IsAdvent");
}
void RewardsFileLocation::Describe(engine::Describer<RewardsFileLocation>& type) {
    type.Field<&RewardsFileLocation::WeekId>("WeekId").Field<&RewardsFileLocation::FileName>("FileName");
}
void SeasonalRewardsFileLocation::Describe(engine::Describer<SeasonalRewardsFileLocation>& type) {
    type.Base<RewardsFileLocation>()
        .Field<&SeasonalRewardsFileLocation::StartDate>("StartDate")
        .Field<&SeasonalRewardsFileLocation::EndDate>("EndDate");
}
void DailyRewardsLocation::Describe(engine::Describer<DailyRewardsLocation>& type) {
    type.Field<&DailyRewardsLocation::m_weeklyRewardIds>("m_weeklyRewardIds");
}
void SeasonalRewardsLocation::Describe(engine::Describer<SeasonalRewardsLocation>& type) {
    type.Field<&SeasonalRewardsLocation::m_seasonalWeeklyRewardIds>("m_seasonalWeeklyRewardIds");
}

} // namespace game
