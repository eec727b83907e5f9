/*
 * Writes a daily rewards configuration into a folder and reads it back. Every week with an id
 * becomes a file of its own, named after its entry, and a row in a list that points to that file.
 * Ordinary and seasonal weeks go into separate lists.
 */
#include "rewards/daily/DailyRewardsConfig.h"
#include "framework/FileUtil.h"
#include "support/PlayerFolder.h"

namespace {

using DailyRewardsConfig = test::PlayerFolder;

TEST_F(DailyRewardsConfig, WeeksBecomeFilesAndRowsOfTheirList) {
    game::DailyRewardsConfig config;
    // Having nothing to write counts as success and must not even leave an empty folder behind.
    ASSERT_TRUE(config.WriteBundle(m_folder));
    EXPECT_FALSE(std::filesystem::exists(m_folder / "dailyRewards"));

    const game::DailyRewards day{{{game::DailyRewardType::SoftCurrency, "", 30, ""}}};
    config.m_allWeeklyRewards.resize(2);
    config.m_allWeeklyRewards[0].Name = "unnamed"; // its week has no id yet
    config.m_allWeeklyRewards[1].Name = "spring";
    config.m_allWeeklyRewards[1].Rewards.WeekId = "week1";
    config.m_allWeeklyRewards[1].Rewards.DailyRewards = {day, day};
    config.m_allSeasonalWeeklyRewards.resize(1);
    config.m_allSeasonalWeeklyRewards[0].Name = "advent";
    config.m_allSeasonalWeeklyRewards[0].Rewards.WeekId = "december";
    config.m_allSeasonalWeeklyRewards[0].Rewards.EndDate.Day = 25;
    ASSERT_TRUE(config.WriteBundle(m_folder));

    const std::filesystem::path folder = m_folder / "dailyRewards";
    game::DailyRewardsLocation weeks;
    ASSERT_TRUE(game::FileUtil::ReadJSONFile(folder / "allDailyRewards.json", weeks));
    // Two weeks went in, but the one without an id gets neither a row here nor a file.
    ASSERT_EQ(weeks.m_weeklyRewardIds.size(), 1);
    EXPECT_EQ(weeks.m_weeklyRewardIds[0].WeekId, "week1");
    game::RewardsForWeek week;
    // The row holds a file name relative to the folder of the list, so it is joined to that folder
    // before reading.
    ASSERT_TRUE(game::FileUtil::ReadJSONFile(folder / weeks.m_weeklyRewardIds[0].FileName, week));
    ASSERT_EQ(week.DailyRewards.size(), 2);
    EXPECT_EQ(week.DailyRewards[1].Rewards[0].RewardAmount, 30);
    EXPECT_FALSE(std::filesystem::exists(folder / "unnamed.json"));

    game::SeasonalRewardsLocation festivals;
    ASSERT_TRUE(game::FileUtil::ReadJSONFile(folder / "allSeasonalRewards.json", festivals));
    ASSERT_EQ(festivals.m_seasonalWeeklyRewardIds.size(), 1);
    EXPECT_EQ(festivals.m_seasonalWeeklyRewardIds[0].FileName, "advent.json");
    // The date was set on the week, and has to be in the list as well, where it can be read
    // without opening the week's file.
    EXPECT_EQ(festivals.m_seasonalWeeklyRewardIds[0].EndDate.Day, 25);
}

} // namespace
