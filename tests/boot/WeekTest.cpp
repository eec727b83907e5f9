// A new player's first week, from the splash to the end of chapter 1, with all levels played by a finger.
#include "backend/OstrelSettings.h"
#include "boot/Answers.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/LevelPlayer.h"
#include "boot/StoryPlayer.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/InputScript.h"
#include "engine/canvas/Toggle.h"
#include "engine/core/Random.h"
#include "engine/data/Preferences.h"
#include "engine/data/SceneLoading.h"
#include "match3/play/BoardManager.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/MoveChoice.h"
#include "match3/rules/MatchRules.h"
#include "match3/rules/SeededRandom.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/HomeShortcuts.h"
#include "services/SceneController.h"
#include "services/TermsAndConditions.h"
#include "support/PlayerFolder.h"
#include "tutorials/FtueManager.h"
#include "ui/PopupManager.h"

namespace {

using game::PlayerManager;

class WeekTest : public test::PlayerFolder {
protected:
    // The fixed seed makes runs comparable. The terms are set back to 0, because Start expects
    // their popup on the first day.
    WeekTest() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
        game::OstrelSettings::SetServer("");
        game::FtueManager::Enabled = true;
        engine::SeedRandom(7);
        engine::Preferences::SetInt(game::TermsAndConditions::TERMS_AND_CONDITIONS_KEY, 0);
    }

    static game::PlayerProfile& Profile() { return *PlayerManager::CurrentProfile(); }
    static int64_t GetLives() { return Profile().Inventory.Get("lives").Count(); }
    static int GetLevels() { return game::DiaryManager::ProgressTracker()->CompletedLevels(); }

    static std::string GetFront() {
        const game::Popup* const open = game::PopupManager::GetActivePopup();
        return "in front: " + (open ? open->GetPath() : "no popup");
    }

    // What loads in the background takes its own time, whatever the game's clock says.
    void Play(std::string_view script) {
        ASSERT_TRUE(engine::InputScript::Play(script, "week"));
        while (engine::InputScript::IsPlaying()) {
            // While a scene loads, a frame counts for a millisecond instead of 50. Loading may
            // need many frames, and the waits of the script would run out during them.
            RunFrames(1, game::SceneController::IsLoading() ? 1.0 / 1000 : 1.0 / 20);
            // Saves are finished in each frame, so what the script does next finds them written.
            if (PlayerManager::Instance())
                PlayerManager::Instance()->GetDataSaver().FinishSaves();
        }
        ASSERT_FALSE(engine::InputScript::HasFailed()) << GetFront();
    }

    // The first start leads through the terms and a first level before the hub appears; later ones
    // go there directly.
    void Start(bool isFirst) {
        engine::LoadScene("Boot");
        Play(isFirst ? "tap Splash/Area/Buttons/Play\ntap TermsPopup/Panel/Buttons/Agree\ntap "
                       "Splash/Area/TapToContinue\nlevel\nuntil Hub"
                     : "tap Splash/Area/Buttons/Play\nuntil Hub");
    }

    // Answers what is asked until then.
    template <class Condition>
    testing::AssertionResult AnswerUntil(Condition&& condition) {
        int frame = 0;
        for (test::Patience patience; patience; ++frame) {
            RunFrames(1, 1.0 / 20);
            if (condition())
                return testing::AssertionSuccess();
            // Looks for an answer in every tenth frame, which is twice in a second of game time,
            // so popups have time to move between two clicks.
            engine::Button* const answer = frame % 10 == 0 ? game::StoryPlayer::FindAnswer() : nullptr;
            if (answer)
                answer->Click();
        }
        return testing::AssertionFailure() << GetFront();
    }
    // Takes what is given until nothing more comes.
    void Take() {
        ASSERT_TRUE(test::TakeWhatComes(40, [this] { RunFrames(1, 1.0 / 20); })) << GetFront();
    }
    void Claim() {
        const auto isWaiting = [](const engine::Component* each) {
            const auto* const button = static_cast<const engine::Button*>(each);
            return button->GetObject().GetName() == "Claim" && button->IsActiveAndEnabled() && button->CanBeUsed();
        };
        // Searches anew after each click, because Take lets the game run and the buttons found
        // before may be gone by then.
        for (;;) {
            const auto buttons = engine::FindComponentsOfType(engine::TypeOf<engine::Button>());
            const auto found = std::ranges::find_if(buttons, isWaiting);
            if (found == buttons.end())
                return;
            static_cast<engine::Button*>(*found)->Click();
            Take();
        }
    }
    // Before the game is closed: what the day's challenges, stars, goals and the wheel have brought.
    void TakePresents() {
        Take();
        Play("tap BottomBar/Buttons/Progress\nwait 1.5");
        // The pages are found by the names of their toggles. What opens by itself is taken first,
        // then what waits for a click.
        for (const char* const page : {"Stars", "Today", "Goals"}) {
            for (engine::Component* const each : engine::FindComponentsOfType(engine::TypeOf<engine::Toggle>()))
                if (each->GetObject().GetName() == page)
                    static_cast<engine::Toggle*>(each)->SetOn(true);
            Take();
            Claim();
        }
        Play("tap BottomBar/Buttons/Play\nwait 2");
        engine::FindComponentOfType<game::HomeShortcuts>()->OpenWheel();
        Take();
        Play("tap BottomBar/Buttons/Play\nwait 2");
    }
    // Begins the next level and leaves it, which costs a heart.
    void GiveUp() {
        // A lesson may stand before the level, so questions are answered until the board waits for
        // a move.
        ASSERT_TRUE(AnswerUntil([] { return game::LevelPlayer::IsLevelWaiting() && !game::SceneController::IsLoading(); }));
        auto& level = *engine::FindComponentOfType<game::BoardManager>();
        game::SeededRandom random(1);
        const auto move = game::ChooseMove(level, *engine::FindComponentOfType<game::Match3ObjectiveSet>(), random);
        // Turns the chosen tile and direction into the tile next to it, since the board wants a
        // drag from one place to another.
        const game::TileCoord to = game::MatchRules::GetX2Y2(move->x, move->y, move->move);
        level.HandleBoardDrag(move->x, move->y, to.X, to.Y);
        Play("key Back\nwait 1");
        if (!game::PopupManager::GetActivePopup()) // that was for a lesson
            Play("key Back");
        Play("tap PausePopup/Panel/Leave");
        ASSERT_TRUE(AnswerUntil(&game::MenuController::IsFree));
    }
};

TEST_F(WeekTest, LeadsThroughChapterOneAndNothingIsLostOvernight) {
    // Levels in all by the evening, not per day: 13 on the first and 5 more on each later one. A
    // run on plan has 33 after day five and ends the chapter, at 34, on day six.
    constexpr int kLevelsOfDay[] = {13, 18, 23, 28, 33, 38, 43, 48, 53}; // of a typical player, and two days for bad luck
    // Coins gained since the beginning, whether spent or not. The checks allow from 0.6 to 1.6
    // times the plan, so 600 to 1600 on the first day.
    constexpr double kCoinsByDay[std::size(kLevelsOfDay)] = {1000, 1400, 1930, 2440, 2950, 3460, 3970, 4400, 4900}; // as planned
    const auto isInChapterOne = [] { return game::DiaryManager::ProgressTracker()->LatestDayID().ChapterID == "1"; };
    // Carried over the night: the next morning must begin with the same number.
    int levels = 0;
    for (int day = 0; day < int(std::size(kLevelsOfDay)); ++day) {
        SCOPED_TRACE("day " + std::to_string(day + 1));
        Start(day == 0);
        // An ASSERT in a helper leaves only that helper, so the test has to stop by itself here
        // and after the other calls.
        if (HasFatalFailure())
            return;
        EXPECT_EQ(GetLevels(), levels);
        EXPECT_EQ(GetLives(), 5);
        // Ends with the chapter, the day's levels or the last heart. The 300 steps keep a story
        // that doesn't move on from running for ever.
        for (int step = 0; step < 300 && isInChapterOne() && GetLevels() < kLevelsOfDay[day] && GetLives() > 0; ++step) {
            Play("story");
            if (HasFatalFailure())
                return;
        }
        // On the third day only. All hearts are given away, so the check for 5 on the fourth
        // morning shows that they have grown back.
        for (int i = 0; day == 2 && GetLives() > 0 && i < 20; ++i) { // an evening on which nothing works out
            const int64_t lives = GetLives();
            GiveUp();
            if (HasFatalFailure())
                return;
            EXPECT_LE(GetLives(), lives) << "one may have grown meanwhile";
        }
        EXPECT_TRUE(day != 2 || GetLives() == 0);
        levels = GetLevels();
        // Leaves before the presents and the night, so the checks behind the loop see the day on
        // which the chapter ended.
        if (!isInChapterOne())
            break;
        TakePresents();
        const auto earned = double(Profile().Inventory.Get("coins").gained);
        EXPECT_GT(earned, 0.6 * kCoinsByDay[day]);
        EXPECT_LT(earned, 1.6 * kCoinsByDay[day]);
        Play("tomorrow");
        // Closes the game: the next Start has to get everything from the save.
        engine::DestroyEverything();
        RunFrames();
    }
    EXPECT_FALSE(isInChapterOne());
    EXPECT_EQ(levels, 34);
}

} // namespace
