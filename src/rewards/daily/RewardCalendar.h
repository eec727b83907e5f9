// The calendars as the designers write them, in "dailyRewards/" of the content bundle "Economy": weeks that follow each other,
// and those of festivals with their dates.
#pragma once
#include "framework/CustomDate.h"

#include <cstdint>
#include <string>
#include <vector>

namespace game {

enum class DailyRewardType : int32_t { None, HardCurrency, SoftCurrency, Booster, WardrobeItem, Gacha };

struct SingleDailyReward {
    static void Describe(engine::Describer<SingleDailyReward>& type);

    DailyRewardType Type = DailyRewardType::None;
    std::string Attrib; // which booster, item or box
    int32_t RewardAmount = 0;
    std::string Icon; // on the cover of a day with a box
};

// What one day gives. A box comes alone.
struct DailyRewards {
    static void Describe(engine::Describer<DailyRewards>& type);

    std::vector<SingleDailyReward> Rewards;
};

struct RewardsForWeek {
    static void Describe(engine::Describer<RewardsForWeek>& type);

    std::string WeekId;
    std::vector<game::DailyRewards> DailyRewards;
};

struct SeasonalRewardsForWeek final : RewardsForWeek {
    static void Describe(engine::Describer<SeasonalRewardsForWeek>& type);

    std::string Title;
    CustomDate StartDate;
    CustomDate EndDate;
    bool IsAdvent = false; // each present only on its own day
};

struct RewardsFileLocation {
    static void Describe(engine::Describer<RewardsFileLocation>& type);

    std::string WeekId;
    std::string FileName;
};

struct SeasonalRewardsFileLocation final : RewardsFileLocation {
    static void Describe(engine::Describer<SeasonalRewardsFileLocation>& type);

    CustomDate StartDate;
    CustomDate EndDate; // the day after the last one
};

struct DailyRewardsLocation {
    static void Describe(engine::Describer<DailyRewardsLocation>& type);
    std::vector<RewardsFileLocation> m_weeklyRewardIds;
};
struct SeasonalRewardsLocation {
    static void Describe(engine::Describer<SeasonalRewardsLocation>& type);
    std::vector<SeasonalRewardsFileLocation> m_seasonalWeeklyRewardIds;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::DailyRewardType> {
    static constexpr EnumerationValue values[] = {{"None", 0},    {"HardCurrency", 1}, {"SoftCurrency", 2},
                                                  {"Booster", 3}, {"WardrobeItem", 4}, {"Gacha", 5}};
};
