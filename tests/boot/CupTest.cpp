// A cup from its first score to its reward, in the whole game.
#include "backend/TestBackend.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "boot/StoryPlayer.h"
#include "diary/DiaryManager.h"
#include "engine/canvas/Button.h"
#include "match3/levels/PoolLevel.h"
#include "menu/MenuController.h"
#include "rewards/gacha/GachaController.h"
#include "services/SceneController.h"
#include "tournaments/ScoreSubmission.h"
#include "tournaments/TournamentTicketsManager.h"
#include "tournaments/TournamentUIManager.h"
#include "tournaments/friends/FacebookBotsManager.h"
#include "tournaments/friends/FacebookManager.h"
#include "tournaments/friends/FriendManager.h"
#include "ui/PopupManager.h"

#include <set>

namespace {

using Cups = game::TournamentUIManager;
using game::LeaderboardStatus;

class CupTest : public test::Backend {
protected:
    CupTest() {
        failOnErrors = false; // of a broken line
        game::RegisterGameTypes();
        game::ConnectGameServices();
        game::StartAt("Menu");
        StartGame();
        for (int level = 0; !Cups::AreTournamentsUnlocked() && level < 100; ++level) {
            game::Transaction win(game::TransactionType::Match3CompleteReward, game::TransactionEnvironment::Match3Reward);
            win.levelScore.emplace();
            win.levelScore->Level = "won" + std::to_string(level);
            win.levelScore->Score = win.levelScore->Stars = 3;
            Profile().Inventory.ApplyTransaction(win);
            Play();
        }
        Profile().Name = "Ada";
    }

    void Play() {
        RunFrames(1, 0.02);
        std::this_thread::yield();
    }
    // Answers whatever asks something meanwhile.
    template <class Condition>
    testing::AssertionResult Wait(Condition&& condition) {
        for (int frame = 0; frame < 20'000; ++frame) {
            Play();
            if (condition())
                return testing::AssertionSuccess();
            const game::SceneController* const scenes = game::SceneController::Instance();
            if (frame % 50 != 0 || !scenes || scenes->CurrentlyLoading())
                continue;
            if (engine::Button* const answer = IsAsked() ? game::StoryPlayer::FindAnswer() : nullptr)
                answer->Click();
        }
        return testing::AssertionFailure() << "the cup stays " << int(Cups::GetLeaderboardStatus());
    }
    static bool IsAsked() {
        const game::PopupManager* const popups = game::PopupManager::Instance();
        const auto* const boxes = game::GachaController::Instance();
        return (popups && popups->GetActivePopup()) || (boxes && boxes->IsActive());
    }
    testing::AssertionResult WaitFor(LeaderboardStatus status) {
        return Wait([=] { return Cups::GetLeaderboardStatus() == status && !Cups::Instance()->IsLoading(); });
    }

    void Dance(int64_t score, std::vector<game::InventoryItem> spent = {}) {
        game::ScoreSubmission submission;
        submission.cup = Cups::GetLeaderboard();
        submission.entry.Score = score;
        submission.refundable = std::move(spent);
        game::ScoreSubmission::Begin(std::move(submission));
    }
    int64_t GetOwnScore() const {
        const std::vector<game::LeaderboardEntry>* const players = Cups::GetLeaderboardEntries();
        return players ? players->at(size_t(Cups::GetLeaderboardPosition())).Score : 0;
    }
};

TEST_F(CupTest, IsWonOnceThoughTheLineBreaks) {
    ASSERT_TRUE(Wait([] { return game::DiaryManager::IsInState(game::DiaryManager::EDiaryManagerState::ReadyToPlayLevel); }));
    game::MenuController::Instance()->LerpToScreen(game::MenuScreenType::Tournament);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Available));
    Dance(1000);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    EXPECT_EQ(GetOwnScore(), 1000);
    EXPECT_TRUE(Profile().TournamentCache.InTournament);

    // A score that gets lost gives back what was spent on it, once.
    const int64_t coins = Count("coins");
    line.isBroken = true;
    Dance(500, {{"coins", 40}});
    EXPECT_TRUE(Wait([&] { return Count("coins") == coins + 40; }));
    line.isBroken = false;
    Cups::Instance()->BumpToRefresh();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    EXPECT_EQ(GetOwnScore(), 1000);
    Dance(900'000);
    EXPECT_TRUE(Wait([&] { return GetOwnScore() == 901'000; }));

    // Its end comes while the line is broken; the reward waits.
    line.isBroken = true;
    time.MoveOn(double(Cups::GetTournamentDuration()) + 60);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    Cups::Instance()->OnEnterButton();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    EXPECT_EQ(Count("coins"), coins + 40);
    line.isBroken = false;
    Cups::Instance()->OnEnterButton();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Available));
    EXPECT_EQ(Count("coins"), coins + 40 + 25) << "what the winner's box holds";
    EXPECT_FALSE(Profile().TournamentCache.InTournament);
}

TEST_F(CupTest, HasTicketsAnewEachDayAndKeepsWonOnesToItsEnd) {
    ASSERT_TRUE(Wait([] { return game::TournamentTicketsManager::Instance(); }));
    game::TournamentTicketsManager& tickets = *game::TournamentTicketsManager::Instance();
    tickets.RefreshTournamentTickets(false);
    const int64_t daily = Count("tickets");
    ASSERT_GT(daily, 1);
    tickets.SpendTicket();
    tickets.StartManager();
    EXPECT_EQ(Count("tickets"), daily - 1) << "the same day brings no more";
    time.MoveOn(24 * 60 * 60);
    tickets.StartManager();
    EXPECT_EQ(Count("tickets"), daily);
    Gain("tickets", 2);
    tickets.RefreshTicketsOnNewTournamentFinish();
    EXPECT_EQ(Count("tickets"), daily + 2);
    tickets.RefreshTournamentTickets(false);
    EXPECT_EQ(Count("tickets"), daily);
}

TEST_F(CupTest, FriendsComeWithTheLoginAndStayWhileTheLineIsBroken) {
    const auto& known = Profile().FriendCache.m_cache;
    game::FacebookManager::Instance()->LoginFacebook();
    ASSERT_TRUE(Wait([&] { return !known.empty() && !game::FriendManager::Instance()->IsBusy(); }));
    const size_t count = known.size();
    EXPECT_EQ(count, game::FacebookManager::Instance()->GetFriends()->size());
    EXPECT_FALSE(game::FriendManager::GetFriendScoresForLevel("Chapter1-1").empty());
    line.isBroken = true;
    for (int second = 0; second < 320; ++second)
        RunFrames(1, 1);
    ASSERT_TRUE(Wait([] { return !game::FriendManager::Instance()->IsBusy(); }));
    EXPECT_EQ(known.size(), count);
}

TEST_F(CupTest, EveryLevelHasItsOwnDancersWhoStayTheSame) {
    ASSERT_TRUE(Wait([] { return game::FacebookBotsManager::Instance(); }));
    const auto meet = [](int number) {
        game::BoardGenerator level;
        level.SetRecipeGenerator(std::make_shared<game::PoolLevel>(game::RecipePoolCache::LoadFromPoolName("Chapter1"), number));
        EXPECT_TRUE(level.CompleteSetup());
        std::vector<std::pair<int64_t, std::string>> players;
        for (const auto& each : game::FacebookBotsManager::Instance()->GetFakePlayers(level, {}))
            players.emplace_back(each->Score, each->Name);
        return players;
    };
    const auto first = meet(3), second = meet(4);
    EXPECT_NE(first, second);
    EXPECT_EQ(first, meet(3));
    EXPECT_TRUE(std::ranges::is_sorted(first, std::greater(), [](const auto& each) { return each.first; }));
    std::set<std::string> names;
    for (const auto& [score, name] : first) {
        EXPECT_GT(score, 0);
        EXPECT_TRUE(!name.empty() && names.insert(name).second) << name;
    }
    EXPECT_GE(names.size(), 5u);
}

} // namespace
