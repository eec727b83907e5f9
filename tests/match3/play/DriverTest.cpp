/*
 * Plays a recorded level without any view and checks when its driver accepts moves, ends, waits,
 * shuffles or goes on after a purchase. The Driver fixture begins the level with the seed of the
 * record, so the recorded actions fit as long as they are played in order from the first. Tests
 * that need another situation repaint the board or spend moves directly on the counter. The Parts
 * tests need no level: they feed the moves counter, the objectives and the star milestones by
 * hand.
 */
#include "LevelTest.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/play/Match3Bot.h"
#include "match3/play/StarLevels.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/rules/BoardProperties.h"

#include <gmock/gmock.h>

using engine::Bind;
using engine::SceneObject;
using game::BoardManager;
using game::CountedPiece;
using game::HeadlessLevel;
using game::LevelRecord;
using game::Match3MovesCounter;
using game::Match3Objective;
using game::StarLevelMilestones;
using State = BoardManager::BoardStateType;

namespace {

// Receives the events under test: Hear counts calls, HearNumber keeps the last number that came.
class Listener final : public engine::Object {
public:
    void Hear() { ++times; }
    void HearNumber(int heard) { number = heard; }

    int times = 0;
    int number = 0;
};

class Driver : public test::LevelTest {
protected:
    Driver() {
        // The record's own seed gives the board on which its actions were made; with another one
        // they could be refused.
        EXPECT_TRUE(level.Begin(recorded.record.boardSeed));
        driver = &level.GetDriver();
    }

    // Up to the last one, which wins.
    void PlayAllButLast() {
        // Written as i + 1 because size() - 1 would wrap round to a huge number for a record
        // without actions.
        for (size_t i = 0; i + 1 < recorded.record.actions.size(); ++i)
            EXPECT_TRUE(level.Play(recorded.record.actions[i]));
    }

    // The members are made in this order, after the base class has registered the types and put
    // the test folder in front of the bundles. Only then can the record and the pool be read.
    Recorded recorded = ReadRecorded("Plain");
    HeadlessLevel level{game::RecipePoolCache::LoadFromPoolName("Recorded"), 0};
    BoardManager* driver = nullptr;
};

TEST_F(Driver, RefusedMovesCostNothing) {
    // A copy, because the code is static and grows with the moves that are made.
    const std::string record = game::BoardGenerator::RecordCode;
    const int moves = level.GetMoves().GetTotalMovesRemaining();
    // From column 0 there is nothing further left, so these two lead off the board; the third
    // names a cell but no direction.
    EXPECT_FALSE(level.Play({.x = 0, .y = 1, .move = game::InputMoveType::LeftUp}));
    EXPECT_FALSE(level.Play({.x = 0, .y = 1, .move = game::InputMoveType::Left}));
    EXPECT_FALSE(level.Play({.x = 3, .y = 3}));
    EXPECT_EQ(game::BoardGenerator::RecordCode, record);
    EXPECT_EQ(level.GetMoves().GetTotalMovesRemaining(), moves);
    // The same board does take a proper move, so the refusals were due to the moves themselves.
    EXPECT_TRUE(level.Play(recorded.record.actions[0]));
    EXPECT_EQ(level.GetMoves().GetTotalMovesRemaining(), moves - 1);
}

TEST_F(Driver, ResultsWaitForWhoeverHoldsThem) {
    Listener ends;
    BoardManager::OnLevelEnd.Add(Bind<&Listener::Hear>(&ends));
    // Holds are counted: two of them need two releases, and the end is reported at the second.
    driver->PreventResultsFlow(true);
    driver->PreventResultsFlow(true);
    PlayAllButLast();
    level.Play(recorded.record.actions.back());
    // The board has stopped although nobody has been told of the end yet.
    EXPECT_EQ(driver->GetBoardState(), State::Disabled);
    driver->PreventResultsFlow(false);
    EXPECT_EQ(ends.times, 0);
    driver->PreventResultsFlow(false);
    EXPECT_EQ(ends.times, 1);
    // The end has been reported by now. Another hold and release must not report it again.
    driver->PreventResultsFlow(true); // too late
    driver->PreventResultsFlow(false);
    EXPECT_EQ(ends.times, 1);
}

TEST_F(Driver, RunsOutOfMovesOnlyWhenAllowed) {
    // Spends moves on the counter alone. The board stays as recorded, so the first recorded action
    // still fits and uses up the last move.
    while (level.GetMoves().GetTotalMovesRemaining() > 1)
        level.GetMoves().DecreaseMoves(true);
    driver->PreventOutOfMoves(true);
    EXPECT_TRUE(level.Play(recorded.record.actions[0]));
    EXPECT_EQ(driver->GetBoardState(), State::Idle);
    driver->PreventOutOfMoves(false);
    // The counter stood at 0 and the board was still open, so this move is made as well; the check
    // after it ends the level.
    EXPECT_TRUE(level.Play(recorded.record.actions[1]));
    EXPECT_EQ(driver->GetBoardState(), State::Disabled);
    EXPECT_FALSE(level.IsWon());
    // Only a purchase that succeeds opens the board again; a cancelled one leaves it as it was.
    driver->RenewPaidMoves(game::PurchaseResult::Cancelled);
    EXPECT_EQ(driver->GetBoardState(), State::Disabled);
    driver->RenewPaidMoves(game::PurchaseResult::Success);
    EXPECT_EQ(driver->GetBoardState(), State::Idle);
    EXPECT_GT(level.GetMoves().GetTotalMovesRemaining(), 0);
}

TEST_F(Driver, BoughtMovesCanBeMade) {
    while (level.GetMoves().GetTotalMovesRemaining() > 1)
        level.GetMoves().DecreaseMoves(true);
    EXPECT_TRUE(level.Play(recorded.record.actions[0]));
    ASSERT_EQ(driver->GetBoardState(), State::Disabled);
    game::Board& board = driver->GetBoard();
    // Row 0 becomes 1 2 3 4 5 1 and row 1 becomes 3 4 5 1 2 3. In a row or column the same colour
    // returns only after five cells, so no line holds two of a colour close enough for a third to
    // join them.
    for (game::Tile* const tile : board.Tiles()) // no swap makes a line of these
        tile->SetColour(game::TileColour(1 + (tile->X() + 2 * tile->Y()) % 5));
    ASSERT_FALSE(game::MatchRules::AnyMoveAvailable(board));
    driver->RenewPaidMoves(game::PurchaseResult::Success);
    // The purchase finds a board without moves and shuffles it, as the next test shows; this frame
    // brings the driver back to Idle.
    driver->EachFrame();
    EXPECT_EQ(driver->GetBoardState(), State::Idle);
    EXPECT_TRUE(game::MatchRules::AnyMoveAvailable(board));
}

// Four cells in a row, twelve without neighbours, and three pieces of one colour: few orders have a move.
TEST_F(Driver, ABoardIsShuffledUntilThereIsAMove) {
    game::Board& board = driver->GetBoard();
    int pieces = 0;
    // The first three pieces get colour 1 and then each pair gets the next: pieces 3 and 4 have
    // colour 2, pieces 5 and 6 colour 3. A move exists only if all three of colour 1 land in the
    // row of four with the other piece in second or third place, as in 1 1 2 1. A single shuffle
    // would seldom do that.
    for (game::Tile* const tile : board.Tiles())
        if (tile->Y() < 6 ? tile->X() % 2 == 1 && tile->Y() % 2 == 1 : tile->Y() == 7 && tile->X() > 2 && tile->X() < 7)
            tile->SetColour(game::TileColour(1 + std::max(pieces++ - 1, 0) / 2));
        else
            board.ImmediateConvert(*tile, game::TileType::SolidWall, game::TileColourNone);
    ASSERT_FALSE(game::MatchRules::AnyMoveAvailable(board));
    driver->RenewPaidMoves(game::PurchaseResult::Success);
    // The new order is settled at once, while the state still says Shuffling, so the board can be
    // checked without another frame.
    EXPECT_EQ(driver->GetBoardState(), State::Shuffling);
    EXPECT_TRUE(game::MatchRules::AnyMoveAvailable(board));
}

TEST_F(Driver, TheBotTapsUnlessASwapDoesMore) {
    auto& bot = SceneObject::Create("Bot").AddComponent<game::Match3Bot>();
    RunFrames();
    game::Board& board = driver->GetBoard();
    for (game::Tile* const tile : board.Tiles()) // no swap makes a line of these
        tile->SetColour(game::TileColour(1 + (tile->X() + 2 * tile->Y()) % 5));
    board.ImmediateConvert(*board.Tiles().Get(0, 0), game::TileType::ColourBomb, game::TileColourNone);
    using enum game::BotHelpers::MoveType;
    // The answer is an index into this list. The first entry is no move at all and must not be
    // chosen.
    const game::BotHelpers::MovementTiles moves[] = {{.MoveType = None}, {.MoveType = Click}, {{0, 0}, {1, 0}, Drag}};
    EXPECT_EQ(bot.CalculateBestMove(moves), 1);
    // Dragging the bomb to (1, 0) brings the tile from there to (0, 0). With its colour at (0, 1)
    // and (0, 2) that completes a column of three, so the swap now does more than the tap.
    for (const int y : {1, 2})
        board.Tiles().Get(0, y)->SetColour(board.Tiles().Get(1, 0)->Colour());
    EXPECT_EQ(bot.CalculateBestMove(moves), 2);
    EXPECT_EQ(bot.CalculateBestMove({}), -1);
}

TEST_F(Driver, NothingMovesInALevelThatWasLeft) {
    driver->FailReturnToMenu();
    // The fixture's other tests play this same action with success; here only the leaving stands
    // in its way.
    EXPECT_FALSE(level.Play(recorded.record.actions[0]));
}

TEST_F(Driver, MovesThatAreLeftBecomeScore) {
    PlayAllButLast();
    level.Play(recorded.record.actions.back());
    ASSERT_TRUE(level.IsWon());
    // Read before the bonus, which uses up the moves and raises the score.
    const int left = level.GetMoves().GetTotalMovesRemaining(), score = level.GetObjectives().GetTotalScore();
    Listener bombs;
    game::SuperQuibTime::OnSuperQuibTimeStart.Add(Bind<&Listener::HearNumber>(&bombs));
    level.PlayBonus();
    // A third of the moves, rounded up, on top of three: 7 moves left give 3 + 3 = 6.
    EXPECT_EQ(bombs.number, 3 + (left + 2) / 3); // as the pool says
    // A lower bound, as the bombs may score on top of the 1000 for each move.
    EXPECT_GE(level.GetObjectives().GetTotalScore(), score + 1000 * left);
    EXPECT_EQ(level.GetMoves().GetTotalMovesRemaining(), 0);
}

class Parts : public test::LevelTest {};

TEST_F(Parts, MovesAreSpentInOrder) {
    auto& moves = SceneObject::Create("Moves").AddComponent<Match3MovesCounter>();
    Listener warnings;
    Match3MovesCounter::OnLowMovesRemaining.Add(Bind<&Listener::Hear>(&warnings));
    moves.SetInitialMoves(6);
    // SetExtraMoves is a routine and has to be started; a plain call would not run it to its end.
    moves.StartRoutine(moves.SetExtraMoves(2));
    EXPECT_EQ(moves.GetTotalMovesRemaining(), 8);
    // From 8 down to 5, where the first warning comes.
    for (int i = 0; i < 3; ++i)
        EXPECT_FALSE(moves.DecreaseMoves(true));
    EXPECT_EQ(warnings.times, 1) << "at five";
    moves.RenewPaidMoves(2);
    // 5 and the new 3 make 8; had the 2 stayed, it would be 10.
    moves.RenewPaidMoves(3); // replaces them
    EXPECT_EQ(moves.GetTotalMovesRemaining(), 8);
    for (int i = 0; i < 7; ++i)
        EXPECT_FALSE(moves.DecreaseMoves(true));
    EXPECT_EQ(warnings.times, 2) << "more than five had come back";
    // True means that nothing is left. This call spends the last move; the next one finds none and
    // says the same, but is not counted: 3 + 7 + 1 = 11.
    EXPECT_TRUE(moves.DecreaseMoves(true));
    EXPECT_TRUE(moves.DecreaseMoves(true));
    EXPECT_EQ(moves.GetMovesTaken(), 11);
}

TEST_F(Parts, ObjectivesCountUpAndDown) {
    // Fills ReferenceTiles, from which the properties of the pieces are taken.
    game::BoardGeneratorData::Load();
    const game::TileProperties& tile = *game::BoardProperties::ReferenceTiles->GetProperties(game::TileType::Tile);
    game::ObjectiveType type;
    type.m_collectionType = game::ObjectiveCollectionType::Destroy;
    type.m_suitableTileColours = {game::TileColour1};

    Match3Objective up(type, 5, 0);
    // A piece of another colour does not count, and neither does one that has only just appeared.
    EXPECT_FALSE(up.TileEvent({.m_colour = game::TileColour2, .m_properties = &tile}));
    EXPECT_FALSE(up.TileEvent({.m_colour = game::TileColour1, .m_properties = &tile, .m_spawned = true}));
    EXPECT_TRUE(up.TileEvent({.m_colour = game::TileColour1, .m_properties = &tile, .m_value = 4}));
    // 4 + 2 goes beyond the 5 that are needed, which completes the objective; from then on it
    // refuses further pieces.
    EXPECT_TRUE(up.TileEvent({.m_colour = game::TileColour1, .m_properties = &tile, .m_value = 2}));
    EXPECT_TRUE(up.Completed);
    EXPECT_FALSE(up.TileEvent({.m_colour = game::TileColour1, .m_properties = &tile}));

    type.m_collectionType = game::ObjectiveCollectionType::TrackAndDestroyAll;
    Match3Objective down(type, 3, 0);
    const CountedPiece removed{.m_colour = game::TileColour1, .m_properties = &tile};
    const CountedPiece spawned{.m_colour = game::TileColour1, .m_properties = &tile, .m_spawned = true};
    // This kind counts what is left, and a new piece adds to it: 3, 2, 1, 2, 1. It is complete
    // only at 0.
    for (const CountedPiece& piece : {removed, removed, spawned, removed}) {
        EXPECT_TRUE(down.TileEvent(piece));
        EXPECT_FALSE(down.Completed);
    }
    EXPECT_EQ(down.GetLeftToDo(), 1);
    down.TileEvent(removed);
    EXPECT_TRUE(down.Completed);
}

TEST_F(Parts, APieceThatOpensCountsUnlessTheOneInsideDoes) {
    game::BoardGeneratorData::Load();
    game::ObjectiveType type;
    type.m_collectionType = game::ObjectiveCollectionType::Destroy;
    const CountedPiece parcel{.m_properties = game::BoardProperties::ReferenceTiles->GetProperties(game::TileType::Blocker2),
                              .m_opens = true};
    // Without a list of types the piece inside would count as well, and one parcel would count
    // twice. Naming the type, as below, makes the parcel itself the aim.
    EXPECT_FALSE(type.IsSuitable(parcel)) << "any piece would do";
    type.m_suitableTileTypes = {game::TileType::Blocker2};
    EXPECT_TRUE(type.IsSuitable(parcel));
}

TEST_F(Parts, StarLevelsLeadToMilestones) {
    std::vector<game::StarLevelMilestone> milestones(3);
    milestones[0].m_totalStars = 10;
    milestones[1].m_totalStars = 25;
    milestones[2].m_totalStars = 40;
    const struct {
        int stars, milestone, span;
    } cases[] = {{0, 10, 10}, {8, 10, 10}, {10, 25, 15}, {24, 25, 15}, {25, 40, 0}, {99, 40, 0}};
    for (const auto& each : cases) {
        const auto found = StarLevelMilestones::GetMilestone(milestones, each.stars);
        EXPECT_EQ(found.milestone->m_totalStars, each.milestone) << each.stars;
        EXPECT_EQ(found.span, each.span) << each.stars;
    }
    // An empty list has no milestone to point to, so the pointer is null.
    EXPECT_FALSE(StarLevelMilestones::GetMilestone({}, 5).milestone);
}

} // namespace
