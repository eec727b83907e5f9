// A cup from its first score to its reward, in the whole game.
#include "backend/TestBackend.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "boot/StoryPlayer.h"
#include "diary/DiaryManager.h"
#include "engine/canvas/Button.h"
#include "menu/MenuController.h"
#include "rewards/gacha/GachaController.h"
#include "services/SceneController.h"
#include "tournaments/ScoreSubmission.h"
#include "tournaments/TournamentUIManager.h"
#include "ui/PopupManager.h"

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

} // namespace
