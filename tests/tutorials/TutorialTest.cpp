/*
 * Leads a player through tutorials with FtueManager and checks what is current, what the profile
 * remembers and what analytics hears. The fixture holds a small table of tutorials; Start writes
 * the wished progress into the current profile and then switches on a manager that has a copy of
 * the table. From there a test completes or skips steps, raises the game's events or loads another
 * save, and reads the result back through the step binding and Progress. The later tests add scene
 * text with an AdaptiveContentMessenger, whose contents are bound to steps by names like "Then-X"
 * and leave notes when their events run.
 */
#include "diary/DiaryRewardUtils.h"
#include "engine/EngineTypes.h"
#include "match3/levels/LevelTypes.h"
#include "match3/levels/PoolLevel.h"
#include "match3/play/BoardManager.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AnalyticsManager.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"
#include "tournaments/TournamentUIManager.h"
#include "tutorials/AdaptiveContentBase.h"
#include "tutorials/AdaptiveContentMessenger.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"
#include "tutorials/TutorialTypes.h"

#include <gmock/gmock.h>

using game::FtueManager;
using game::PlayerManager;
using game::TutorialData;
using game::TutorialTrigger;
using testing::ElementsAre;

namespace {

// Turns an event into one short line such as "Welcome-B:2", so that a whole run can be compared as
// a list. The number is the place of the step among the steps of its tutorial, counted from 0 and
// with analytic steps included: A is 0, SEEN 1, B 2 and C 3.
struct Analytics final : game::AnalyticsManager {
    static void Describe(engine::Describer<Analytics>& type) { type.Base<game::AnalyticsManager>(); }
    void Record(const game::AnalyticEvent& event) override {
        steps.push_back(event.parameters["ftueTutorial"].GetText() + "-" + event.parameters["ftueStep"].GetText() + ":" +
                        std::to_string(int(event.parameters["ftueIndex"].GetNumber())));
    }
    std::vector<std::string> steps;
};

// Tests that need a Paramater or a Dynamic tutorial set these on the finished entry, before Start
// copies the table.
TutorialData Make(std::string id, TutorialTrigger trigger, std::vector<TutorialData::Step> steps, std::string requirements = {},
                  std::string next = {}) {
    return {.TutorialId = std::move(id),
            .NextTutorial = std::move(next),
            .Steps = std::move(steps),
            .Trigger = trigger,
            .Paramater = {},
            .Requirements = std::move(requirements),
            .Dynamic = false};
}

class Tutorials : public test::PlayerFolder {
protected:
    // Exists before the manager does, so that the event of the very first step is caught too.
    Tutorials() { analytics = &engine::SceneObject::Create("analytics").AddComponent<Analytics>(); }

    // The first start of the game, or one with a profile that tells of that progress.
    void Start(const std::string& current = {}, const std::string& step = {}, std::vector<std::string> completed = {}) {
        // The profile has to be there before progress can be written into it, so the player
        // manager comes up first and finishes its saves.
        PlayerManager::Instance();
        RunFrames();
        PlayerManager::Instance()->GetDataSaver().FinishSaves();
        RunFrames();
        game::FtueProgress& progress = Progress();
        progress.CurrentTutorialId = current;
        progress.CurrentStepId = step;
        progress.CompletedTutorials = std::move(completed);
        // Created inactive, because the manager picks its first tutorial when it is switched on:
        // by then it needs both the table and the progress.
        engine::SceneObject& object = engine::SceneObject::CreateInactive("tutorials", nullptr, false);
        manager = &object.AddComponent<FtueManager>();
        // This is a copy, so a change to data after this line no longer reaches the manager.
        manager->SetTutorials(engine::Asset<game::FtueTutorialsData>(std::make_shared<game::FtueTutorialsData>(data)));
        object.SetActive(true);
        RunFrames();
    }
    // Asks for the current profile at each call, so that it also shows the right progress after
    // another save has been loaded.
    static game::FtueProgress& Progress() { return PlayerManager::CurrentProfile()->FtueProgress; }

    // In a step the first flag marks a key step, which the profile remembers for a restart, and
    // the second an analytic step, which is reported on its own and does not become the current
    // one. "Welcome" leads to "Then" by its next tutorial, "Later" requires two others, and
    // "Broken" has no steps to show.
    game::FtueTutorialsData data{{
        Make("Welcome", TutorialTrigger::Start, {{"A", true}, {"SEEN", false, true}, {"B"}, {"C", true}}, {}, "Then"),
        Make("Then", TutorialTrigger::Sequence, {{"X"}}, "Welcome"),
        Make("Level", TutorialTrigger::Match3Tutorial, {{"SWAP"}}),
        Make("Later", TutorialTrigger::MenuSceneEnter, {{"L"}}, "Welcome,Then"),
        Make("Broken", TutorialTrigger::MenuSceneEnter, {}),
        Make("Gift", TutorialTrigger::TournamentLeaderboardFreeEntry, {{"G"}}),
    }};
    Analytics* analytics;
    // Null until Start has run.
    FtueManager* manager = nullptr;
};

TEST_F(Tutorials, LeadANewPlayerFromStepToStepAndOnToWhatFollows) {
    Start();
    EXPECT_EQ(manager->GetCurrentTutorialBinding(), "Welcome-A");
    EXPECT_EQ(Progress().CurrentStepId, "A");
    // SEEN lies between A and B, and may be reported from now on without the player having to stop
    // there.
    EXPECT_THAT(manager->GetActiveAnalyticSteps(), ElementsAre("Welcome-SEEN"));

    // Passes over SEEN and goes from A straight to B.
    manager->CompletedStep();
    EXPECT_EQ(manager->GetCurrentTutorialBinding(), "Welcome-B");
    EXPECT_EQ(Progress().CurrentStepId, "A") << "a restart goes on from the last key step";
    // B is current by now, and the report of an earlier analytic step still counts.
    manager->CompletedAnalyticStep("Welcome-SEEN");
    manager->CompletedStep();
    EXPECT_EQ(Progress().CurrentStepId, "C");
    // C is the last step, so Welcome becomes completed and Then follows in the same call. Its
    // requirement, Welcome, is fulfilled just in time.
    manager->CompletedStep();
    EXPECT_EQ(manager->GetCurrentTutorialBinding(), "Then-X");
    EXPECT_THAT(Progress().CompletedTutorials, ElementsAre("Welcome"));
    manager->CompletedStep();
    EXPECT_FALSE(FtueManager::IsRunning());
    EXPECT_THAT(Progress().CompletedTutorials, ElementsAre("Welcome", "Then"));
    EXPECT_EQ(Progress().CurrentTutorialId, "");
    // Ordinary steps are recorded when they begin, not when they end: B comes before SEEN,
    // although SEEN was reported while B was still current.
    EXPECT_THAT(analytics->steps, ElementsAre("Welcome-A:0", "Welcome-B:2", "Welcome-SEEN:1", "Welcome-C:3", "Then-X:0"));
}

TEST_F(Tutorials, BeginOnlyWhenTheyMay) {
    // The refusals have different reasons: "Then" lacks Welcome, "Later" has one of its two
    // requirements, "Level" is completed already, "Broken" has no steps and "Nothing" is not in
    // the table. The order in which requirements were completed does not matter, as "Later" shows
    // after Then and Welcome.
    const struct {
        std::vector<std::string> completed;
        std::string tutorial;
        bool begins;
    } cases[] = {
        {{"Welcome"}, "Then", true},          {{"Level"}, "Then", false},  {{"Welcome"}, "Later", false},
        {{"Then", "Welcome"}, "Later", true}, {{"Level"}, "Level", false}, {{"Level"}, "Broken", false},
        {{"Level"}, "Nothing", false},
    };
    // With Welcome completed no tutorial begins by itself, which the other tests rely on as well.
    Start({}, {}, {"Welcome"});
    for (const auto& each : cases) {
        // Ends what the case before has begun. The completed tutorials are written after the
        // reset, so that they come from this case alone.
        manager->ResetFtue();
        Progress().CompletedTutorials = each.completed;
        EXPECT_EQ(manager->TryStartTutorial(each.tutorial), each.begins) << each.tutorial;
        EXPECT_EQ(FtueManager::IsRunning(), each.begins) << each.tutorial;
    }
}

// A dynamic tutorial with the Paramater "9" belongs to the level after it: the start of level 9
// leaves everything quiet, and that of level 10 begins a tutorial.
TEST_F(Tutorials, ThatWaitForALevelBeginWithTheNextOne) {
    engine::RegisterEngineTypes();
    game::RegisterLevelTypes();
    data.Tutorials.push_back(Make("Pair", TutorialTrigger::Match3Tutorial, {{"PAIR"}}));
    data.Tutorials.back().Paramater = "9";
    data.Tutorials.back().Dynamic = true;
    Start({}, {}, {"Welcome"});
    // One manager goes through both levels in turn, so level 9 must not use up or start what level
    // 10 waits for.
    for (const int level : {9, 10}) {
        const auto story = std::make_shared<game::DiaryLevelInfo>();
        story->DisplayedLevelNumber = level;
        story->LevelIDForScoring = "any";
        game::BoardManager::Generator = std::make_shared<game::BoardGenerator>();
        game::BoardManager::Generator->SetRecipeGenerator(
            std::make_shared<game::PoolLevel>(game::RecipePoolCache::LoadFromPoolName("Chapter1"), 0, story));
        // The level start is raised only for a generator that has been set up, as listeners may
        // look at its level.
        ASSERT_TRUE(game::BoardManager::Generator->CompleteSetup());
        game::BoardManager::OnLevelStart.Raise();
        EXPECT_EQ(FtueManager::IsRunning(), level == 10) << level;
    }
    // The generator is static and would otherwise stay for the tests that follow.
    game::BoardManager::Generator = nullptr;
}

// The Paramater is the beginning of a cosmetic's name: "Shoes_" fits "Shoes_F_N002". The first
// task gives no clothes and starts nothing. In the second the shoes come after some scenery, so
// looking at the first reward would not be enough.
TEST_F(Tutorials, TeachWhatToDoWithClothesWhateverElseATaskGives) {
    data.Tutorials.push_back(Make("Clothes", TutorialTrigger::CosmeticReward, {{"TRY"}}));
    data.Tutorials.back().Paramater = "Shoes_";
    Start({}, {}, {"Welcome"});
    game::DiaryRewardUtils::OnTaskCompleted.Raise({{"Scenery", "ShoeRack/Full", 0, {}, 0}, {"Dance", "waltz1", 0, {}, 0}});
    EXPECT_FALSE(FtueManager::IsRunning());
    game::DiaryRewardUtils::OnTaskCompleted.Raise(
        {{"Scenery", "ShoeRack/Full", 0, {}, 0}, {"Cosmetic", "Shoes_F_N002", 1, {}, 0}});
    EXPECT_EQ(manager->GetCurrentTutorialBinding(), "Clothes-TRY");
}

TEST_F(Tutorials, GiveARestAwayOnlyWhileThereIsOne) {
    Start({}, {}, {"Welcome"});
    // The same group as the cup below: the profile tells that the player has entered this one.
    Progress().EnteredTournamentBucketId = "group";
    engine::SceneObject::Create("cups").AddComponent<game::TournamentUIManager>();
    RunFrames();
    const auto cup = std::make_shared<game::Leaderboard>();
    cup->Status = game::LeaderboardStatus::Entered;
    cup->BucketID = "group";
    cup->Definition = std::make_shared<game::DownloadedTournamentDefinition>();
    game::TournamentUIManager::SetupStatic(cup);
    EXPECT_FALSE(manager->TryStartFreeTournamentEntryFtue()) << "the button sells tickets then";
    // The cup is shared with the tournament manager, so the new time counts without another setup.
    // With 60 seconds of cooldown left there is a rest to give away, and the tutorial may begin.
    cup->CooldownTime = 60;
    EXPECT_TRUE(manager->TryStartFreeTournamentEntryFtue());
}

// A step in the menu is taken up again where it was. A tutorial for a level is not, as the level
// is gone after a restart, and neither is a step or a tutorial that the table doesn't know.
TEST_F(Tutorials, GoOnAfterARestartUnlessTheyAreAboutALevel) {
    const struct {
        std::string tutorial, step, expected;
    } cases[] = {{"Welcome", "B", "Welcome-B"}, {"Level", "SWAP", ""}, {"Welcome", "GONE", ""}, {"Gone", "B", ""}};
    for (const auto& each : cases) {
        // "Then" among the completed ones tells that this is no new player. Otherwise Welcome,
        // which is not completed here, could begin afresh and hide that nothing was taken up.
        Start(each.tutorial, each.step, {"Then"});
        EXPECT_EQ(manager->GetCurrentTutorialBinding(), each.expected);
        // At once, so that the manager of the next case is the only one.
        engine::DestroyNow(&manager->GetObject());
    }
}

TEST_F(Tutorials, OfOnePlayerCountForNobodyElse) {
    Start({}, {}, {"Welcome"});
    // Gives the first player a second completed tutorial, which must not turn up in the other
    // save.
    manager->TryStartTutorial("Then");
    manager->CompletedStep();
    auto other = std::make_shared<game::PlayerProfile>(*PlayerManager::CurrentProfile());
    other->FtueProgress = {};
    other->FtueProgress.CurrentTutorialId = "Welcome";
    other->FtueProgress.CurrentStepId = "B";
    other->FtueProgress.CompletedTutorials = {"Level"};
    // The manager has to drop what it knows of the first player and go on from the loaded
    // progress: step B of Welcome, with "Level" alone as completed.
    PlayerManager::Instance()->OnCloudLoadingComplete(game::ECloudSyncResult::Success_Loaded, other);
    RunFrames();
    EXPECT_EQ(manager->GetCurrentTutorialBinding(), "Welcome-B");
    EXPECT_THAT(Progress().CompletedTutorials, ElementsAre("Level"));
}

// The flag decides whether a skipped tutorial counts as completed. With false "Then" can begin
// again at once, with true it is refused from then on.
TEST_F(Tutorials, ThatAreSkippedMayComeAgainUnlessTheyCountAsCompleted) {
    Start({}, {}, {"Welcome"});
    manager->TryStartTutorial("Then");
    manager->SkipCurrentTutorial(false);
    EXPECT_TRUE(manager->TryStartTutorial("Then"));
    manager->SkipCurrentTutorial(true);
    EXPECT_FALSE(manager->TryStartTutorial("Then"));
    manager->SkipWholeTutorial();
    // Welcome and Then both count as completed here, so the requirements are met, and it is the
    // skipping of the whole that keeps "Later" from beginning.
    EXPECT_FALSE(manager->TryStartTutorial("Later"));
    EXPECT_FALSE(manager->TryStartTutorial("Level"));
}

TEST_F(Tutorials, InACircleAreSkippedOnce) {
    // Welcome leads to Then and Then back to Welcome. Skipping follows this chain and has to stop
    // at a tutorial that it has already completed, or it would go round without end.
    data.Tutorials[1].NextTutorial = "Welcome";
    Start();
    manager->SkipStartingTutorial();
    EXPECT_THAT(Progress().CompletedTutorials, ElementsAre("Welcome", "Then"));
    EXPECT_FALSE(FtueManager::IsRunning());
}

// Content that writes down the events of its state. Scene text reaches Note by the name given in
// Describe.
struct Content final : game::AdaptiveContentBase {
    static void Describe(engine::Describer<Content>& type) {
        type.Base<game::AdaptiveContentBase>().Action("Note", &Content::Note);
    }
    void Note(std::string text) { notes.push_back(std::move(text)); }
    // Static, so the notes outlive the component and its scene. They also outlive a test, which is
    // why they are cleared before they are compared.
    static inline std::vector<std::string> notes;
};

TEST_F(Tutorials, DoInTheScenesWhatTheirStepsSay) {
    // Scene text names components by their types, so these must be registered before it is loaded.
    game::RegisterTutorialTypes();
    engine::RegisterTypes<Content>();
    Content::notes.clear();
    Start({}, {}, {"Welcome"});
    test::LoadSceneText(R"([{
        "name": "Steps", "transform": {}, "AdaptiveContentMessenger": {"m_control": "Control"},
        "children": [{
            "name": "Control", "FtueSceneController": {},
            "children": [{
                "name": "X", "active": false,
                "Content": {
                    "bindingIds": ["Then-X"], "m_interactionsRequired": 2,
                    "m_onStartEvents": [{"Event": {"action": "Note", "argument": "start"}}],
                    "m_onEnterEvents": [{"Event": {"action": "Note", "argument": "enter"}}, {"DelayBeforeEvent": 2.6, "Event": {"action": "Note", "argument": "after its end"}}],
                    "m_onExitEvents": [{"DelayBeforeEvent": 1, "Event": {"action": "Note", "argument": "exit"}}]
                }
            }]
        }]
    }])");
    // The content is inactive until its step begins, so the search has to include inactive
    // objects.
    auto* const content = engine::FindComponentOfType<Content>(true);
    manager->TryStartTutorial("Then");
    RunFrames(5);
    EXPECT_THAT(Content::notes, ElementsAre("start", "enter"));
    // The first of two required interactions. The 2 seconds that follow are longer than the exit
    // delay of 1, so an exit begun too early would show.
    content->FinishState();
    RunSeconds(2);
    EXPECT_TRUE(FtueManager::IsRunning()) << "it asks for two of them";
    content->FinishState();
    // Half of the exit delay has passed, so there is no "exit" yet.
    RunSeconds(0.5);
    EXPECT_THAT(Content::notes, ElementsAre("start", "enter"));
    // Now about 3.5 seconds have passed since the start. "exit" came 1 second after the second
    // interaction; the event due at 2.6 seconds was dropped, because the state had ended at about
    // 2.
    RunSeconds(1);
    EXPECT_THAT(Content::notes, ElementsAre("start", "enter", "exit"));
    EXPECT_FALSE(FtueManager::IsRunning());
    EXPECT_FALSE(content->GetObject().IsActiveSelf());
}

TEST_F(Tutorials, OfAnotherSaveBeginOnceInItsMenu) {
    game::RegisterTutorialTypes();
    engine::RegisterTypes<Content>();
    Content::notes.clear();
    Start({}, {}, {"Welcome"});
    test::LoadSceneText(R"([{
        "name": "Steps", "AdaptiveContentMessenger": {"m_menu": "Menu"},
        "children": [{
            "name": "Menu", "FtueSceneController": {},
            "children": [{"name": "X", "active": false, "Content": {
                "bindingIds": ["Then-X"], "m_onEnterEvents": [{"Event": {"action": "Note", "argument": "enter"}}]
            }}]
        }]
    }])");
    // The messenger runs without a menu at first, as after a start in another scene.
    RunFrames(2);
    game::MenuController& menu = engine::SceneObject::Create("menu").AddComponent<game::MenuController>();
    manager->TryStartTutorial("Then"); // the save has come
    // No frame runs while the first menu exists, so the step is entered for the second one alone
    // and leaves a single note.
    engine::DestroyNow(&menu.GetObject());
    engine::SceneObject::Create("menu").AddComponent<game::MenuController>();
    RunFrames(5);
    EXPECT_THAT(Content::notes, ElementsAre("enter"));
}

TEST_F(Tutorials, StepsMayLieInAnySceneAndGoWithIt) {
    game::RegisterTutorialTypes();
    engine::RegisterTypes<Content>();
    Start("Welcome", "A");
    test::LoadSceneText(
        R"([{"name": "Steps", "AdaptiveContentMessenger": {"m_control": "Control"}, "children": [{"name": "Control", "FtueSceneController": {}}]}])");
    RunFrames(2);
    Content::notes.clear();
    // This content lies in a scene of its own, away from the children of the controller, and is
    // active from the beginning. It has to find its way to the messenger and still wait for its
    // step.
    test::LoadSceneText(
        R"([{"name": "Lesson", "Content": {"bindingIds": ["Welcome-B"], "m_onEnterEvents": [{"Event": {"action": "Note", "argument": "enter"}}]}}])",
        "Own");
    RunFrames(2);
    EXPECT_THAT(Content::notes, ElementsAre()) << "another step is current";
    manager->CompletedStep();
    RunFrames(2);
    EXPECT_THAT(Content::notes, ElementsAre("enter"));
    // The content goes while its step is current. Completing the step afterwards must get along
    // without it and still lead to C.
    engine::Scene::Find("Own")->Unload();
    manager->CompletedStep();
    EXPECT_EQ(manager->GetCurrentTutorialBinding(), "Welcome-C");
}

} // namespace
