// A cup from its first score to its reward, in the whole game.
#include "backend/TestBackend.h"
#include "boot/Answers.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "boot/StoryPlayer.h"
#include "dance/AnimControlMain.h"
#include "dance/DanceBucketManager.h"
#include "dance/DanceBucketRenderer.h"
#include "diary/DiaryManager.h"
#include "engine/canvas/Button.h"
#include "engine/text/Text.h"
#include "match3/levels/PoolLevel.h"
#include "match3/play/BoardManager.h"
#include "menu/MenuController.h"
#include "services/SceneController.h"
#include "services/friends/FacebookManager.h"
#include "services/friends/FriendManager.h"
#include "support/AwaitedWorkers.h"
#include "tournaments/ScoreSubmission.h"
#include "tournaments/TournamentMatch3Results.h"
#include "tournaments/TournamentScreen.h"
#include "tournaments/TournamentTicketsManager.h"
#include "tournaments/TournamentUIManager.h"
#include "tournaments/friends/FacebookBotsManager.h"
#include "tournaments/friends/FacebookLeaderboard.h"
#include "tournaments/leaderboards/TournamentLeaderboard.h"
#include "tournaments/level/TournamentObjectiveSetRenderer.h"
#include "tournaments/level/TournamentScoringInterface.h"
#include "ui/PopupManager.h"

#include <regex>
#include <set>

namespace {

using Cups = game::TournamentUIManager;
using game::LeaderboardStatus;

// Plays cups through the whole game against the backend of test::Backend, whose line and clock the
// tests bend as they go. The constructor brings a player to where cups are unlocked; a test then
// opens the page, hands in scores with Dance and runs frames in Wait or WaitFor until the game has
// caught up. Restarts go through EndGame or CloseGame and then MeetPlayer, so what was saved
// decides what is still known. Much of the cup's state is static in the UI manager, and the
// helpers read it there.
class CupTest : public test::Backend {
protected:
    CupTest() {
        failOnErrors = false; // of a broken line
        game::RegisterGameTypes();
        game::ConnectGameServices();
        MeetPlayer();
    }

    // A new one, who may enter cups.
    void MeetPlayer() {
        // Serves restarts too: a save that has cups unlocked already skips the loop and just goes
        // on. The cap of 100 wins keeps a changed unlock rule from looping for ever; the tests
        // then fail at their first wait for a cup.
        game::StartAt("Menu");
        StartGame();
        for (int level = 0; !Cups::AreTournamentsUnlocked() && level < 100; ++level) {
            game::Transaction win(game::TransactionType::Match3CompleteReward, game::TransactionEnvironment::Match3Reward);
            win.levelScore.emplace();
            // The levels are named won0, won1 and so on, so no win repeats an earlier level.
            win.levelScore->Level = "won" + std::to_string(level);
            win.levelScore->Score = win.levelScore->Stars = 3;
            Profile().Inventory.ApplyTransaction(win);
            Play();
        }
        Profile().Name = "Ada";
    }

    // To be called between the end of one game and the next MeetPlayer, as both callers do; a
    // running game still holds its profile and could save it again.
    void ForgetPlayer() const {
        // The listing is copied into a vector first, because removing files while a directory
        // iterator walks over them leaves open what it visits next.
        for (const auto& file : std::vector(std::filesystem::directory_iterator(m_folder), {}))
            if (file.path().filename().string().starts_with("PlayerProfile"))
                std::filesystem::remove(file);
    }
    // As phones do it: nothing is saved any more, and what only the game knew is gone.
    static void EndGame() {
        // Destroying the objects doesn't touch static members, so the cup manager's are reset by
        // hand. Without that the next MeetPlayer would start with the table of the game before.
        engine::DestroyEverything();
        Cups::SetupStatic(nullptr);
    }

    // As who signs in and chooses another of his saves.
    void GoOnWith(const game::PlayerProfile& save) {
        const auto choice = std::make_shared<game::CloudSyncOutcome>();
        choice->m_result = game::ECloudSyncResult::Success_Loaded;
        // A copy, so that the game can change its profile without changing the caller's snapshot,
        // which several tests load more than once. It also allows passing Profile() itself, the
        // very object that is being replaced.
        choice->m_loadedProfile = std::make_shared<game::PlayerProfile>(save);
        Run(manager->ApplyCloudSync(choice, ""));
    }

    // One frame of 0.02 seconds, so 50 of them make a second of game time. Saves and workers are
    // waited for after it, or thousands of quick frames could pass while a file is still being
    // written. Unlike Wait it clicks nothing.
    void Play() {
        RunFrames(1, 0.02);
        game::PlayerManager::Instance()->GetDataSaver().FinishSaves(); // no device is as slow as that time is fast
        workers.Await();
    }
    // Answers whatever asks something meanwhile.
    template <class Condition>
    testing::AssertionResult Wait(Condition&& condition) {
        // Gives up after 200,000 frames of 0.02 seconds, which is 4,000 seconds of game time. The
        // condition is asked once after each frame, the first included, so conditions may count
        // frames or move the clock themselves, as some tests do.
        for (int frame = 0; frame < 200'000; ++frame) {
            Play();
            if (condition())
                return testing::AssertionSuccess();
            const game::SceneController* const scenes = game::SceneController::Instance();
            // Looks for a question once in 50 frames, about once a second of game time, and not
            // while a scene loads. As the condition is checked before this, a test can wait for
            // test::IsAsked() and see the question before it is clicked away.
            if (frame % 50 != 0 || !scenes || scenes->CurrentlyLoading())
                continue;
            if (engine::Button* const answer = test::IsAsked() ? game::StoryPlayer::FindAnswer() : nullptr)
                answer->Click();
        }
        return testing::AssertionFailure() << "the cup stays " << int(Cups::GetLeaderboardStatus());
    }
    testing::AssertionResult WaitFor(LeaderboardStatus status) {
        // The status alone isn't enough: it may already be the wanted one while a request is under
        // way. After a failed try to leave a finished cup, for example, it is Finished before and
        // after, and just the end of loading tells that the try is over.
        return Wait([=] { return Cups::GetLeaderboardStatus() == status && !Cups::Instance()->IsLoading(); });
    }

    void OpenPage() {
        // The menu is moved only once the diary is ready, since before that the start of the game
        // is still going on. An ASSERT in a helper like this ends the helper, not the test that
        // called it.
        ASSERT_TRUE(Wait([] { return game::DiaryManager::IsInState(game::DiaryManager::EDiaryManagerState::ReadyToPlayLevel); }));
        game::MenuController::Instance()->LerpToScreen(game::MenuScreenType::Tournament);
    }
    // On that page, with the score of a first level.
    void Enter(int64_t score) {
        OpenPage();
        // Needs a player who is in no cup yet. His first score is what makes him join, and as he
        // starts from nothing the table must then show exactly that score.
        ASSERT_TRUE(WaitFor(LeaderboardStatus::Available));
        Dance(score);
        ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
        ASSERT_EQ(GetOwnScore(), score);
    }
    // Hands in a result without playing a level. The cup, group and level index come from the
    // table the game holds at this moment, so a table must be loaded; if the cup has ended since
    // or the server is at another level, the result carries the old values, which some tests rely
    // on. What is in spent is to be paid back should the score not count.
    void Dance(int64_t score, std::vector<game::InventoryItem> spent = {}) {
        const game::Leaderboard& cup = *Cups::GetLeaderboard();
        game::TournamentScore result;
        result.TournamentID = cup.TournamentID;
        result.BucketID = cup.BucketID;
        result.LevelIndex = cup.LevelIndex;
        result.Score = score;
        result.Refundable = std::move(spent);
        game::ScoreSubmission::Begin(std::move(result));
    }
    void BeginLevel() {
        // Opens the real level, where Dance merely hands in its result. The logic object can exist
        // before its scene has finished loading, so both are waited for.
        Cups::Instance()->OpenDressRecommendation(game::DanceType::Charleston);
        ASSERT_TRUE(
            Wait([] { return engine::FindObjectByName("CupLogic") && !game::SceneController::Instance()->CurrentlyLoading(); }));
    }
    int64_t GetOwnScore() const {
        const std::vector<game::LeaderboardEntry>* const players = Cups::GetLeaderboardEntries();
        // The position counts from zero, so it serves as an index here, while the rank used for
        // prizes is one more. Without a table the score is 0, which also stands for a player who
        // hasn't joined.
        return players ? players->at(size_t(Cups::GetLeaderboardPosition())).Score : 0;
    }

    // Members are set up before the constructor's body runs, so MeetPlayer can already call Play,
    // which waits for these workers.
    const test::AwaitedWorkers workers;
};

TEST_F(CupTest, IsWonOnceThoughTheLineBreaks) {
    Enter(1000);
    EXPECT_TRUE(Profile().TournamentCache.InTournament);

    // A score that meets a broken line waits for a better one.
    const int64_t coins = Count("coins");
    line.isBroken = true;
    Dance(500, {{"coins", 40}});
    EXPECT_TRUE(Wait([] { return Cups::Instance()->GetScreen()->IsOffline(); }));
    line.isBroken = false;
    // From here on the page is closed, so the score has to be sent again by the game itself once
    // 31 seconds have passed. Scores of a cup add up: 1000 + 500 = 1500.
    Cups::Instance()->OnLeaveScreen(); // nobody has to look
    time.MoveOn(31);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    EXPECT_EQ(GetOwnScore(), 1500);
    Cups::Instance()->OnEnterScreen();
    // High enough to come first, which the prize checked at the end depends on.
    Dance(900'000);
    EXPECT_TRUE(Wait([&] { return GetOwnScore() == 901'500; }));

    // Its end comes while the line is broken; the reward waits.
    line.isBroken = true;
    time.MoveOn(double(Cups::GetTournamentDuration()) + 60);
    // The phone finds out by its own clock that the cup is over, as no answer can reach it now.
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    Cups::Instance()->OnEnterButton();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    // Neither the winner's box nor the 40 coins of the second dance have been booked: that score
    // did count, so there is nothing to pay back.
    EXPECT_EQ(Count("coins"), coins);
    line.isBroken = false;
    Cups::Instance()->OnEnterButton();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Available));
    EXPECT_EQ(Count("coins"), coins + 25) << "what the winner's box holds";
    EXPECT_FALSE(Profile().TournamentCache.InTournament);
}

TEST_F(CupTest, AScoreOutlivesTheGame) {
    // With isFirst the player hasn't joined yet, with arrives the server takes the score though
    // its answer is lost, and with isOver the cup ends while the game is closed. The score and
    // refund are those after the restart: a score that reached the server in time stays (1000 +
    // 500 = 1500), one that comes after the end is dropped and its 40 coins return.
    struct Case {
        const char* what;
        bool isFirst, arrives, isOver;
        int64_t score, refund;
    };
    for (const Case& each : {Case{"nothing arrives", false, false, false, 1500, 0},
                             {"only the answer gets lost", false, true, false, 1500, 0},
                             {"the player would join", true, false, false, 500, 0},
                             {"the cup ends", false, false, true, 1000, 40},
                             {"the cup ends, only the answer gets lost", false, true, true, 1500, 0},
                             {"the cup ends, the player would join", true, false, true, 0, 40}}) {
        SCOPED_TRACE(each.what);
        OpenPage();
        ASSERT_TRUE(WaitFor(LeaderboardStatus::Available));
        if (!each.isFirst)
            Enter(1000);
        const double left = double(Cups::GetTournamentDuration());
        const int64_t coins = Count("coins");
        // If nothing is to arrive the line is broken from the start, the function below has no
        // answer to change and isKept stays false, so the later comparison with arrives fits both
        // kinds of case.
        line.isBroken = !each.arrives;
        bool isKept = false;
        // Sees the answer after the server has dealt with the request. It looks at the save on
        // disk at that moment, because a score that is sent before it is saved would be forgotten
        // if the game ended now, and nobody could tell whether it had counted.
        line.change = [&](test::Answer& answer) {
            if (answer.request.url.find("/tournaments/v1/profile/") == std::string::npos)
                return;
            std::optional<std::string> save = engine::ReadFile(m_file);
            if (!save) // right now a newer one takes its place
                save = engine::ReadFile(engine::GetPreviousFile(m_file));
            isKept = game::DataSaver::Read(*save).profile->TournamentCache.Score.has_value();
            // The game takes the score for undelivered, and the broken line keeps it from trying
            // again before it is ended.
            answer.status = 503;
            line.isBroken = true;
        };
        Dance(500, {{"coins", 40}});
        RunFrames();
        game::PlayerManager::Instance()->GetDataSaver().FinishSaves(); // the machine may have much else to do
        // In the cases where the score arrives, the broken line is the sign that it has. EndGame
        // saves nothing, so a save that is still pending would be lost with it and the next start
        // would read an older one.
        ASSERT_TRUE(Wait([&] { return line.isBroken && !game::PlayerManager::Instance()->IsLoadSaveInProgressOrPending(); }));
        EXPECT_EQ(isKept, each.arrives) << "before it counts";
        // Where something is paid back the game is started a second time with the same expected
        // coins: 40 more than before, and not 80.
        for (int start = 0; start < (each.refund > 0 ? 2 : 1); ++start) {
            EndGame();
            line.isBroken = false;
            line.change = nullptr;
            // The clock moves while no game is running, and just once. The time left was read
            // before, as the cup can't be asked after EndGame.
            if (each.isOver && start == 0)
                time.MoveOn(left + 60);
            MeetPlayer();
            OpenPage();
            // Points and coins are checked in one condition since they needn't change in the same
            // frame.
            ASSERT_TRUE(Wait([&] { return GetOwnScore() == each.score && Count("coins") == coins + each.refund; }))
                << GetOwnScore() << " points, coins: " << Count("coins") - coins;
            EXPECT_FALSE(Profile().TournamentCache.Score);
        }
        // The next case needs a player without a cup, so the save goes too.
        EndGame();
        ForgetPlayer();
        MeetPlayer();
    }
}

TEST_F(CupTest, ComesOnceTheLineIsThereAfterAStartWithoutIt) {
    Enter(1000);
    // The second round starts from the cup that the first one has brought back. One round lets the
    // 31 seconds pass, the other asks by hand without moving the clock.
    for (const bool triesAgain : {false, true}) {
        line.isBroken = true;
        Cups::Instance()->BumpToRefresh();
        EXPECT_TRUE(Wait([] { return Cups::Instance()->GetScreen()->IsOffline(); }));
        CloseGame();
        MeetPlayer();
        OpenPage();
        EXPECT_TRUE(Wait([] { return Cups::Instance()->GetScreen()->IsOffline(); }));
        line.isBroken = false;
        if (triesAgain)
            Cups::Instance()->BumpToRefresh();
        else
            time.MoveOn(31);
        EXPECT_TRUE(WaitFor(LeaderboardStatus::Entered));
        EXPECT_EQ(GetOwnScore(), 1000);
    }
}

TEST_F(CupTest, IsThatOfTheSaveThatIsPlayed) {
    Enter(1000);
    time.MoveOn(double(Cups::GetTournamentDuration()) + 60);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    // A snapshot by value with a finished cup whose reward hasn't been fetched. The player made
    // next is another one, with a cup that still runs.
    const game::PlayerProfile winner = Profile();
    CloseGame();
    ForgetPlayer();
    MeetPlayer();
    Enter(500);
    const game::PlayerProfile dancer = Profile();

    // The save changes while nothing can be loaded, so the other player's table must not stay in
    // place for the winner once the line is back.
    line.isBroken = true;
    GoOnWith(winner);
    line.isBroken = false;
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    EXPECT_EQ(GetOwnScore(), 1000);
    GoOnWith(dancer);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    EXPECT_EQ(GetOwnScore(), 500);

    Dance(200);
    Cups::Instance()->OnSkipCooldown(game::PurchaseResult::Success); // waits until it has arrived
    const engine::SceneObject& spinner = *engine::FindObjectByName("Interface")->FindChild("Spinner");
    EXPECT_TRUE(spinner.IsActiveSelf());
    // Taken while the 200 points may still be on their way, so the save itself has to carry them:
    // 500 + 200 = 700 once it is played again.
    const game::PlayerProfile left = Profile();
    GoOnWith(winner); // before that
    EXPECT_FALSE(spinner.IsActiveSelf()) << "it would keep all taps for ever";
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    EXPECT_EQ(GetOwnScore(), 1000);
    GoOnWith(left);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    EXPECT_EQ(GetOwnScore(), 700);

    line.isBroken = true;
    Dance(50);
    // That save is older than both the 200 and the 50 points. The 200 are with the server already,
    // but the 50 exist on this phone alone, so they must move into the save that replaces the
    // current one. The snapshot taken next has them, which gives 700 + 50 = 750 at the end.
    GoOnWith(dancer); // as another phone of his has saved him
    const game::PlayerProfile waiting = Profile();
    GoOnWith(winner);
    line.isBroken = false;
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    EXPECT_EQ(GetOwnScore(), 1000);
    GoOnWith(waiting);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    EXPECT_EQ(GetOwnScore(), 750);
}

TEST_F(CupTest, WaitsForWhatItsLevelsAreMadeOf) {
    std::atomic<bool> isAsked = false;
    // Lets just the requests for a definition fail. The flag stays set once such a request was
    // seen, so the wait below can't end with a page that is offline for another reason before
    // that.
    line.stumbles = [&](const engine::HttpRequest& request) {
        const bool isDefinition = request.url.find("/definition/") != std::string::npos;
        isAsked = isAsked || isDefinition;
        return isDefinition;
    };
    OpenPage();
    EXPECT_TRUE(Wait([&] { return isAsked && Cups::Instance()->GetScreen()->IsOffline(); }));
    line.stumbles = nullptr;
    time.MoveOn(31);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Available));
    EXPECT_TRUE(Cups::GetLeaderboard()->Definition);
}

TEST_F(CupTest, GivesTheScreenBackWhileAScoreHangs) {
    Enter(1000);
    const int64_t coins = Count("coins");
    // The request neither fails nor gets its answer, so the game can't learn whether the score
    // counts and has to stop waiting by itself.
    line.Hang("/tournaments/v1/profile/");
    Dance(500);
    ASSERT_TRUE(Wait([&] { return line.IsHanging(); }));
    const double start = engine::Clock::GetRealTime();
    Cups::Instance()->OnSkipCooldown(game::PurchaseResult::Success);
    const game::PopupManager& popups = *game::PopupManager::Instance();
    EXPECT_TRUE(popups.IsShowingSpinner());
    EXPECT_TRUE(Wait([&] { return !popups.IsShowingSpinner() && Cups::Instance()->GetScreen()->IsOffline(); }));
    EXPECT_LT(engine::Clock::GetRealTime() - start, 17);
    // Skipping the rest has to wait for the score. As that wait was given up, the price must not
    // have been taken.
    EXPECT_EQ(Count("coins"), coins) << "he still rests";
    Cups::Instance()->BumpToRefresh();
    EXPECT_FALSE(Cups::Instance()->GetScreen()->IsOffline()) << "who tries again waits again";

    // The late answer must still be used, and the score must be in the table once: 1500, not 2000.
    line.GoOn();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    EXPECT_EQ(GetOwnScore(), 1500);
}

TEST_F(CupTest, TakesAScoreThatHangsAlongIntoANewerSave) {
    Enter(1000);
    // Lets an earlier cloud save end first, so that the only thing under way when the save is
    // replaced is the score.
    ASSERT_TRUE(Wait([] { return !game::PlayerManager::Instance()->IsCloudSaveInProgressOrPending(); }));
    line.Hang("/tournaments/v1/profile/");
    Dance(500);
    ASSERT_TRUE(Wait([&] { return line.IsHanging(); }));
    // The profile being played is copied and loaded over itself while the request hangs. The
    // answer then meets a new profile object and must still settle the score there.
    GoOnWith(Profile()); // from another phone of the player's, who doesn't wait for the answer
    line.GoOn();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    EXPECT_EQ(GetOwnScore(), 1500);
}

TEST_F(CupTest, GoesOnWithoutAScoreThatNeverCounts) {
    Enter(1000);
    const int64_t coins = Count("coins");
    int tries = 0;
    line.stumbles = [&](const engine::HttpRequest& request) {
        // Only the sending fails. Reading the table from the same address still works, so the game
        // sees a cup that goes on without this score.
        const bool isScore = request.method == "POST" && request.url.find("/tournaments/v1/profile/") != std::string::npos;
        tries += isScore;
        return isScore;
    };
    Dance(500, {{"coins", 40}});
    EXPECT_TRUE(Wait([&] {
        // The condition moves the clock itself whenever the page has gone offline, so the wait for
        // the next try costs few frames. With 31 seconds between them, 30 tries span 30 x 31 = 930
        // seconds, a little over a quarter of an hour.
        if (Cups::Instance()->GetScreen()->IsOffline())
            time.MoveOn(31);
        return Count("coins") == coins + 40;
    }));
    EXPECT_GE(tries, 30) << "it may be a bad quarter of an hour";
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    EXPECT_EQ(GetOwnScore(), 1000);
    line.stumbles = nullptr;
    // A later score must go through and add to the old sum: 1000 + 200 = 1200. The 500 that were
    // paid back must not turn up again.
    Dance(200);
    EXPECT_TRUE(Wait([&] { return GetOwnScore() == 1200; }));
}

TEST_F(CupTest, KeepsWhatAnAdvertHasEarned) {
    Enter(1000);
    const int64_t tickets = Count("tickets");
    line.isBroken = true;
    Cups::Instance()->BlueShellShowAd({.ExtraMoves = 3});
    // A reference into the profile of the running game, so it isn't used after CloseGame; the last
    // check asks for the profile anew.
    const auto& earned = Profile().TournamentCache.CatchUp;
    ASSERT_TRUE(Wait([&] { return earned && test::IsAsked(); })) << "there is no connection";
    CloseGame();
    line.isBroken = false;
    MeetPlayer();
    OpenPage();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    // He still has to rest, so it is the kept bonus that lets him play now. That is also why the
    // number of tickets stays the same below.
    ASSERT_GT(Cups::GetCooldownRemainingTime(), 0);
    Cups::Instance()->OnPlayButton();
    ASSERT_TRUE(
        Wait([] { return engine::FindObjectByName("CupLogic") && !game::SceneController::Instance()->CurrentlyLoading(); }));
    EXPECT_EQ(game::BoardManager::Generator->Bonus.ExtraMoves, 3);
    EXPECT_EQ(Count("tickets"), tickets);
    EXPECT_FALSE(Profile().TournamentCache.CatchUp) << "it counts once";
}

TEST_F(CupTest, IsNotLeftBeforeItsEndThoughThePhoneSaysSo) {
    Enter(1000);
    line.isBroken = true;
    time.utc += std::chrono::days(5);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    // The clock is set right again before the line is back. What remains is a Finished that the
    // phone concluded alone, and the button has to ask the server, which still has the cup
    // running.
    time.utc -= std::chrono::days(5);
    line.isBroken = false;
    Cups::Instance()->OnEnterButton();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    EXPECT_EQ(GetOwnScore(), 1000);
}

TEST_F(CupTest, TellsOnceThatItIsOver) {
    Enter(1000);
    game::MenuController::Instance()->LerpToScreen(game::MenuScreenType::Play);
    // Both offers the news to the menu and looks whether it is shown, so it has to be called frame
    // after frame. The text is compared in its raw form, with the brackets, since that is what the
    // component holds.
    const auto isTold = [] {
        if (game::MenuController::IsFree()) // and has its news to tell
            Cups::Instance()->MaybeTriggerTournamentPopup();
        const game::Popup* const open = game::PopupManager::GetActivePopup();
        const auto texts = open ? open->GetObject().GetComponentsInChildren<engine::Text>() : std::vector<engine::Text*>();
        return std::ranges::any_of(texts, [](const engine::Text* text) { return text->GetText() == "<TOURNAMENT_OVER>"; });
    };
    time.MoveOn(double(Cups::GetTournamentDuration()) + 60);
    ASSERT_TRUE(Wait(isTold));
    game::PopupManager::GetActivePopup()->Close();
    game::SceneController::Instance()->LoadScene("Menu"); // as after a level
    bool isToldAgain = false;
    // Counts the frames in a row in which the cup is finished and the menu is free, and starts
    // over whenever one of these fails. At 100, about two seconds, the popup has had its chance,
    // so its absence means something.
    int rests = 0;
    EXPECT_TRUE(Wait([&] {
        // Stays true once it was true, so a popup that closes again before the end isn't missed.
        isToldAgain = isToldAgain || isTold();
        rests = Cups::GetLeaderboardStatus() == LeaderboardStatus::Finished && game::MenuController::IsFree() ? rests + 1 : 0;
        return rests == 100;
    }));
    EXPECT_FALSE(isToldAgain);
}

TEST_F(CupTest, ShowsTheWayOnAlsoToWhoLeftItsWinnerAndComesBack) {
    Enter(1000);
    time.MoveOn(double(Cups::GetTournamentDuration()) + 60);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    const engine::SceneObject& next = *engine::FindObjectByName("Tournament")->FindChild("SafeArea/Winner/Buttons/Next");
    ASSERT_TRUE(Wait([&] { return next.IsActiveInHierarchy(); }));
    game::MenuController& menu = *game::MenuController::Instance();
    menu.LerpToScreen(game::MenuScreenType::Play);
    // The way back begins once the first move is over, so that the page has really been left and
    // is entered anew.
    ASSERT_TRUE(Wait([&] { return !menu.IsLerping(); }));
    EXPECT_TRUE(engine::FindObjectByName("BottomBar")->FindChild("Buttons/Tournament/Exclaim")->IsActiveSelf());
    menu.LerpToScreen(game::MenuScreenType::Tournament);
    EXPECT_TRUE(Wait([&] { return next.IsActiveInHierarchy(); }));
}

TEST_F(CupTest, IsNotLeftWithoutItsReward) {
    Enter(1000);
    time.MoveOn(double(Cups::GetTournamentDuration()) + 60);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    const auto cup = Cups::GetLeaderboard();
    ASSERT_TRUE(cup->Reward);
    // Refers into the table that the game itself holds, so the change below alters what the button
    // will try to book. The pointer in cup keeps that table alive until the item is taken out
    // again.
    auto& items = cup->Reward->Items.value();
    items.push_back({"coins", 0, 0, 1'000'000'000, {}}); // who could book that?
    Cups::Instance()->OnEnterButton();
    // Lets 3,000 frames go by, a minute of game time, in which the refused reward could wrongly
    // end the cup. Wait also clicks away whatever message appears.
    EXPECT_TRUE(Wait([frames = 0]() mutable { return ++frames > 3000; }));
    EXPECT_EQ(Cups::GetLeaderboardStatus(), LeaderboardStatus::Finished);
    items.pop_back();
    Cups::Instance()->OnEnterButton();
    EXPECT_TRUE(WaitFor(LeaderboardStatus::Available));
}

TEST_F(CupTest, CountsAScoreOnceThoughItIsSentTwice) {
    Enter(1000);
    game::OstrelSettings::SetRetryTime(5);
    int sent = 0;
    line.change = [&](test::Answer& answer) {
        // The count goes up only for the matching address, as && stops before it otherwise. The
        // first answer becomes a 503 although the server has taken the score, so the game sends it
        // a second time.
        if (answer.request.url.find("/tournaments/v1/profile/") != std::string::npos && ++sent == 1)
            answer.status = 503;
    };
    const int64_t coins = Count("coins");
    Dance(500, {{"coins", 40}});
    EXPECT_TRUE(Wait([&] { return GetOwnScore() == 1500; }));
    EXPECT_EQ(sent, 2);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    EXPECT_EQ(GetOwnScore(), 1500);

    // A refusal would normally mean paying back the 40 coins. Since only POST is changed, the
    // table can still be read, and it shows 1500 + 500 = 2000, so the score counts and the coins
    // stay spent.
    line.change = [](test::Answer& answer) { // it takes no score, and has this one all the same
        if (answer.request.method == "POST" && answer.request.url.find("/tournaments/v1/profile/") != std::string::npos)
            answer.status = 400;
    };
    Dance(500, {{"coins", 40}});
    EXPECT_TRUE(Wait([&] { return GetOwnScore() == 2000 && !Profile().TournamentCache.Score; }));
    EXPECT_EQ(Count("coins"), coins) << "nothing was lost";
}

TEST_F(CupTest, PaysBackWhatWasSpentOnAScoreThatComesTooLate) {
    Enter(1000);
    const int64_t coins = Count("coins");
    time.MoveOn(double(Cups::GetTournamentDuration()) + 60); // while the level is played
    Dance(500, {{"coins", 40}});
    EXPECT_TRUE(Wait([&] { return Count("coins") == coins + 40; }));
    // Wait has clicked the message about the late score away. A second one would have had this
    // second to open.
    RunSeconds(1);
    EXPECT_FALSE(game::PopupManager::IsAnyOpen()) << "one OK is enough";
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    EXPECT_EQ(GetOwnScore(), 1000);
    const game::Leaderboard& cup = *Cups::GetLeaderboard();
    // The position counts from zero and the prizes from rank one, hence the + 1.
    const auto* const prize = cup.Definition->GetReward(Cups::GetLeaderboardPosition() + 1, int(cup.Players->size()));
    ASSERT_TRUE(prize && prize->CurrencyType == "Coins");
    const int64_t whole = coins + 40 + prize->Amount;
    Cups::Instance()->OnEnterButton();
    // Pressed twice in a row on purpose: the sum below has room for one prize and one refund of
    // 40.
    Cups::Instance()->OnEnterButton();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Available));
    EXPECT_EQ(Count("coins"), whole);
}

// Only one of them counts.
TEST_F(CupTest, PaysBackALevelThatAnotherPhoneHasDancedToo) {
    // Moves the player one level on in the server's own store, as a dance on another phone would,
    // but adds no points. The server is then built anew so that it reads the changed store. The
    // game's table still has the old level index, and Dance sends that one.
    const auto danceElsewhere = [this] {
        server::PlayerStore players(serverFolder);
        server::Player& player = *players.Find(Profile().OstrelID);
        ++player.tournament.levelIndex;
        players.Save(player);
        server.emplace(settings);
    };
    Enter(1000);
    const int64_t coins = Count("coins"), tickets = Count("tickets");
    for (const bool isOnline : {true, false}) {
        danceElsewhere();
        line.isBroken = !isOnline;
        Dance(500, {{"coins", 40}, {"tickets", 1}});
        // Without a line the clash is found out only when the kept score is sent again. Online
        // there is nothing to wait for here.
        EXPECT_TRUE(isOnline || Wait([] { return Cups::Instance()->GetScreen()->IsOffline(); }));
        line.isBroken = false;
        Cups::Instance()->BumpToRefresh();
        EXPECT_TRUE(Wait([&] { return !Profile().TournamentCache.Score; }));
        // The refunds of both rounds add up: 40 coins and one ticket after the first, 80 and two
        // after the second.
        EXPECT_EQ(Count("coins"), coins + (isOnline ? 40 : 80));
        EXPECT_EQ(Count("tickets"), tickets + (isOnline ? 1 : 2));
        ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
        EXPECT_EQ(GetOwnScore(), 1000);
    }
}

TEST_F(CupTest, OwesNothingOnceAnotherSaveComes) {
    Enter(1000);
    Cups::Instance()->OnLeaveScreen(); // which gives such things
    const int64_t coins = Count("coins");
    // Two debts at once: 15 coins for a level and the 40 spent on a score that comes after the
    // end. When BringScore is done both must be paid, 15 + 40 = 55, with nothing left over for a
    // save that might replace this one.
    Profile().TournamentCache.LevelReward = {"Coins", 15, ""};
    time.MoveOn(double(Cups::GetTournamentDuration()) + 60);
    Dance(500, {{"coins", 40}});
    Run(Cups::Instance()->BringScore());
    EXPECT_EQ(Count("coins"), coins + 55);
}

TEST_F(CupTest, ShowsWhateverNamesPlayersHaveAndTablesWithoutThePlayer) {
    OpenPage();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Available));
    // Looks like markup, so a name that was shown unescaped would change the text or vanish from
    // it.
    const std::string strange = "<PLAY><size=30>";
    std::string letters;
    for (int i = 0; i < 200; ++i)
        letters += "é";
    const std::regex names(R"("name":"[^"]*")"), own(R"("profileid":")" + Profile().OstrelID + '"');
    line.change = [&](test::Answer& answer) {
        const std::string& url = answer.request.url;
        if (url.ends_with("/profiles/v1/get"))
            answer.body = std::regex_replace(answer.body, names, R"("name":")" + strange + letters + '"');
        // Takes the player out of the tables he gets, so code that looks for his own row finds
        // none.
        if (url.find("/tournaments/v1/") != std::string::npos)
            answer.body = std::regex_replace(answer.body, own, R"("profileid":"nobody")");
    };
    // Not Enter, because that compares his own score and he has no row here.
    Dance(1000);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
    EXPECT_EQ(0, std::ranges::count(*Cups::GetLeaderboardEntries(), Profile().OstrelID, &game::LeaderboardEntry::OstrelID));
    std::set<std::string> shown;
    for (const engine::Component* const row : engine::FindComponentsOfType(engine::TypeOf<game::TournamentPlayer>()))
        shown.insert(row->GetObject().FindChild("Name")->GetComponent<engine::Text>()->GetShownText());
    // Each é takes two bytes in UTF-8, so these 24 bytes are 12 whole letters. With the 15
    // characters before them the row shows 27, and a cut in the middle of a letter would leave a
    // broken byte.
    EXPECT_TRUE(shown.contains(strange + letters.substr(0, 24))) << "shortened, and no letter is cut";

    time.MoveOn(double(Cups::GetTournamentDuration()) + 60);
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Finished));
    Cups::Instance()->OnEnterButton();
    EXPECT_TRUE(WaitFor(LeaderboardStatus::Available));
}

// The end of a cup comes to all phones at once.
TEST_F(CupTest, ThoseWhoWatchItsEndAskOneAfterTheOther) {
    Enter(1000);
    const auto before = Cups::GetLeaderboard();
    const auto asks = [&](double seconds) {
        time.MoveOn(double(Cups::GetTournamentDuration()) + seconds);
        for (int frame = 0; frame < 10; ++frame)
            Play();
        // A quick answer can arrive within the ten frames, and then nothing is loading any more.
        // The new table is another object, so comparing the pointers notices that as well.
        return Cups::Instance()->IsLoading() || Cups::GetLeaderboard() != before;
    };
    EXPECT_FALSE(asks(4));
    EXPECT_TRUE(asks(31));
}

TEST_F(CupTest, AsksAgainOnceAnAnswerIsOld) {
    Enter(1000);
    Cups& cups = *Cups::Instance();
    // The age at which the game asks again depends on where the player is: between 19 and 21
    // minutes with the page closed, between 4 and 6 when he comes to the page, and not even at 30
    // while he stays on it.
    struct Case {
        double minutes;
        bool isVisible, isEntered, asks;
    };
    for (const Case& each : {Case{19, false, false, false},
                             {21, false, false, true},
                             {30, true, false, false},
                             {4, false, true, false},
                             {6, false, true, true}}) {
        cups.OnEnterScreen();
        cups.BumpToRefresh();
        ASSERT_TRUE(WaitFor(LeaderboardStatus::Entered));
        if (!each.isVisible)
            cups.OnLeaveScreen();
        const auto before = Cups::GetLeaderboard();
        // Takes off the age the table already has, so that it is as old as the case says. For 19
        // minutes and a table of 2 seconds the clock moves 19 x 60 - 2 = 1138 seconds.
        time.MoveOn(each.minutes * 60 - std::chrono::duration<double>(before->Age()).count());
        if (each.isEntered)
            cups.OnEnterScreen();
        for (int frame = 0; frame < 10; ++frame)
            Play();
        EXPECT_EQ(cups.IsLoading() || Cups::GetLeaderboard() != before, each.asks) << each.minutes << " minutes";
    }
}

TEST_F(CupTest, DancingAgainAtOnceGetsDearer) {
    Enter(1000);
    Gain("coins", 1000);
    // Wait would click on questions, and such a click could buy something and spoil the count of
    // coins.
    const auto happens = [this](auto condition) { // nobody answers what is asked then
        for (int frame = 0; frame < 200'000 && !condition(); ++frame)
            Play();
        return condition();
    };
    ASSERT_TRUE(happens([] { return Cups::GetCooldownRemainingTime() > 0; }));
    const int64_t rest = Cups::GetCooldownRemainingTime();
    time.utc -= std::chrono::hours(1);
    EXPECT_EQ(Cups::GetCooldownRemainingTime(), rest) << "a clock that was set back";
    time.utc += std::chrono::hours(1);
    int64_t score = 1000;
    // A copy of the prices, because each score brings a new table and the one they came from may
    // be gone before the loop ends.
    for (const auto& price : std::vector(Cups::GetLeaderboard()->Definition->Match3CooldownSkipCosts)) {
        ASSERT_TRUE(happens([] { return Cups::GetCooldownRemainingTime() > 0 && !Cups::Instance()->IsLoading(); }));
        const int64_t coins = Count("coins");
        Cups::Instance()->OnSkipCooldown(game::PurchaseResult::Success);
        ASSERT_TRUE(happens([&] { return Count("coins") != coins; }));
        EXPECT_EQ(Count("coins"), coins - price.Amount);
        // A new score starts the next rest, whose price is the next in the list.
        Dance(10);
        ASSERT_TRUE(happens([&] { return GetOwnScore() == score + 10; }));
        score += 10;
    }
}

TEST_F(CupTest, ComesBackByItselfWithTheNetwork) {
    Enter(1000);
    line.isBroken = true;
    Cups::Instance()->BumpToRefresh();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Unavailable));
    line.isBroken = false;
    time.MoveOn(31);
    EXPECT_TRUE(WaitFor(LeaderboardStatus::Entered));
}

TEST_F(CupTest, APhoneThatEndsTheGameWhileMovesAreOfferedLosesNothing) {
    OpenPage();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Available));
    Gain("coins", 1000);
    BeginLevel();
    const auto& kept = Profile().TournamentCache;
    auto* const level = engine::FindComponentOfType<game::BoardManager>();
    engine::FindComponentOfType<game::TournamentScoringInterface>()->ShowExtraMoves(
        engine::Bind<&game::BoardManager::RenewPaidMoves>(level), {}, {});
    // Both are in the profile before the player has chosen anything. If the phone ends the game
    // now, the next start finds the score to send and the reward to pay.
    ASSERT_TRUE(kept.Score && kept.LevelReward);
    EXPECT_THAT(kept.Score->Refundable, testing::SizeIs(1)) << "a ticket";
    const int64_t coins = Count("coins");
    engine::FindObjectByName("TournamentOutOfMovesPopup")
        ->FindChild("Panel/Buttons/Buy/Button")
        ->GetComponent<engine::Button>()
        ->Click();
    ASSERT_LT(Count("coins"), coins);
    ASSERT_THAT(kept.Score->Refundable, testing::SizeIs(2));
    // What was just paid for moves joins the ticket in the list, noted as the amount to give back
    // should the score not count.
    EXPECT_EQ(kept.Score->Refundable[1].counter.gained, coins - Count("coins"));
    // Leaving by choice is different from being cut off: the score and the reward are dropped, or
    // the next start would pay for a level that was given up.
    level->FailReturnToMenu();
    EXPECT_FALSE(kept.Score || kept.LevelReward) << "who leaves was told so";
}

TEST_F(CupTest, ALevelTakesATicketAndCantBePausedWhileItsScoreIsCounted) {
    OpenPage();
    ASSERT_TRUE(WaitFor(LeaderboardStatus::Available));
    const int64_t tickets = Count("tickets");
    BeginLevel();
    EXPECT_EQ(Count("tickets"), tickets - 1);
    EXPECT_EQ(game::AnimControlMain::GetCurrentDance(), game::DanceType::Charleston);
    const auto& buckets = engine::FindComponentOfType<game::DanceBucketManager>()->GetDanceBuckets();
    EXPECT_EQ(buckets[0]->Renderer()->GetDanceMoveSprite(), engine::Asset<engine::Sprite>::Find("Step_Charleston1"));
    auto& results = *engine::FindComponentOfType<game::TournamentMatch3Results>();
    const engine::SceneObject& pause = *engine::FindObjectByName("Pause");
    // The level keeps only a pointer to this, so it has to live as long as the results are shown.
    const game::TournamentAnalytics spent;
    game::TournamentMatch3Results::Level level;
    level.objectives = engine::FindObjectByName("CupLogic")->GetComponent<game::TournamentObjectiveSetRenderer>();
    level.leaderboard = Cups::GetLeaderboard();
    level.analytics = &spent;
    results.ShowResults(level);
    EXPECT_EQ(Profile().TournamentCache.Score->Refundable.at(0).id, "tickets") << "should it not count";
    const engine::SceneObject& score = *results.GetObject().FindChild("Popup");
    ASSERT_TRUE(Wait([&] { return score.IsActiveInHierarchy(); }));
    EXPECT_FALSE(pause.IsActiveInHierarchy());

    // Whoever doesn't see it to its end has its reward at the next start.
    ASSERT_TRUE(Wait([] { return !game::PlayerManager::Instance()->IsLoadSaveInProgressOrPending(); }));
    const int64_t reward = level.leaderboard->Definition->Match3Reward.Amount, coins = Count("coins");
    // With a reward of 0 the last check would hold even if nothing was paid.
    ASSERT_GT(reward, 0);
    EndGame();
    MeetPlayer();
    OpenPage();
    EXPECT_TRUE(Wait([&] { return Count("coins") == coins + reward; }));
}

TEST_F(CupTest, EachBotHasTheSameNameForEverybody) {
    game::Leaderboard cup;
    cup.TournamentID = "cup";
    cup.BucketID = "group";
    std::vector<std::string> bots;
    for (int i = 0; i < 30; ++i)
        bots.push_back("bot-" + std::to_string(i));
    cup.Players.emplace(bots.size());
    for (size_t i = 0; i < bots.size(); ++i)
        (*cup.Players)[i].OstrelID = bots[i];
    const auto name = [&] {
        // Names that are already in the cache could simply be kept, so it is emptied to have them
        // picked from scratch.
        Profile().TournamentCache.Players.clear();
        game::TournamentLeaderboard::PickBotNames(cup, bots);
        std::map<std::string, std::string> names;
        for (const auto& [id, player] : Profile().TournamentCache.Players)
            names[id] = player.Name;
        return names;
    };
    const auto first = name();
    // The same bots in another order must get the same names, since phones needn't list them
    // alike.
    std::ranges::reverse(bots);
    EXPECT_EQ(first, name());
    std::map<std::string, int> uses;
    for (const auto& [id, text] : first)
        ++uses[text];
    EXPECT_EQ(uses.size(), 24u) << "all names there are";
    // With 30 bots and 24 names six names have to be used twice, and none may be used a third time
    // while others are free.
    EXPECT_TRUE(std::ranges::all_of(uses, [](const auto& each) { return !each.first.empty() && each.second <= 2; }));
    cup.BucketID = "another group";
    EXPECT_NE(first, name());
}

TEST_F(CupTest, HasTicketsAnewEachDayAndKeepsWonOnesToItsEnd) {
    ASSERT_TRUE(Wait([] { return game::TournamentTicketsManager::Instance(); }));
    game::TournamentTicketsManager& tickets = *game::TournamentTicketsManager::Instance();
    tickets.RefreshTournamentTickets(false);
    const int64_t daily = Count("tickets");
    // At least two, so that one is left after spending one and the next check differs from having
    // none at all.
    ASSERT_GT(daily, 1);
    tickets.SpendTicket();
    tickets.StartManager();
    EXPECT_EQ(Count("tickets"), daily - 1) << "the same day brings no more";
    time.MoveOn(24 * 60 * 60);
    tickets.StartManager();
    EXPECT_EQ(Count("tickets"), daily);
    Gain("tickets", 2);
    // The end of a cup leaves the two won tickets in place at first; the refresh after it brings
    // the number back to the daily one.
    tickets.RefreshTicketsOnNewTournamentFinish();
    EXPECT_EQ(Count("tickets"), daily + 2);
    tickets.RefreshTournamentTickets(false);
    EXPECT_EQ(Count("tickets"), daily);
}

TEST_F(CupTest, SellsNoTicketsThatAreThereAlready) {
    ASSERT_TRUE(Wait([] { return game::TournamentTicketsManager::Instance() && !test::IsAsked(); }));
    game::TournamentTicketsManager& tickets = *game::TournamentTicketsManager::Instance();
    Gain("coins", 1000);
    // Takes today's tickets first. Otherwise they could arrive after the loop has used up the
    // rest, and there would be no reason for an offer.
    tickets.StartManager();
    while (tickets.HasTickets())
        tickets.SpendTicket();
    const int64_t coins = Count("coins");
    tickets.PurchaseTickets();
    const engine::Ref<game::Popup> offer = game::PopupManager::GetActivePopup();
    ASSERT_TRUE(offer);
    time.MoveOn(24 * 60 * 60);
    // Plain frames and not Wait, which would answer the offer and might buy the tickets.
    RunFrames(100);
    EXPECT_TRUE(tickets.HasTickets());
    // The popup may be destroyed by now or just closed, and either will do.
    EXPECT_FALSE(offer && offer->IsRegistered());
    EXPECT_EQ(Count("coins"), coins);
}

TEST_F(CupTest, FriendsComeWithTheLoginAndStayWhileTheLineIsBroken) {
    const auto& known = Profile().FriendCache.m_cache;
    game::FacebookManager::Instance()->LoginFacebook();
    ASSERT_TRUE(Wait([&] { return !known.empty() && !game::FriendManager::Instance()->IsBusy(); }));
    const size_t count = known.size();
    EXPECT_EQ(count, game::FacebookManager::Instance()->GetFriends()->size());

    const size_t dancers = game::FriendManager::GetFriendScoresForLevel("Chapter1-1").size();
    EXPECT_GT(dancers, 0u);
    game::BoardGenerator level;
    level.SetRecipeGenerator(std::make_shared<game::PoolLevel>(game::RecipePoolCache::LoadFromPoolName("Chapter1"), 1));
    ASSERT_TRUE(level.CompleteSetup());
    const auto& table = engine::Asset<engine::Template>("FriendsTable")->InstantiateAs<game::FacebookLeaderboard>(nullptr);
    const auto players = table.GetLeaderBoard(level, "Chapter1-1", {});
    EXPECT_TRUE(std::ranges::is_sorted(players, std::greater(), [](const auto& each) { return each->Score; }));
    // Rows with an OstrelID are the friends; the others are the dancers that come with the game.
    EXPECT_EQ(std::ranges::count_if(players, [](const auto& each) { return !each->OstrelID.empty(); }), dancers);
    EXPECT_GT(players.size(), dancers) << "the game's own dancers come too";
    EXPECT_TRUE(std::ranges::none_of(players, [](const auto& each) { return each->Name.empty(); }));

    line.isBroken = true;
    // Steps of a whole second, 320 in all, so that more than five minutes pass on a broken line. A
    // failed refresh must not empty the list of friends.
    for (int second = 0; second < 320; ++second)
        RunFrames(1, 1);
    ASSERT_TRUE(Wait([] { return !game::FriendManager::Instance()->IsBusy(); }));
    EXPECT_EQ(known.size(), count);
}

TEST_F(CupTest, AFriendWhoseClothesGotLostCanBeTouchedAgain) {
    game::FacebookManager::Instance()->LoginFacebook();
    ASSERT_TRUE(Wait([&] { return !game::FriendManager::GetFriendScoresForLevel("Chapter1-1").empty(); }));
    ASSERT_TRUE(Wait([] { return !game::FriendManager::Instance()->IsBusy(); }));
    const auto level = std::make_shared<game::BoardGenerator>();
    level->SetRecipeGenerator(std::make_shared<game::PoolLevel>(game::RecipePoolCache::LoadFromPoolName("Chapter1"), 1));
    ASSERT_TRUE(level->CompleteSetup());
    const auto info = std::make_shared<game::DiaryLevelInfo>();
    info->LevelIDForScoring = "Chapter1-1";
    auto& table = engine::Asset<engine::Template>("FriendsTable")->InstantiateAs<game::FacebookLeaderboard>(nullptr);
    table.GetObject().SetActive(true);
    table.SetupDressRecommendationLeaderboard(level, info, "Classic");
    const auto players = table.GetLeaderBoard(*level, "Chapter1-1", "Classic");
    const auto place =
        int(std::ranges::find_if(players, [](const auto& each) { return !each->OstrelID.empty(); }) - players.begin());
    // Asks the table for its row each time and keeps no pointer to one.
    const auto isChosen = [&] { return table.GetRows()[size_t(place)]->GetIfSelected(); };

    line.isBroken = true;
    EXPECT_TRUE(table.SelectPlayer(place));
    EXPECT_TRUE(isChosen());
    // The choice is taken back once the clothes can't be loaded. If it stayed, the row would count
    // as chosen and another touch would do nothing, as the last check of this test shows.
    EXPECT_TRUE(Wait([&] { return !isChosen(); }));
    line.isBroken = false;
    EXPECT_TRUE(Wait([&] { return table.SelectPlayer(place); }));
    // Ten seconds of game time, enough for a choice that fails again to be taken back.
    for (int i = 0; i < 500; ++i)
        Play();
    EXPECT_TRUE(isChosen());
    EXPECT_FALSE(table.SelectPlayer(place));
}

TEST_F(CupTest, EveryLevelHasItsOwnDancersWhoStayTheSame) {
    ASSERT_TRUE(Wait([] { return game::FacebookBotsManager::Instance(); }));
    // Builds the level anew for each call, so equal dancers for the same number come from the
    // level itself and not from an object that is still around.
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
        // The insertion fails for a name that is in the set already, so this also finds two
        // dancers of one level with the same name.
        EXPECT_TRUE(!name.empty() && names.insert(name).second) << name;
    }
    EXPECT_GE(names.size(), 5u);
}

} // namespace
