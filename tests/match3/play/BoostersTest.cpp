/*
 * Plays boosters on a headless level and checks what they remove, what they refuse and what they
 * cost. The taps go in as level actions, the same form that a record repeats, so the last test can
 * compare a replayed board with the played one by its hash. Refused taps must leave the board, and
 * for a shuffle also the shared random numbers, as they were. The developer's editor is different:
 * it listens to the static click event and changes the board directly. Events and flags here are
 * static, so a test that touches them has to put them back.
 */
#include "LevelTest.h"
#include "match3/play/BoardEditor.h"
#include "match3/play/BoardInput.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/play/OffBoardBoosterManager.h"
#include "match3/rules/BoardProperties.h"

#include <gmock/gmock.h>

using game::BoardManager;
using game::ComboOutcome;
using game::HeadlessLevel;
using game::LevelRecord;
using game::TileType;

namespace {

// Boosters that are used in the middle of a level.
class Boosters : public test::LevelTest {
protected:
    // The level is a member and so is complete before this body runs.
    Boosters() { EXPECT_TRUE(level->Begin(1)); }

    BoardManager& Driver() { return level->GetDriver(); }
    // The outcome travels as the plain number of the action.
    bool Use(ComboOutcome outcome, int x, int y) {
        return level->Play({.kind = LevelRecord::ActionKind::OffBoardBooster, .x = x, .y = y, .number = int(outcome)});
    }

    // It is optional so that a test can end the level and begin another in its place.
    std::optional<HeadlessLevel> level{std::in_place, game::RecipePoolCache::LoadFromPoolName("Recorded"), 0};
};

TEST_F(Boosters, RemoveWhatIsTappedAndCostNoMove) {
    class Counter final : public engine::Object {
    public:
        // Tiles that go without scoring are not counted.
        void Removed(const game::Tile& tile, bool scoring) {
            if (scoring)
                removed.emplace_back(tile.X(), tile.Y());
        }
        std::vector<std::pair<int, int>> removed;
    } counter;
    const int moves = level->GetMoves().GetTotalMovesRemaining();
    // The numbers are lower limits, since the tiles that fall in afterwards can match and remove
    // more. A square explosion takes three by three cells, hence 9.
    const struct {
        ComboOutcome outcome;
        size_t atLeast;
    } cases[] = {{ComboOutcome::SingleTileTap, 1},
                 {ComboOutcome::HorizontalExplosion, size_t(Driver().GetBoard().Width())},
                 {ComboOutcome::VerticalExplosion, size_t(Driver().GetBoard().Height())},
                 {ComboOutcome::SquareExplosion, 9}};
    for (const auto& each : cases) {
        counter.removed.clear();
        // The event is static and outlives the counter, so the handler is taken off again in each
        // round, before the checks.
        game::Tile::TileRemoved.Add(engine::Bind<&Counter::Removed>(&counter));
        EXPECT_TRUE(Use(each.outcome, 3, 3));
        game::Tile::TileRemoved.Remove(engine::Bind<&Counter::Removed>(&counter));
        EXPECT_GE(counter.removed.size(), each.atLeast);
        EXPECT_THAT(counter.removed, testing::Contains(std::pair(3, 3)));
    }
    EXPECT_EQ(level->GetMoves().GetTotalMovesRemaining(), moves);
    EXPECT_EQ(Driver().GetMovesMade(), 0);
}

TEST_F(Boosters, SpareWhatHasATapOfItsOwnOrCanNotBeHarmed) {
    EXPECT_FALSE(Use(ComboOutcome::SingleTileTap, 9, 9));
    for (const TileType type : {TileType::ClickSquareBomb, TileType::Weight, TileType::Balloon, TileType::YinYang,
                                TileType::SolidWall, TileType::Void}) {
        Driver().ConvertTileType(3, 3, type, game::TileColourNone);
        // The hash is taken after the conversion, so that it shows only what the refused tap does.
        const uint64_t before = game::HashBoard(Driver().GetBoard());
        EXPECT_FALSE(Use(ComboOutcome::SingleTileTap, 3, 3)) << int(type);
        EXPECT_EQ(game::HashBoard(Driver().GetBoard()), before);
    }
}

TEST_F(Boosters, ARefusedShuffleLeavesNothingThatARecordWouldMiss) {
    const game::Board& board = Driver().GetBoard();
    for (int y = 0; y < board.Height(); ++y)
        for (int x = 0; x < board.Width(); ++x)
            if (x != 3 || y != 3) // nobody can move that one
                Driver().ConvertTileType(x, y, TileType::SolidWall, game::TileColourNone);
    // This is a copy of the generator's state. If the refused shuffle drew even one number, the
    // two would differ at the next draw, and a replay that knows nothing of the refusal would run
    // apart from the game.
    game::SeededRandom chance = game::BoardProperties::Randomiser;
    const uint64_t before = game::HashBoard(board);
    EXPECT_FALSE(Use(ComboOutcome::BoardShuffle, 3, 3));
    EXPECT_EQ(game::BoardProperties::Randomiser.Next(), chance.Next());
    EXPECT_EQ(game::HashBoard(board), before);
}

TEST_F(Boosters, ADevelopersHandPutsPiecesWhereItTaps) {
    engine::SceneObject& tools = engine::SceneObject::Create("Tools");
    auto& editor = tools.AddComponent<game::BoardEditor>();
    // The tile is looked up after the click, so the caller sees what the editor left there.
    const auto tap = [&](int x, int y) -> game::Tile& {
        game::BoardInput::OnScaledClick.Raise(x, y);
        return *Driver().GetTile(x, y);
    };
    editor.Edit(TileType::SquareBomb);
    EXPECT_EQ(tap(3, 3).Type(), TileType::SquareBomb);
    editor.Edit(TileType::Tile);
    const game::TileColour before = Driver().GetTile(4, 4)->Colour();
    EXPECT_NE(tap(4, 4).Colour(), before);
    EXPECT_TRUE(game::BoardEditor::BoardEdited);
    editor.Edit(TileType::None);
    // With None chosen the editor is idle, and a tap must leave the board as it is.
    const uint64_t board = game::HashBoard(Driver().GetBoard());
    tap(4, 4);
    EXPECT_EQ(game::HashBoard(Driver().GetBoard()), board);
    // The flag is static and would otherwise still be set in the tests that follow.
    game::BoardEditor::BoardEdited = false;
}

TEST_F(Boosters, AreRepeatedFromRecords) {
    level.reset();
    level.emplace(game::RecipePoolCache::LoadFromPoolName("Recorded"), 0);
    ASSERT_TRUE(level->Begin(5));
    for (const ComboOutcome outcome : {ComboOutcome::SingleTileTap, ComboOutcome::BoardShuffle, ComboOutcome::VerticalExplosion})
        ASSERT_TRUE(Use(outcome, 2, 4)) << int(outcome);
    // The hash and the code are both copied before the level ends, because the replay then builds
    // a level of its own that works with the same static state.
    const uint64_t board = game::HashBoard(Driver().GetBoard());
    const std::string code = game::BoardGenerator::RecordCode;
    level.reset();
    game::LevelReplay replay;
    LevelRecord::Error error;
    ASSERT_TRUE(replay.Read(code, error)) << error.what;
    ASSERT_TRUE(replay.Begin());
    while (replay.Next()) {
    }
    // The loop also ends if the replay stops early, so completeness is checked apart from the
    // board.
    EXPECT_TRUE(replay.IsComplete()) << code;
    EXPECT_EQ(game::HashBoard(replay.GetLevel().GetDriver().GetBoard()), board);
}

} // namespace
