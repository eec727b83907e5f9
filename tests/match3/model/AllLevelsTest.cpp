// Random play on every level that the game has.
#include "TextBoard.h"
#include "match3/model/BoardSetup.h"
#include "match3/model/BoardSimulator.h"
#include "match3/model/PoolLevel.h"

#include <cstdlib>
#include <fmt/format.h>

namespace {

class AllLevels : public test::Match3Game, public testing::WithParamInterface<const char*> {};

// SOAK_MOVES=10000 plays longer: a million moves over all levels.
int GetMovesALevel() {
    const char* const moves = std::getenv("SOAK_MOVES");
    return moves ? std::atoi(moves) : 100;
}

TEST_P(AllLevels, NoMoveBreaksTheBoardOrGoesOnForEver) {
    const auto pool = game::RecipePoolCache::LoadFromPoolName(GetParam());
    ASSERT_TRUE(pool);
    for (int level = 0; level < int(pool->m_recipes.size()); ++level) {
        SCOPED_TRACE(fmt::format("level {}", level + 1));
        game::BoardGenerator generator;
        // One generator serves all boards of the level; only the seed changes between them.
        generator.SetRecipeGenerator(std::make_shared<game::PoolLevel>(pool, level));
        ASSERT_TRUE(generator.CompleteSetup());
        const int moves = GetMovesALevel();
        // A board is left after 50 moves or when no move is possible, and the next seed deals a
        // new one. So 100 moves need at least two boards.
        for (int made = 0, seed = 0; made < moves; ++seed) {
            board = {};
            ASSERT_TRUE(game::BoardSetup::StartLevel(board, generator, seed));
            game::BoardSimulator simulator(board);
            while (simulator.GetMovesMade() < 50 && simulator.PlayRandomMove()) {
                // A cascade that never comes to rest would run into this limit of steps.
                ASSERT_LT(simulator.GetSteps(), game::BoardSimulator::kMostSteps);
                ASSERT_NO_FATAL_FAILURE(ExpectWholeBoard());
            }
            // A board without a single move would add nothing to made, and the loop would never
            // end.
            ASSERT_GT(simulator.GetMovesMade(), 0);
            made += simulator.GetMovesMade();
        }
    }
}

// The name is both the pool to load and the suffix of the test, so it may hold only letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(Pools, AllLevels, testing::Values("Chapter1", "Chapter2", "Chapter3", "Chapter4", "Cup", "Trials"),
                         [](const auto& name) { return std::string(name.param); });

} // namespace
