/*
 * Ends the game at many points while a present is being taken and checks that the player has it
 * once or can still take it. Each present is first played through for a new player, and every
 * state of the save file is kept on the way. Then the game is started afresh from each of those
 * files, where the mark that the present was taken and its coins must agree. Start has to tear
 * down the previous game completely, as the managers are shared through their instances.
 */
#include "RewardsTest.h"
#include "diary/DiaryManager.h"
#include "engine/data/SceneLoading.h"
#include "rewards/challenges/ChallengesManager.h"
#include "rewards/daily/DailyRewardsManager.h"
#include "rewards/daily/DailyRewardsPopup.h"
#include "rewards/gacha/GachaController.h"
#include "rewards/gacha/GachaFlow.h"
#include "rewards/gacha/GachaOfflineManager.h"

#include <fmt/format.h>

namespace game {

namespace {

// The game may end between any two frames. What the player finds afterwards is what his file held then.
class KilledGame : public test::RewardsWithProfile {
protected:
    // All presents are worth a fixed number of coins, so a wrong total shows at once: both keys of
    // the box's curve are 70, and the achievement adds 5 to make 75. The challenge requires 0
    // levels and can be claimed straight away.
    KilledGame() {
        WriteFile(
            "gacha.json",
            R"({"gachaBoxes": [{"name": "box", "slots": [{"m_currencyOptions": [{"type": "Coins", "value": [[0, 70], [1, 70]]}],
                                                     "m_accessoryOptions": [], "m_outfitOptions": []}]}]})");
        WriteFile("dailyRewards/allDailyRewards.json", R"({"m_weeklyRewardIds": [{"WeekId": "A", "FileName": "a.json"}]})");
        WriteStory();
        WriteFile("challenges/allChallenges.json", R"({
            "DailyChallenges": {"Regular": [{"UID": "task", "Type": "TotalLevelsCompleted", "NumRequired": 0, "Rewards": [{"Type": "OfflineGacha", "ItemID": "box"}]}]},
            "Achievements": [{"UID": "goal", "Type": "DaysPlayed", "ChallengeDefinitions": [
                {"NumRequired": 1, "Rewards": [{"Type": "Currency", "Quantity": 5}, {"Type": "OfflineGacha", "ItemID": "box"}]}]}]})");
    }
    // All seven days are alike, so it does not matter which one is due. Call it before Start, so
    // that the new game finds the file.
    void SetDay(const char* rewards) {
        const std::string day = fmt::format(R"({{"Rewards": [{}]}})", rewards);
        WriteFile("dailyRewards/a.json",
                  fmt::format(R"({{"WeekId": "A", "DailyRewards": [{0}, {0}, {0}, {0}, {0}, {0}, {0}]}})", day));
    }

    // With the player's file as it was; none for a new player.
    void Start(const std::string& save) {
        // The old game has to go before its files do, and its .previous copy goes as well, so that
        // the new one begins with the given save or with none.
        engine::DestroyEverything();
        std::filesystem::remove(m_file.string() + ".previous");
        std::filesystem::remove(m_file);
        if (!save.empty()) {
            ASSERT_TRUE(engine::WriteFile(m_file, save));
        }
        // The player's profile comes first; the scenes and the managers made below work with it.
        PlayerManager& manager = *PlayerManager::Instance();
        RunFrames();
        manager.GetDataSaver().FinishSaves();
        RunFrames(2);
        engine::LoadScene("Interface");
        const auto load = engine::LoadScene("Presents");
        while (!load->IsDone())
            RunFrames();
        engine::SceneObject& managers = engine::SceneObject::Create("Managers");
        managers.AddComponent<GachaOfflineManager>();
        managers.AddComponent<DiaryManager>();
        managers.AddComponent<ChallengesManager>();
        RunFrames(2);
    }

    // Plays on until the box is closed again, and keeps every file that there was.
    std::vector<std::string> PlayAndKeepSaves() {
        std::vector<std::string> saves;
        for (int frame = 0; frame < 200; ++frame) {
            // Finishing the saves before reading makes the file show what this very frame would
            // leave behind. The first round does so before any frame has run after the claim.
            PlayerManager::Instance()->GetDataSaver().FinishSaves();
            std::string save = engine::ReadFile(m_file).value_or("");
            // Most frames change nothing, so a file is kept only if it differs from the one
            // before.
            if (saves.empty() || saves.back() != save)
                saves.push_back(std::move(save));
            // A tap on every tenth frame gets through the opening, which would otherwise wait for
            // the player.
            if (GachaFlow* const opening = frame % 10 == 9 ? engine::FindComponentOfType<GachaFlow>() : nullptr)
                opening->TapToSkip();
            RunFrames(1, 0.1);
        }
        // If this fails, the 200 frames were too few and the later states were not seen.
        EXPECT_FALSE(GachaController::Instance()->IsActive());
        return saves;
    }
};

TEST_F(KilledGame, HasGivenEachPresentOnceOrNotYet) {
    // Shows the day's popup and claims from it at once. With an advert the 30 coins are doubled to
    // 60.
    const auto takeDay = [](bool watchedAd) {
        DailyRewardsManager::Instance()->ShowNextDay();
        engine::FindComponentOfType<DailyRewardsPopup>()->ClaimReward(watchedAd);
    };
    // A new player starts at day zero, so 1 means that exactly one day was taken.
    const auto isDayTaken = [] { return GetProfile().DailyRewardProgress.DailyRewardsData.DayOffset == 1; };
    struct Present {
        const char* name;
        const char* day;
        std::function<void()> take;
        std::function<bool()> isTaken;
        int coins;
    };
    const Present presents[] = {
        {"a day", R"({"Type": "SoftCurrency", "RewardAmount": 30})", [&] { takeDay(false); }, isDayTaken, 30},
        {"a day with an advert", R"({"Type": "SoftCurrency", "RewardAmount": 30})", [&] { takeDay(true); }, isDayTaken, 60},
        {"a day with a box", R"({"Type": "Gacha", "Attrib": "box"})", [&] { takeDay(false); }, isDayTaken, 70},
        {"a challenge", "", [] { ChallengesManager::Instance()->ClaimDailyChallengeReward("task"); },
         [] { return GetProfile().ChallengesData.DailyChallenges.front().Claimed; }, 70},
        {"an achievement", "", [] { ChallengesManager::Instance()->ClaimAchievementReward("goal"); },
         [] { return GetProfile().ChallengesData.Achievements.front().Claimed; }, 75},
    };
    for (const Present& present : presents) {
        SCOPED_TRACE(present.name);
        SetDay(present.day);
        Start("");
        RunFrames(2);
        // The file must hold the player without the present before it is taken, or the earliest
        // state could not be compared.
        PlayerManager::Instance()->GetDataSaver().FinishSaves();
        present.take();
        const std::vector<std::string> saves = PlayAndKeepSaves();
        // At least one state before and one after the booking.
        EXPECT_GE(saves.size(), 2u);
        int timesTaken = 0;
        for (const std::string& save : saves) {
            Start(save);
            timesTaken += present.isTaken();
            // Mark and coins have to reach the file in the same save. Between two saves, a lost
            // present or a second one would be possible. The number in the message is the position
            // of the save.
            EXPECT_EQ(Count("coins"), present.isTaken() ? present.coins : 0) << &save - saves.data();
            if (!present.isTaken()) { // it still waits for him
                present.take();
                // Half a second is not enough to see the box through, so the coins must be there
                // without the opening having ended.
                RunSeconds(0.5);
            }
            EXPECT_EQ(Count("coins"), present.coins) << &save - saves.data();
        }
        // Without this the test would also pass if the mark were never saved.
        EXPECT_GE(timesTaken, 1);
    }
}

} // namespace

} // namespace game
