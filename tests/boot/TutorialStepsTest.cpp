// The tutorials in the game as it is.
#include "backend/BrixoOstrelCloudSave.h"
#include "backend/OstrelSettings.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "dance/DanceBucketManager.h"
#include "diary/DiaryNarrative.h"
#include "diary/DiaryRewardUtils.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/InputScript.h"
#include "engine/data/Preferences.h"
#include "engine/data/SceneLoading.h"
#include "engine/display/InputQueue.h"
#include "framework/NumberText.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/PoolLevel.h"
#include "match3/levels/RecipePool.h"
#include "match3/play/BoardManager.h"
#include "match3/rules/MatchHint.h"
#include "match3/rules/MatchInput.h"
#include "menu/CloudSyncApplier.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/HomeShortcuts.h"
#include "services/SceneController.h"
#include "services/TermsAndConditions.h"
#include "support/PlayerFolder.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"
#include "ui/HardwareBackButton.h"
#include "ui/PopupManager.h"

using game::FtueManager;
using game::PlayerManager;
using game::TutorialData;

namespace {

// Runs the game's own tutorials in the real menu and level scenes and checks what they show and
// what they leave behind. Most tests start a scene, bring a tutorial to one of its steps with
// GoTo, let something happen and then let ExpectWhole look for remains on the screen, on the board
// and in the input. Others raise the game's events by hand, restart from the saved files or play a
// script from the boot scene on. Game time moves only as far as the tests run frames or move the
// clock, so the frame counts decide what has had time to appear or to go.
class TutorialSteps : public test::PlayerFolder {
protected:
    TutorialSteps() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
    }

    // The menu at rest, which a busy machine takes a while to load.
    void OpenMenu(const std::string& tutorial) {
        game::StartAt("Menu", tutorial);
        for (test::Patience patience; patience && !game::MenuController::IsFree();)
            RunFrames(1, 1.0 / 30);
    }

    static FtueManager& Manager() { return *FtueManager::Instance(); }
    // The blocker is looked for under the dimmer, every other path under the overlay. An overlay
    // or a part that isn't found counts as not shown, just like one that is inactive or has an
    // inactive parent.
    static bool IsShown(std::string_view path) {
        const engine::SceneObject* const overlay =
            engine::FindObjectByName(path == "Blocker" ? "TutorialDimmer" : "TutorialOverlay");
        const engine::SceneObject* const part = overlay ? overlay->FindChild(path) : nullptr;
        return part && part->IsActiveInHierarchy();
    }

    static std::vector<std::string> Split(const std::string& ids) {
        std::vector<std::string> parts;
        // The pieces come as views, so each is copied into a string of its own that doesn't depend
        // on the text it was cut from.
        for (const std::string_view id : game::Split(ids))
            parts.emplace_back(id);
        return parts;
    }

    // The step as a player comes to it, with all that it shows by then.
    void GoTo(const TutorialData& tutorial, int step) {
        Manager().ResetFtue();
        // Replaces the whole list, so that what earlier cases have completed, this tutorial
        // included, no longer counts and just its requirements are met.
        Manager().GetFtueProgress().CompletedTutorials = Split(tutorial.Requirements);
        ASSERT_TRUE(Manager().TryStartTutorial(tutorial.TutorialId)) << tutorial.TutorialId;
        // The start already stands at step 0, so step 2 takes two completions.
        for (int i = 0; i < step; ++i)
            Manager().CompletedStep();
        RunFrames(60, 1.0 / 30);
    }

    // Somewhere, for a moment.
    void Touch() {
        engine::InputQueue::Push(engine::PointerInput{engine::PointerInput::Kind::Pressed});
        // A frame has to pass between the two events for the press to be seen by itself. The
        // release waits for the next frames, which the caller has to run.
        RunFrames();
        engine::InputQueue::Push(engine::PointerInput{engine::PointerInput::Kind::Released});
    }

    // Nothing of a tutorial is left: not on the screen, not on the board, not in the way of a finger.
    void ExpectWhole() {
        // One second of game time, for whatever is still fading or closing to finish before the
        // checks.
        RunFrames(30, 1.0 / 30);
        for (const char* part : {"Blocker", "SuperBlocker", "Message", "Content/Finger", "Content/Frame", "Content/Arrow",
                                 "CircleDimmer", "SafeArea/TapToContinue"})
            EXPECT_FALSE(IsShown(part)) << part;
        // What a tutorial has lifted above its dimmer must be gone from here again. Unlike
        // IsShown, this needs the overlay to exist, even when nothing of it is visible.
        EXPECT_EQ(engine::FindObjectByName("TutorialOverlay")->FindChild("Lifted")->GetChildCount(), 0u);
        EXPECT_EQ(game::MatchInput::m_inputLimit, game::MatchInput::Match3InputLimit::None);
        EXPECT_TRUE(game::DiaryRewardUtils::EquipRewardsImmediately);
        // Where there is no such button, there is nothing to check.
        if (const engine::Button* const pause = game::FtueHelper::Instance()->GetSettingsButton())
            EXPECT_TRUE(pause->IsInteractable());
        // Graphics that shine through the cover wear this material for a while. Outside the
        // overlay none may keep it, so all graphics that can be found are compared with it.
        const auto& lit = game::FtueHelper::Instance()->GetCoverIgnoreMaterial();
        for (engine::Component* const each : engine::FindComponentsOfType(engine::TypeOf<engine::Graphic>()))
            if (!IsPartOfOverlay(each->GetObject()))
                EXPECT_FALSE(static_cast<engine::Graphic*>(each)->GetMaterial() == lit) << each->GetObject().GetName();
    }
    static bool IsPartOfOverlay(const engine::SceneObject& object) {
        // Starts with the object itself and climbs to the root, so the overlay counts as a part of
        // itself.
        for (const engine::SceneObject* each = &object; each; each = each->GetParent())
            if (each->GetName() == "TutorialOverlay")
                return true;
        return false;
    }

    // Whatever may come in the middle of a step.
    struct Interruption {
        const char* name;
        // A plain function pointer, so the lambdas given for it can't capture the fixture; what
        // they need is reached through static methods and instances.
        void (*happens)();
    };
    // Hands over a copy of the current profile as if it had been loaded successfully. It differs
    // only in its tutorial progress, which knows Welcome as completed and no tutorial as begun, so
    // the running step loses its ground.
    static void TakeProfileFromCloud() {
        auto other = std::make_shared<game::PlayerProfile>(*PlayerManager::CurrentProfile());
        other->FtueProgress = {};
        other->FtueProgress.CompletedTutorials = {"Welcome"};
        PlayerManager::Instance()->OnCloudLoadingComplete(game::ECloudSyncResult::Success_Loaded, other);
    }

    // Plays each step of each tutorial of the chosen kind once for every interruption: three steps
    // and four interruptions make twelve runs, each with a fresh start by GoTo. The scene is not
    // reloaded in between, so anything left behind would also disturb the runs that follow.
    void BreakOffAllSteps(bool ofLevels, std::initializer_list<Interruption> interruptions) {
        const engine::Asset<game::FtueTutorialsData> data("FtueTutorialsData");
        for (const TutorialData& tutorial : data->Tutorials)
            for (int step = 0; tutorial.ShouldSkipOnLevelEnd() == ofLevels && step < int(tutorial.Steps.size()); ++step)
                for (const Interruption& interruption : interruptions) {
                    SCOPED_TRACE(tutorial.TutorialId + "-" + tutorial.Steps[size_t(step)].Id + ", " + interruption.name);
                    GoTo(tutorial, step);
                    interruption.happens();
                    RunFrames(2);
                    // Some interruptions may leave the tutorial running, so it is ended here in
                    // any case before the remains are looked for.
                    Manager().ResetFtue();
                    ExpectWhole();
                }
    }
};

TEST_F(TutorialSteps, InTheMenuLeaveNothingBehindWhateverHappens) {
    OpenMenu("Welcome");
    BreakOffAllSteps(false,
                     {{"the player skips it", [] { Manager().SkipCurrentTutorial(true); }},
                      {"the back key", [] { game::HardwareBackButtonManager::Instance()->TriggerBackAction(); }},
                      {"another screen", [] { game::MenuController::Instance()->LerpToScreen(game::MenuScreenType::Progress); }},
                      {"a profile from the cloud", &TakeProfileFromCloud}});
}

TEST_F(TutorialSteps, AboutTheWheelAreNotForWhoHasTurnedIt) {
    OpenMenu("Wheel");
    engine::Destroy(engine::FindComponentOfType<game::HomeShortcuts>()); // it goes by the shop, which may still be asked
    RunFrames();
    const engine::Asset<game::FtueTutorialsData> data("FtueTutorialsData");
    engine::SceneObject& wheel = *engine::FindObjectByName("Hub")->FindChild("Strip/Home/Area/Right/Wheel");
    wheel.SetActive(true);
    // The badge is set before the tutorial starts. With it the message appears and the tutorial
    // stays open; without it the start still succeeds, but nothing is shown and the tutorial
    // counts as completed at once.
    for (const bool mayTurn : {true, false}) {
        wheel.FindChild("Badge")->SetActive(mayTurn);
        GoTo(*data->Find("Wheel"), 0);
        EXPECT_EQ(IsShown("Message"), mayTurn);
        EXPECT_EQ(Manager().HasCompleted("Wheel"), !mayTurn);
    }
}

TEST_F(TutorialSteps, InLevelsLeaveNothingBehindWhateverHappens) {
    game::BoardGeneratorData::Load();
    auto pool = game::RecipePoolCache::LoadFromPoolName("Chapter1");
    ASSERT_TRUE(pool);
    // The generator is static and is set before the scene starts, so that it is there when the
    // level is built.
    game::BoardManager::Generator = std::make_shared<game::BoardGenerator>();
    game::BoardManager::Generator->SetRecipeGenerator(std::make_shared<game::PoolLevel>(pool, 0));
    game::StartAt("Game", "FirstSwap");
    RunFrames(300, 1.0 / 30);
    BreakOffAllSteps(true, {{"the player skips it", [] { Manager().SkipCurrentTutorial(true); }},
                            {"the back key", [] { game::HardwareBackButtonManager::Instance()->TriggerBackAction(); }},
                            {"the level is lost", [] { game::BoardManager::OnLevelEnd.Raise(false); }},
                            {"a profile from the cloud", &TakeProfileFromCloud}});
}

TEST_F(TutorialSteps, InLevelsWaitWhileThePlayerTakesABreak) {
    game::ChooseLevel("Chapter1", 4);
    game::StartAt("Game", "Cloth");
    // Returns how many popups are open once the given frames have passed. The first press opens
    // the break and gives 1, the second closes it and gives 0.
    const auto pressBack = [this](int frames) {
        game::HardwareBackButtonManager::Instance()->TriggerBackAction();
        RunFrames(frames, 1.0 / 30);
        return game::PopupManager::Instance()->GetPopupsCount();
    };
    int breaks = 0;
    // Each round takes a break of 12 frames and plays on for 10, and the message may come only in
    // those 10. The loop ends as soon as it is there, with 99 rounds as the limit.
    for (RunFrames(15, 1.0 / 30); !IsShown("Message") && breaks < 99; ++breaks) {
        ASSERT_EQ(pressBack(12), 1u) << breaks;
        EXPECT_FALSE(IsShown("Message")) << "break " << breaks;
        ASSERT_EQ(pressBack(10), 0u) << breaks;
    }
    // At least four breaks must have come before the message; otherwise the test would hardly have
    // met the wait it is about.
    EXPECT_GT(breaks, 3);
    EXPECT_TRUE(IsShown("Message"));
}

TEST_F(TutorialSteps, AreNotNeededForTheFingerAtTheOnlyPieceThatIsLeftToTap) {
    game::BoardGeneratorData::Load();
    game::BoardManager::Generator = std::make_shared<game::BoardGenerator>();
    game::BoardManager::Generator->SetRecipeGenerator(
        std::make_shared<game::PoolLevel>(game::RecipePoolCache::LoadFromPoolName("Chapter1"), 0));
    game::StartAt("Game");
    RunFrames(300, 1.0 / 30);
    // Raised by hand for one tile, with no tutorial started by GoTo, so the finger and the text
    // below have to come from the hint alone.
    game::MatchHint::OnTapHintShown.Raise(*engine::FindComponentOfType<game::BoardManager>()->GetTile(3, 3));
    EXPECT_TRUE(IsShown("Content/Finger"));
    EXPECT_TRUE(IsShown("SafeArea/HintBelow/Text"));
    game::MatchHint::OnTapHintHidden.Raise();
    // The text must be gone at once, without a frame in between, while the finger has the second
    // that ExpectWhole runs.
    EXPECT_FALSE(IsShown("SafeArea/HintBelow/Text"));
    ExpectWhole();
}

TEST_F(TutorialSteps, RemindOfAFullDanceStepAfterSomeMovesAndNotAgainSoon) {
    game::BoardGeneratorData::Load();
    game::BoardManager::Generator = std::make_shared<game::BoardGenerator>();
    game::BoardManager::Generator->SetRecipeGenerator(
        std::make_shared<game::PoolLevel>(game::RecipePoolCache::LoadFromPoolName("Chapter1"), 5));
    game::LevelBuckets::NextSteps = {game::DanceType::Waltz, 1};
    game::StartAt("Game");
    RunFrames(300, 1.0 / 30);
    time.MoveOn(601); // since he used one
    engine::FindComponentOfType<game::DanceBucketManager>()->GetDanceBuckets()[0]->Fill();
    // Reports whether the message is visible after the last of the moves, each of which gets half
    // a second. The moves add up over the calls: none after two, the reminder with the third.
    const auto makeMoves = [this](int count) {
        for (int i = 0; i < count; ++i) {
            game::BoardManager::OnMoveMade.Raise();
            RunFrames(15, 1.0 / 30);
        }
        return IsShown("Message");
    };
    EXPECT_FALSE(makeMoves(2));
    EXPECT_TRUE(makeMoves(1));
    RunSeconds(0.5); // it takes no hasty tap
    // Dismisses the message, which would otherwise still be visible after the next five moves and
    // be taken for a second reminder.
    Touch();
    EXPECT_FALSE(makeMoves(5));
}

// Whoever comes back is shown what to tap, or plays on.
TEST_F(TutorialSteps, InTheMenuAreNoDeadEndsForAPlayerWhoseGameWasKilled) {
    const engine::Asset<game::FtueTutorialsData> data("FtueTutorialsData");
    // Used both for the first start and for the return, so that the two differ only in what lies
    // in the player's folder.
    const auto restart = [this](const TutorialData& tutorial) {
        game::StartAt("Menu", tutorial.TutorialId);
        RunFrames(60, 1.0 / 30);
    };
    for (const TutorialData& tutorial : data->Tutorials)
        for (int step = 0; !tutorial.ShouldSkipOnLevelEnd() && step < int(tutorial.Steps.size()); ++step) {
            SCOPED_TRACE(tutorial.TutorialId + "-" + tutorial.Steps[size_t(step)].Id);
            restart(tutorial);
            GoTo(tutorial, step);
            // Saves may still be under way. They have to be on the disk before everything is
            // destroyed, or the second start could read an older state than the step just reached.
            PlayerManager::Instance()->GetDataSaver().FinishSaves();
            engine::DestroyEverything();
            restart(tutorial);
            RunFrames(90, 1.0 / 30); // before the menu itself points at its play button
            // Gives a story that is being told up to eight seconds to end and looks again after
            // each of them.
            for (int second = 0; second < 8 && game::DiaryNarrative::Instance()->IsShowingNarrative(); ++second)
                RunFrames(30, 1.0 / 30);
            // Either a tutorial runs and waits for a tap at a known place, or none does and a
            // touch must leave the screen clear.
            if (FtueManager::IsRunning()) {
                EXPECT_TRUE(game::FtueHelper::Instance()->GetAwaitedPlace());
            } else {
                Touch(); // who only waits is shown the play button
                ExpectWhole();
            }
            // The next step needs a new player: first the objects go, then the folder with their
            // saves, and then the engine is given the same folder afresh.
            engine::DestroyEverything();
            std::filesystem::remove_all(m_folder);
            engine::Folders::SetPersistent(m_folder);
        }
}

// Another phone has been left in the middle of the lesson.
TEST_F(TutorialSteps, OfAnotherSaveBeginAgainInItsMenu) {
    game::StartAt("Menu", "Welcome");
    RunFrames(60, 1.0 / 30);
    // Ends the lesson that began on this phone, so that only the other save can bring it back.
    Manager().ResetFtue();
    const auto other = std::make_shared<game::CloudSyncOutcome>();
    other->m_result = game::ECloudSyncResult::Success_Loaded;
    // A copy of the current profile in which only the tutorial and its step are changed, as if the
    // lesson had been left in the middle.
    other->m_loadedProfile = std::make_shared<game::PlayerProfile>(*PlayerManager::CurrentProfile());
    other->m_loadedProfile->FtueProgress.CurrentTutorialId = "Welcome";
    other->m_loadedProfile->FtueProgress.CurrentStepId = "HELLO";
    game::CloudSyncApplier::KeepForMenu(other);
    // The binding is the tutorial's id and the step's id joined by a hyphen. This first wait lasts
    // until the kept save has been applied and its step runs.
    for (test::Patience patience; patience && Manager().GetCurrentTutorialBinding() != "Welcome-HELLO";)
        RunFrames(1, 1.0 / 30);
    const auto hasBegun = [] { return game::DiaryNarrative::Instance()->IsShowingNarrative(); };
    // Ends when the story begins, but also when the step is left or the patience runs out; in
    // those cases the check below fails and prints where the tutorial stands.
    for (test::Patience patience; patience && !hasBegun() && Manager().GetCurrentTutorialBinding() == "Welcome-HELLO";)
        RunFrames(1, 1.0 / 30);
    EXPECT_TRUE(hasBegun()) << Manager().GetCurrentTutorialBinding();
}

// Does what the finger shows, and nothing else.
TEST_F(TutorialSteps, LeadANewPlayerThroughTheFirstLevel) {
    game::OstrelSettings::SetServer("");
    // A fixed seed gives the same random numbers in every run.
    engine::SeedRandom(7);
    FtueManager::Enabled = true;
    engine::Preferences::SetInt(game::TermsAndConditions::TERMS_AND_CONDITIONS_KEY, 0);
    // Goes through the boot scene instead of StartAt, so the script has to pass the splash and the
    // terms like a new player.
    engine::LoadScene("Boot");
    ASSERT_TRUE(engine::InputScript::Play("tap Splash/Area/Buttons/Play\n"
                                          "tap TermsPopup/Panel/Buttons/Agree\n"
                                          "tap Splash/Area/TapToContinue\n"
                                          "level\n"
                                          "until Hub\n"
                                          "until Message\n"
                                          "tap Lifted/Button\n"
                                          "level\n",
                                          "first level"));
    // Once a message object has been found, isTaught stays true. Game time passes in steps of
    // 1/300 second before that and 1/60 after it, so 60 frames cover 0.2 seconds and then a whole
    // one.
    for (bool isTaught = false; engine::InputScript::IsPlaying();) {
        isTaught = isTaught || engine::FindObjectByName("Message");
        // What loads in the background takes its own time, whatever the game's clock says.
        RunFrames(1, game::SceneController::IsLoading() ? 1.0 / 1000 : isTaught ? 1.0 / 60 : 1.0 / 300);
        // There is no player manager in the first frames, until the boot has made one.
        if (PlayerManager::Instance())
            PlayerManager::Instance()->GetDataSaver().FinishSaves();
        const engine::SceneObject* const photos = engine::FindObjectByName("PolaroidLoadingScreen");
        const bool isLoading = photos && photos->IsActiveInHierarchy();
        // Looked at in every frame, since words may lie on the loading screen for a moment only;
        // the first such frame ends the test.
        ASSERT_FALSE(isLoading && (IsShown("Message") || IsShown("Fading"))) << "words lie on the loading screen";
    }
    // Fetched only for the failure text: a popup in front is a likely reason for a tap that didn't
    // reach its button.
    const game::Popup* const open = game::PopupManager::GetActivePopup();
    EXPECT_FALSE(engine::InputScript::HasFailed()) << "in front: " << (open ? open->GetPath() : "no popup");
    const std::vector<std::string>& completed = Manager().GetFtueProgress().CompletedTutorials;
    // The order of completion doesn't matter, and further tutorials in the list do no harm.
    for (const char* tutorial : {"Prologue", "Welcome", "FirstSwap"})
        EXPECT_NE(std::ranges::find(completed, tutorial), completed.end()) << tutorial;
}

} // namespace
