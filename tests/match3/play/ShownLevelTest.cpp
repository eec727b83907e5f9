/*
 * Runs whole levels in the Game scene and checks what a player would see and touch. Each test
 * picks a recorded level before it loads the scene, lets the opening pass, then drives the board
 * and compares its state with what is expected. Input comes in by two roads: raw pointer events
 * pushed into the InputQueue, or a drag raised directly on BoardInput with a start and an end
 * cell. Time passes through RunFrames and RunSeconds, so the waits between steps are part of each
 * script and cannot be dropped.
 */
#include "LevelTest.h"
#include "dance/DanceBucketManager.h"
#include "dance/DanceBucketRenderer.h"
#include "dance/DanceBucketTooltip.h"
#include "engine/data/SceneLoading.h"
#include "engine/display/InputQueue.h"
#include "match3/play/BoardInput.h"
#include "match3/play/BoardView.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/play/ExtraMovesManager.h"
#include "match3/play/LevelButtons.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/MoveChoice.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/Match3Settings.h"
#include "match3/rules/MatchRules.h"
#include "match3/rules/SeededRandom.h"
#include "match3/view/ObjectiveRenderer.h"
#include "ui/PopupManager.h"

#include <gmock/gmock.h>
#include <random>

using game::BoardManager;
using game::LevelRecord;

namespace {

// The scene of the game itself, with its board, goals and dancers.
class ShownLevel : public test::LevelTest {
protected:
    // Up to the first move, without boosters.
    void PlayOpening() {
        // The booster popup must be there when these 6 seconds are over, since the pointer to it
        // is used unchecked. After Continue another 3 seconds pass before the board listens for
        // drags.
        RunSeconds(6);
        engine::FindComponentOfType<game::BoosterChoicePopup>()->ContinueButtonPressed();
        RunSeconds(3);
    }
};

// Replays a recording on screen and compares a hash of the board at each rest with the recorded
// ones, so a rule or a random draw that differs between the two ways of playing fails here.
TEST_F(ShownLevel, PlaysLikeOneThatNobodySees) {
    Recorded recorded = ReadRecorded("Plain");
    ChooseLevel(recorded.record);
    engine::LoadScene("Game", engine::LoadMode::Single);
    RunFrames(5);
    const engine::Ref<BoardManager> driver = engine::FindComponentOfType<BoardManager>();
    ASSERT_TRUE(driver && driver->GetBoardView());
    PlayOpening();

    // The board that the opening leaves is the first entry, so n recorded moves belong to n + 1
    // boards. The last move adds nothing here because the state is not Idle after it, which leaves
    // n hashes on each side.
    std::vector<uint64_t> seen{game::HashBoard(driver->GetBoard())};
    for (const LevelRecord::Action& each : recorded.record.actions) {
        // A recorded action holds a cell and a direction, while the drag event wants the cell it
        // ends on.
        const game::TileCoord to = game::MatchRules::GetX2Y2(each.x, each.y, each.move);
        game::BoardInput::OnScaledEndDrag.Raise(each.x, each.y, to.X, to.Y);
        RunSeconds(8);
        if (driver->GetBoardState() == BoardManager::BoardStateType::Idle)
            seen.push_back(game::HashBoard(driver->GetBoard()));
    }
    recorded.boards.pop_back(); // the last move wins, and the bonus phase follows
    EXPECT_EQ(seen, recorded.boards);
}

// Two fingers all over the board, most of the time while it moves.
TEST_F(ShownLevel, IsLockedByNoGesture) {
    using Kind = engine::PointerInput::Kind;
    ChooseLevel(ReadRecorded("Threats").record);
    engine::LoadScene("Game");
    PlayOpening();
    const engine::Ref<BoardManager> driver = engine::FindComponentOfType<BoardManager>();
    // The fixed seed gives the same gestures on every run, so a failure can be repeated.
    std::minstd_rand chance(1);
    // Both start as Released, so the first event of each finger is a press. The pointer number
    // keeps the two apart.
    engine::PointerInput fingers[2] = {{.kind = Kind::Released}, {.kind = Kind::Released, .pointer = 1}};
    // The upper bound is left out: choose(-80, 80) gives -80 to 79.
    const auto choose = [&](int from, int to) { return float(from + int(chance() % unsigned(to - from))); };
    // The tenth move ends the loop. The 20000 events are a cap, so that a board which takes no
    // more moves fails the check below instead of running for ever.
    for (int i = 0; i < 20000 && driver->GetMovesMade() < 10; ++i) {
        engine::PointerInput& finger = fingers[chance() % 2];
        if (finger.kind == Kind::Released || finger.kind == Kind::Cancelled) {
            finger.kind = Kind::Pressed;
            finger.position = {choose(0, 1080), choose(200, 1400)};
        } else {
            // Three of five draws are moves and two end the touch, so a press is followed by one
            // or two moves on average. Cancelled is drawn as often as Released, as both must leave
            // the board playable.
            constexpr Kind kinds[] = {Kind::Moved, Kind::Moved, Kind::Moved, Kind::Released, Kind::Cancelled};
            finger.kind = kinds[chance() % std::size(kinds)];
            finger.position += engine::Vector2(choose(-80, 80), choose(-80, 80));
        }
        engine::InputQueue::Push(finger);
        RunFrames(3);
    }
    EXPECT_EQ(driver->GetMovesMade(), 10);
    // No more events are pushed, though a finger may still be down. The cascade of the last move
    // has this time to come to rest.
    RunSeconds(20);
    EXPECT_EQ(driver->GetBoardState(), BoardManager::BoardStateType::Idle);
    EXPECT_FALSE(driver->GetBoardView()->AnyMovingTiles());
}

// Somebody taps the buckets all the time, twice each: while pieces fall, with the last move, and while the moves that are left go
// off.
TEST_F(ShownLevel, FiresFullBucketsOnceWheneverTheyAreTapped) {
    game::Match3Settings::Instance().DanceBucketDanceSettings = {
        {"", {{"TileColour1", "RowSweep", {25}}, {"TileColour3", "RowSweep", {25}}, {"TileColour4", "Nothing", {9}}}}};
    game::LevelBuckets::NextSteps = {game::DanceType::Waltz, 3};
    ChooseLevel(ReadRecorded("Plain").record);
    engine::LoadScene("Game");
    PlayOpening();
    const engine::Ref<BoardManager> driver = engine::FindComponentOfType<BoardManager>();
    const auto* const buckets = engine::FindComponentOfType<game::DanceBucketManager>();
    auto* const objectives = engine::FindComponentOfType<game::Match3ObjectiveSet>();
    ASSERT_TRUE(driver && buckets && objectives);
    game::SeededRandom random(1);
    std::set<BoardManager::BoardStateType> tapped;
    int fired = 0, moves = 0;
    // Counts frames in a row in the state Disabled. Any other state sets it back to 0, so after
    // the last such frame 599 more passes follow before the loop ends.
    for (int framesAtRest = 0; framesAtRest < 600; ++framesAtRest) {
        if (driver->GetBoardState() != BoardManager::BoardStateType::Disabled)
            framesAtRest = 0;
        for (const auto& bucket : buckets->GetDanceBuckets()) {
            // A click counts as fired only if the bucket was full before it and is not full
            // afterwards. The second click follows without a frame in between, and a bucket that
            // has just fired must not be full again after it.
            const bool wasFull = bucket->Full();
            tapped.insert(driver->GetBoardState());
            bucket->Renderer()->GetButton()->Click();
            const bool isFired = wasFull && !bucket->Full();
            fired += isFired;
            bucket->Renderer()->GetButton()->Click();
            EXPECT_TRUE(!isFired || !bucket->Full());
            if (isFired && bucket->Index() < 2) // what flies has a picture
                EXPECT_TRUE(bucket->Renderer()->GetFlyerOrigin()->GetComponent<engine::Image>()->GetSprite());
        }
        // Idle alone is not enough: without a listener the drag would reach nobody and still be
        // counted in moves.
        if (driver->GetBoardState() == BoardManager::BoardStateType::Idle && game::BoardInput::OnScaledEndDrag.HasListeners())
            if (const auto move = game::ChooseMove(*driver, *objectives, random)) {
                const game::TileCoord to = game::MatchRules::GetX2Y2(move->x, move->y, move->move);
                game::BoardInput::OnScaledEndDrag.Raise(move->x, move->y, to.X, to.Y);
                ++moves;
            }
        RunFrames();
    }
    EXPECT_GT(fired, 3);
    EXPECT_GT(moves, 3);
    // Without this check the test could pass although no tap fell into that phase.
    EXPECT_TRUE(tapped.contains(BoardManager::BoardStateType::SuperQuibTimeWait));
}

// Holding the button opens the tooltip within half a second. Leaving it and pressing again with no
// frame in between must keep or reopen it, while a bucket that fills closes it even though the
// finger was never lifted.
TEST_F(ShownLevel, TellsOfADanceStepWhileItsBucketIsHeldAndFills) {
    game::LevelBuckets::NextSteps = {game::DanceType::Waltz, 1};
    ChooseLevel(ReadRecorded("Plain").record);
    engine::LoadScene("Game");
    PlayOpening();
    auto* const button = engine::FindComponentOfType<game::DanceBucketTooltipButton>();
    ASSERT_TRUE(button);
    const auto isOpen = [] { return engine::FindComponentOfType<game::DanceBucketTooltip>() != nullptr; };
    engine::PointerEvent finger;
    button->WhenPointerDown(finger);
    RunSeconds(0.5);
    EXPECT_TRUE(isOpen());
    button->WhenPointerLeft(finger);
    button->WhenPointerDown(finger); // back before it has gone
    RunSeconds(0.5);
    EXPECT_TRUE(isOpen());
    // Filled directly, without a match, so that nothing but the bucket changes while the button is
    // held.
    engine::FindComponentOfType<game::DanceBucketManager>()->GetDanceBuckets()[0]->Fill();
    RunSeconds(5);
    EXPECT_FALSE(isOpen()) << "it waits to be used";
}

// The same level is restarted without loading the scene again, so listeners from the first round
// must be gone until the boosters have been chosen a second time.
TEST_F(ShownLevel, TakesNoMoveBeforeItsOpeningIsOverAgain) {
    ChooseLevel(ReadRecorded("Plain").record);
    engine::LoadScene("Game");
    const auto canPlay = [] { return game::BoardInput::OnScaledEndDrag.HasListeners(); };
    PlayOpening();
    EXPECT_TRUE(canPlay());
    engine::FindComponentOfType<BoardManager>()->RestartLevel();
    RunSeconds(6);
    EXPECT_FALSE(canPlay()) << "boosters are chosen";
    engine::FindComponentOfType<game::BoosterChoicePopup>()->ContinueButtonPressed();
    RunSeconds(3);
    EXPECT_TRUE(canPlay());
}

// A parcel in a parcel in a parcel, and a goal for which there is always more to do.
TEST_F(ShownLevel, TicksAGoalWhenItsLastPieceIsGone) {
    ChooseLevel(ReadRecorded("Plain").record);
    engine::LoadScene("Game");
    PlayOpening();
    BoardManager& driver = *engine::FindComponentOfType<BoardManager>();
    // This piece takes three blasts to go, one for each pass of the loop below.
    driver.ConvertTileType(3, 4, game::TileType::Blocker3, game::TileColourNone);
    game::ObjectiveSet asked;
    // The goal of 9999 stays open throughout, so the level does not end when the first one is
    // reached.
    asked.StarObjectives = {
        {.m_objectives = {{.m_objectiveType = "BL", .m_count = 1}, {.m_objectiveType = "T1", .m_count = 9999}}}};
    auto& objectives = *engine::FindComponentOfType<game::Match3ObjectiveSet>();
    objectives.SetupObjectives(asked);
    // Taken after SetupObjectives, because the goals the level came with are replaced there.
    const game::Match3Objective& goal = *objectives.GetObjective();
    // A reference, not a copy: the list shrinks from two entries to one when the first goal is
    // done, and the checks must see that.
    const auto& flownTo = game::BoardProperties::BoosterObjectiveTargets;
    for (int blast = 0; blast < 3; ++blast) {
        // Tested before each blast, so neither the count nor its picture may be ticked after one
        // or two of the three layers.
        EXPECT_FALSE(goal.Completed || goal.RendererCompleted) << blast;
        EXPECT_EQ(flownTo.size(), 2u);
        EXPECT_TRUE(driver.TriggerOffBoardBooster(3, 0, game::ComboOutcome::FullBoardExplosion));
        RunSeconds(10);
    }
    EXPECT_TRUE(goal.Completed && goal.RendererCompleted);
    ASSERT_EQ(flownTo.size(), 1u);
    EXPECT_EQ(flownTo[0].m_idString, "T1");
}

TEST_F(ShownLevel, TellsWhatWasMissingWhenItIsLost) {
    ChooseLevel(ReadRecorded("Plain").record);
    engine::LoadScene("Interface");
    engine::LoadScene("Game");
    PlayOpening();
    // What is left to do is noted before the offer to retry is made, then compared in the same
    // order with the numbers that the popup shows.
    std::vector<int> missing, shown;
    for (const game::Match3StarObjective& group : engine::FindComponentOfType<game::Match3ObjectiveSet>()->GetStarObjectives())
        for (const game::Match3Objective& objective : group.Objectives)
            missing.push_back(objective.GetLeftToDo());
    engine::FindComponentOfType<game::ExtraMovesManager>()->OfferRetry({}, {});
    RunFrames();
    for (const auto* const goal :
         game::PopupManager::Instance()->GetPopup(0)->GetObject().GetComponentsInChildren<game::ObjectiveRenderer>())
        shown.push_back(goal->GetRenderedCount());
    // Two empty lists would be equal too, so this makes sure that there was something to compare.
    EXPECT_FALSE(missing.empty());
    EXPECT_EQ(shown, missing);
}

// A restart asked for from the pause menu leaves two popups open. When the level ends under them,
// both must be closed.
TEST_F(ShownLevel, IsNotLeftAfterItsEnd) {
    ChooseLevel(ReadRecorded("Plain").record);
    engine::LoadScene("Interface");
    engine::LoadScene("Game");
    RunFrames(5);
    const game::PopupManager& popups = *game::PopupManager::Instance();
    engine::SceneObject& pause = *engine::FindObjectByName("Game")->FindChild("PausePopup");
    pause.SetActive(true);
    pause.GetComponent<game::RestartMatch3>()->TryToRestartMatch3();
    RunFrames(5);
    EXPECT_EQ(popups.GetPopupsCount(), 2u);
    // The count is read right after the event, with no frame in between, so the popups have to be
    // gone before Raise returns.
    BoardManager::OnLevelEnd.Raise(true);
    EXPECT_EQ(popups.GetPopupsCount(), 0u);
}

} // namespace
