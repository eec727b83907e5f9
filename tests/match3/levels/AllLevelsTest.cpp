// The levels that the game has.
#include "match3/levels/BoardSetup.h"
#include "match3/levels/PoolLevel.h"
#include "match3/rules/BoardSimulator.h"
#include "match3/rules/MatchHint.h"
#include "match3/rules/MatchList.h"
#include "match3/rules/TextBoard.h"

#include <cstdlib>
#include <fmt/format.h>
#include <gmock/gmock.h>

namespace {

// The board that the tests fill comes from the base fixture.
class FirstLevels : public test::Match3Game {};

// Whoever hesitates in one of the first levels is shown what the level is for.
TEST_F(FirstLevels, HintAtWhatTheyTeach) {
    using enum game::MatchHint::HintType;
    // Levels count from 1 here, as in the trace, while a pool's recipes count from 0; hence the
    // level - 1 below.
    const struct {
        int level;
        game::TileCoord cell;
        game::MatchHint::HintType lesson;
    } cases[] = {{1, {3, 3}, MatchThree},
                 {2, {3, 3}, CreateLineBomb},
                 {5, {3, 4}, CreateSquareBomb},
                 {6, {4, 3}, CreateColourBomb},
                 {10, {3, 3}, TriggerLineSquareCombo}};
    const auto pool = game::RecipePoolCache::LoadFromPoolName("Chapter1");
    for (const auto& [level, cell, lesson] : cases) {
        SCOPED_TRACE(fmt::format("level {}", level));
        game::BoardGenerator generator;
        generator.SetRecipeGenerator(std::make_shared<game::PoolLevel>(pool, level - 1));
        ASSERT_TRUE(generator.CompleteSetup());
        // The same board serves all cases, so it is emptied before each level is laid on it.
        board = {};
        // The seed is fixed because the expected cell depends on the tiles that are drawn.
        ASSERT_TRUE(game::BoardSetup::StartLevel(board, generator, 1));
        game::MatchHint hint;
        hint.Begin();
        // The search for a hint is spread over many calls. One call for each tile must be enough
        // to find the best.
        for (int i = 0; i < board.Tiles().Size(); ++i)
            hint.HintCycle(board);
        EXPECT_THAT(hint.GetCurrentHint().m_hintTypes, testing::Each(lesson));
        EXPECT_EQ(hint.GetCurrentHint().m_tile, cell);
    }
}

// The parameter is the name of a pool; each pool becomes a test of its own.
class AllLevels : public test::Match3Game, public testing::WithParamInterface<const char*> {};

// SOAK_MOVES=10000 plays longer: a million moves over all levels.
int GetMovesALevel() {
    const char* const moves = std::getenv("SOAK_MOVES");
    // Text that does not begin with a number counts as 0, and then the levels are set up but not
    // played.
    return moves ? std::atoi(moves) : 100;
}

TEST_P(AllLevels, BeginAtRestAndNoMoveBreaksThemOrGoesOnForEver) {
    const auto pool = game::RecipePoolCache::LoadFromPoolName(GetParam());
    ASSERT_TRUE(pool);
    for (int level = 0; level < int(pool->m_recipes.size()); ++level) {
        SCOPED_TRACE(fmt::format("level {}", level + 1));
        game::BoardGenerator generator;
        generator.SetRecipeGenerator(std::make_shared<game::PoolLevel>(pool, level));
        ASSERT_TRUE(generator.CompleteSetup());
        const int moves = GetMovesALevel();
        // Plays game after game, each with the next seed, until the level has had its moves. A
        // game gives at most 50, so the usual 100 take two games or more.
        for (int made = 0, seed = 0; made < moves; ++seed) {
            board = {};
            ASSERT_TRUE(game::BoardSetup::StartLevel(board, generator, seed));
            ASSERT_THAT(game::MatchList::BoardScan(board), testing::IsEmpty()) << "It begins with a match:\n" << GetBoard();
            game::BoardSimulator simulator(board);
            // A game also ends early when no move can be made; that is no failure as long as there
            // was at least one.
            while (simulator.GetMovesMade() < 50 && simulator.PlayRandomMove()) {
                // Reaching the limit means that a move set off a chain that did not come to rest.
                ASSERT_LT(simulator.GetSteps(), game::BoardSimulator::kMostSteps);
                // A fatal failure inside a called function returns only from that function. This
                // wrapper ends the test as well, so the game does not go on with a broken board.
                ASSERT_NO_FATAL_FAILURE(ExpectWholeBoard());
            }
            // Also keeps the loop finite: games without a move would never bring the count nearer
            // to its goal.
            ASSERT_GT(simulator.GetMovesMade(), 0);
            made += simulator.GetMovesMade();
        }
    }
}

// The last argument names each test after its pool in place of a number. Such names may hold only
// letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Pools, AllLevels,
                         testing::Values("Chapter1", "Chapter2", "Chapter3", "Chapter4", "Chapter5", "Chapter6", "Chapter7",
                                         "Chapter8", "Cup", "Trials"),
                         [](const auto& name) { return std::string(name.param); });

} // namespace
