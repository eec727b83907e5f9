// What the calls of tutorial steps lead to, in the menu and in a level.
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "dance/DanceBucket.h"
#include "diary/DiaryPlacement.h"
#include "engine/data/SceneLoading.h"
#include "engine/display/Screen.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/PoolLevel.h"
#include "match3/levels/RecipePool.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/OffBoardBoosterManager.h"
#include "match3/rules/MatchHint.h"
#include "match3/rules/MatchInput.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"
#include "tutorials/AdaptiveContentBase.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"

using game::FtueManager;
using game::MatchHint;
using game::MatchInput;

namespace {

// Try() reads these from the manager: still at Test-A is Waits, on to Test-B is Finished. With any
// other binding the tutorial has ended, and a record among the completed ones tells SkippedForGood
// from SkippedForNow.
enum class Outcome { Waits, Finished, SkippedForNow, SkippedForGood };

// The calls are JSON objects without the brackets of their list, which Try() puts around them.
// Several, parted by commas, belong to one event and stand in their order.
struct Case {
    const char* calls; // of the step's enter events
    Outcome outcome;
    // A plain function pointer takes only lambdas without a capture. What these use from a test
    // therefore has to be static or constexpr.
    void (*happens)() = nullptr; // after them
};

class StepActions : public test::PlayerFolder {
protected:
    StepActions() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
    }

    // Starts the test tutorial, enters a step that is built from the case, lets the event happen
    // and reads where the tutorial stands. The menu or level around it stays the same from case to
    // case, so what an action changes there is still there for the next one.
    Outcome Try(const char* type, const Case& each) {
        FtueManager& manager = *FtueManager::Instance();
        manager.ResetFtue();
        // A record that an earlier case left would turn a later SkippedForNow into SkippedForGood.
        manager.GetFtueProgress().CompletedTutorials.clear();
        manager.TryStartTutorial("Test");
        // For the menu type and a call of FinishState the text becomes one inactive object with a
        // MenuAdaptiveContent that is bound to Test-A and has this one call in its enter event.
        // The type is written as the component's key, so it must be a registered name.
        engine::Scene& scene =
            test::LoadSceneText(std::string(R"([{"name": "Step", "rect": "stretch", "active": false, ")") + type +
                                R"(": {"bindingIds": ["Test-A"], "m_onEnterEvents": [{"Event": [)" + each.calls + "]}]}}]");
        auto* const content = scene.GetRoots().front()->GetComponent<game::AdaptiveContentBase>();
        // The test enters and leaves the state by hand, so the object can stay inactive in the
        // scene text.
        content->OnEnterState();
        // Ten frames before the event and ten after it give actions that work over several frames,
        // such as a move to another screen, time to show their result.
        RunFrames(10);
        if (each.happens)
            each.happens();
        RunFrames(10);
        // Both are read while the content still stands, before leaving and unloading it can change
        // them.
        const std::string now = manager.GetCurrentTutorialBinding();
        const bool isRecorded = !manager.GetFtueProgress().CompletedTutorials.empty();
        content->OnExitState();
        engine::UnloadScene(scene);
        RunFrames(2);
        if (now == "Test-A")
            return Outcome::Waits;
        if (now == "Test-B")
            return Outcome::Finished;
        return isRecorded ? Outcome::SkippedForGood : Outcome::SkippedForNow;
    }
    void TryAll(const char* type, std::initializer_list<Case> cases) {
        // Two steps are the least that can tell Finished from the end of a tutorial: after A comes
        // B. The id and the step's name make the binding, so Test and A give Test-A.
        const game::TutorialData tutorial{
            .TutorialId = "Test", .NextTutorial = {}, .Steps = {{"A"}, {"B"}}, .Paramater = {}, .Requirements = {}};
        FtueManager::Instance()->SetTutorials(engine::Asset<game::FtueTutorialsData>(
            std::make_shared<game::FtueTutorialsData>(game::FtueTutorialsData{{tutorial}})));
        // An expectation rather than an assertion, so that one wrong case doesn't hide the later
        // ones. The message is the case's own calls.
        for (const Case& each : cases)
            EXPECT_EQ(Try(type, each), each.outcome) << each.calls;
    }
};

TEST_F(StepActions, InTheMenu) {
    using enum Outcome;
    game::StartAt("Menu");
    // Gives the menu time to settle, for several cases depend on the screen and the tab that are
    // open.
    RunSeconds(4);
    // The same action often stands here twice, with an argument on each side of its limit. A new
    // player has won no level, so SkipBeforeLevelsAreWon waits with 0 and skips with 1. The player
    // is on the Play screen, so asking for Play waits and asking for Shop skips. A diary tap
    // finishes the step only when the raised value equals the argument, here false. In the last
    // two the listener stands before the move, or it would miss it.
    TryAll("MenuAdaptiveContent",
           {
               {R"({"action": "FinishState"})", Finished},
               {R"({"action": "SkipTutorial", "argument": true})", SkippedForGood},
               {R"({"action": "SkipTutorial", "argument": false})", SkippedForNow},
               {R"({"action": "SkipStateIfNoPopup"})", Finished},
               {R"({"action": "DisableClosingOnCurrentPopup"})", SkippedForNow},
               {R"({"action": "AddStateChangeToCurrentPopupButton", "argument": 0})", SkippedForNow},
               {R"({"action": "GetCurrentPopupButton", "argument": 0})", SkippedForGood},
               {R"({"action": "AddStateChangeToPopupConfirm"})", SkippedForNow},
               {R"({"action": "ModifyNameEntryPopup"})", Finished},
               {R"({"action": "SkipFtueIfNotInScreen", "argument": "Play"})", Waits},
               {R"({"action": "SkipFtueIfNotInScreen", "argument": "Shop"})", SkippedForNow},
               {R"({"action": "SkipBeforeLevelsAreWon", "argument": 0})", Waits},
               {R"({"action": "SkipBeforeLevelsAreWon", "argument": 1})", SkippedForNow},
               {R"({"action": "OverrideBottomBarButton", "argument": "Wardrobe"})", Waits},
               {R"({"action": "OverrideBottomBarButton", "argument": "Any"})", SkippedForNow},
               {R"({"action": "OverrideDressRecommendationPlayButton"})", SkippedForNow},
               {R"({"action": "OverrideRecommendationChoice", "argument": 0})", SkippedForNow},
               {R"({"action": "FinishStateOnAccessoryChoice"})", SkippedForNow},
               {R"({"action": "CompletelyOverrideButtonForFreeEnergy"})", SkippedForNow},
               {R"({"action": "OverrideReceivedItemWardrobeButton"})", SkippedForNow},
               {R"({"action": "FocusOnShopOffer", "argument": "coins"})", SkippedForNow},
               {R"({"action": "FocusTabOnWardrobe", "argument": 99})", Waits},
               {R"({"action": "FocusTab", "argument": "Menu:/Hub/Strip/Progress/Sheet/Tabs/Today"})", Waits},
               {R"({"action": "FocusTab", "argument": "Menu:/Hub/Strip/Progress/Sheet/Tabs/Dances"})", Finished}, // it is open
               {R"({"action": "MakeCopyButtonCopyTop", "argument": "Menu:/Hub/Strip/Home/Area/PlayButton/Button"})", Waits},
               {R"({"action": "MakeCopyButtonCopyTop", "argument": "Menu:/Hub/SettingsPopup"})", SkippedForGood},
               {R"({"action": "FinishStateOnDiaryTap", "argument": false})", Waits,
                [] { game::DiaryPlacement::DiaryTappedToContinue.Raise(true); }},
               {R"({"action": "FinishStateOnDiaryTap", "argument": false})", Finished,
                [] { game::DiaryPlacement::DiaryTappedToContinue.Raise(false); }},
               {R"({"action": "SkipFtueOnScreenLerp"}, {"action": "LerpToMenuScreen", "argument": "Shop"})", SkippedForNow},
               {R"({"action": "SkipFtueCompletelyOnScreenLerp"}, {"action": "LerpToMenuScreen", "argument": "Play"})",
                SkippedForGood},
           });
}

TEST_F(StepActions, WhatIsLiftedFollowsTheScreensShape) {
    game::StartAt("Menu");
    RunSeconds(4);
    FtueManager::Instance()->TryStartTutorial("Welcome"); // whatever runs keeps others away
    // The step copies the diary button to the top, which makes a second object that has to keep to
    // the place of the first.
    engine::Scene& scene = test::LoadSceneText(R"([{"name": "Step", "rect": "stretch", "active": false, "MenuAdaptiveContent": {
        "bindingIds": ["Test-A"], "m_onEnterEvents": [{"Event": [
            {"action": "MakeCopyButtonCopyTop", "argument": "Menu:/Hub/Strip/Home/Area/Left/Diary"}]}]}}])");
    scene.GetRoots().front()->GetComponent<game::AdaptiveContentBase>()->OnEnterState();
    RunFrames(10);
    // Changed only after the copy exists. A copy that took its place once, when it was made, would
    // now stand where the button used to be.
    engine::Screen::Set({2400, 1600});
    RunFrames(3);
    const engine::RectTransform& diary = *engine::FindObjectByName("Hub")->FindChild("Strip/Home/Area/Left/Diary")->FindRect();
    // The copy is taken to be the first child of the helper's button root, so nothing else may be
    // lifted before it.
    const engine::SceneObject& lifted = *FtueManager::Instance()->GetHelper()->GetButtonRoot()->GetChildren().front();
    EXPECT_NEAR(lifted.GetTransform().GetPosition().x, diary.GetPosition().x, 1);
    EXPECT_NEAR(lifted.GetTransform().GetPosition().y, diary.GetPosition().y, 1);
}

TEST_F(StepActions, InALevel) {
    using enum Outcome;
    // The level's data, its recipe and the generator are made before the scene, since the board is
    // built from what the static Generator holds when the scene starts.
    game::BoardGeneratorData::Load();
    auto pool = game::RecipePoolCache::LoadFromPoolName("Chapter1");
    game::BoardManager::Generator = std::make_shared<game::BoardGenerator>();
    game::BoardManager::Generator->SetRecipeGenerator(std::make_shared<game::PoolLevel>(pool, 0));
    game::StartAt("Game");
    RunSeconds(6);
    // The choice of boosters lies before the level, and the board gets to play once it has been
    // answered.
    engine::FindComponentOfType<game::BoosterChoicePopup>()->ContinueButtonPressed();
    RunSeconds(6);
    // The hinted swap below needs a hint that is worth something. Without one those cases would
    // tell nothing, so the test ends here.
    ASSERT_GT(engine::FindComponentOfType<game::BoardManager>()->GetCurrentHint().m_score, 0);
    // Raises the swap event itself instead of dragging tiles. As a static constant it can be used
    // in the table's lambdas without a capture.
    static constexpr auto kSwap = [](int x1, int y1, int x2, int y2) { MatchInput::OnSwapEvent.Raise(x1, y1, x2, y2); };
    // The index says which bucket is full: a step that waits for 0 goes on waiting after 1 and
    // finishes after 0.
    static constexpr auto kSendBucket = [](int index) {
        const game::DanceBucket::InstantMessageParameters bucket(game::TileColour1, index);
        game::InstantMessageSystem::SendMessage(game::DanceBucket::BUCKET_FILLED_MESSAGE, &bucket);
    };
    // The first call sets the swap that the second waits for. WaitForSwap alone expects none and
    // gives the tutorial up, as the first case shows.
    constexpr const char* kHintedSwap = R"({"action": "SetHintCoordForSwap"}, {"action": "WaitForSwap"})";
    // Some cases differ in just one thing. The swap from 3,3 to 3,4 finishes WaitForAnySwap but
    // ends the tutorial for good under WaitForHintActionOrSkip. A hint of MatchThree leaves a step
    // waiting that CreateLineBomb finishes. Hiding the booster buttons first leaves nothing to
    // copy, so the copy that waits by itself is skipped. A bucket 99 doesn't exist: focusing on it
    // skips, while highlighting it changes nothing.
    TryAll(
        "GameAdaptiveContent",
        {
            {R"({"action": "WaitForSwap"})", SkippedForNow}, // none is expected
            {kHintedSwap, Finished,
             [] {
                 // The coordinates are read when this runs, after the step's enter events, and not
                 // when the table is made.
                 kSwap(MatchInput::m_startCoordinate.X, MatchInput::m_startCoordinate.Y, MatchInput::m_endCoordinate.X,
                       MatchInput::m_endCoordinate.Y);
             }},
            {R"({"action": "WaitForAnySwap"})", Finished, [] { kSwap(3, 3, 3, 4); }},
            {R"({"action": "WaitForHintActionOrSkip"})", SkippedForGood, [] { kSwap(3, 3, 3, 4); }},
            {R"({"action": "WaitForDoubleTap"})", SkippedForNow},
            {R"({"action": "WaitForDiagonal"})", SkippedForNow},
            {R"({"action": "WaitForHint", "argument": "CreateLineBomb"})", Waits,
             [] { MatchHint::OnHintFound.Raise({MatchHint::HintType::MatchThree}); }},
            {R"({"action": "WaitForHint", "argument": "CreateLineBomb"})", Finished,
             [] { MatchHint::OnHintFound.Raise({MatchHint::HintType::CreateLineBomb}); }},
            {R"({"action": "WaitForOffBoardBooster"})", Finished, [] { game::BoardManager::OnOffBoardBoosterTriggered.Raise(); }},
            {R"({"action": "MakeBoosterButtonCopy", "argument": "Single"})", Waits},
            {R"({"action": "HideAllBoosterButtons"}, {"action": "MakeBoosterButtonCopy", "argument": "Single"})", SkippedForGood},
            {R"({"action": "EnableBoosterButtons", "argument": false}, {"action": "HideDimmerBehindBoosters", "argument": true})",
             Waits},
            {R"({"action": "FinishStateOnDressBoosterFill"})", Finished,
             [] { game::DressBoosterButton::OnDressBoosterFilling.Raise(); }},
            {R"({"action": "FinishStateOnDressBoosterFull"})", Finished,
             [] { game::DressBoosterButton::OnDressBoosterFull.Raise(); }},
            {R"({"action": "FinishOnObjectiveCompleted"})", Finished,
             [] { game::Match3ObjectiveSet::OnObjectiveAcquired.Raise(); }},
            {R"({"action": "FinishOnAllObjectivesComplete"})", Finished}, // without a tutorial's rules
            {R"({"action": "FocusOnDanceBucket", "argument": 0})", Waits},
            {R"({"action": "FocusOnDanceBucket", "argument": 99})", SkippedForNow},
            {R"({"action": "HighlightBuckets", "argument": 99})", Waits},
            {R"({"action": "FocusOnDanceActiveBucket"}, {"action": "FinishWithoutTarget"})", Finished}, // none is full
            {R"({"action": "FinishStateOnDanceBucketFill", "argument": 0})", Waits, [] { kSendBucket(1); }},
            {R"({"action": "FinishStateOnDanceBucketFill", "argument": 0})", Finished, [] { kSendBucket(0); }},
            {R"({"action": "OverrideBoosterButton", "argument": "Shuffle"})", SkippedForNow},
            {R"({"action": "HighlightEndTileAction", "argument": true}, {"action": "HighlightAllTiles"}, {"action": "HighlightObjectives"})",
             Waits},
        });
}

} // namespace
