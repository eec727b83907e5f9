/*
 * Checks how a cup's level follows from its definition, level index and seed: the board, the
 * moves, the colours and the points. Make puts these three into a leaderboard, sets up the
 * generator with it and returns a copy of the recipe, while the goals are read from the generator
 * afterwards. Equal input must give equal levels, since the players of a group compete on them.
 */
#include "backend/Leaderboard.h"
#include "engine/display/Sprite.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/LevelTypes.h"
#include "support/TestGame.h"
#include "tournaments/level/RecipeGeneratorImpl.h"
#include "tournaments/level/TournamentObjectiveSet.h"

#include <gmock/gmock.h>
#include <set>

using game::Leaderboard;
using game::RecipeGeneratorImpl;
using testing::ElementsAre;

namespace {

// The rules need no pictures.
std::shared_ptr<void> LoadNoSprite(std::string_view) {
    return std::make_shared<engine::Sprite>();
}

class CupLevel : public test::Game {
protected:
    // The tests rely on these values: 21 to 23 moves, and one list of allowed colours for each of
    // the first four places, where an empty list allows any.
    CupLevel() {
        engine::SetAssetLoader<engine::Sprite>(&LoadNoSprite);
        game::RegisterLevelTypes();
        game::BoardGeneratorData::Load();
        definition.RecipePool = "Cup";
        definition.MinMoves = 21;
        definition.MaxMoves = 23;
        definition.Objectives = {{"T3", 10}, {"red", 5}, {"BK", 1}};
        definition.Colours = {{"red", 1}, {"red,blue", 2}, {"", 1}, {"nothing,red,blue", 1}};
    }

    game::BoardGenerator::GeneratorRecipe Make(int levelIndex, int seed = 42) {
        Leaderboard leaderboard;
        leaderboard.Definition = std::make_shared<game::DownloadedTournamentDefinition>(definition);
        leaderboard.LevelIndex = levelIndex;
        leaderboard.ObjectivesSeed = seed;
        generator.Setup(leaderboard);
        return generator.Recipe();
    }

    game::DownloadedTournamentDefinition definition;
    RecipeGeneratorImpl generator;
};

TEST_F(CupLevel, GoesThroughThePoolBeforeABoardComesAgain) {
    const int boards = int(Make(0).m_recipePool->m_recipes.size());
    // Each round takes as many levels as the pool has boards. If the set ends up just as large, no
    // board came twice within the round; the second round begins where the first ended.
    for (const int round : {0, 1}) {
        std::set<int> seen;
        for (int level = 0; level < boards; ++level) {
            const auto recipe = Make(round * boards + level);
            seen.insert(recipe.m_boardIndexWithinPool);
            EXPECT_GE(recipe.m_tournamentThresholdNumMoves, 21);
            EXPECT_LE(recipe.m_tournamentThresholdNumMoves, 23);
        }
        EXPECT_EQ(int(seen.size()), boards);
    }
}

TEST_F(CupLevel, IsTheSameForEverybody) {
    const auto first = Make(5);
    const auto second = Make(5);
    EXPECT_EQ(first.m_boardIndexWithinPool, second.m_boardIndexWithinPool);
    EXPECT_EQ(first.m_tournamentThresholdNumMoves, second.m_tournamentThresholdNumMoves);
    for (size_t i = 0; i < first.m_colourDistribution.size(); ++i)
        EXPECT_EQ(first.m_colourDistribution[i].m_colour, second.m_colourDistribution[i].m_colour);
    game::BoardGenerator level;
    // The level gets a copy of the generator that Make has set up, and must arrive at the same
    // number of moves as the recipe.
    level.SetRecipeGenerator(std::make_shared<RecipeGeneratorImpl>(generator));
    EXPECT_TRUE(level.CompleteSetup());
    EXPECT_EQ(level.ObjectiveSet->GetNoofMoves(), first.m_tournamentThresholdNumMoves);
    EXPECT_TRUE(level.TournamentMultiplierThresholds);
}

// Players of one group may have different versions of the game: these numbers may never change.
TEST_F(CupLevel, FollowsFromTheSeedForGood) {
    // Checked first, because a pool of another size would change which board a seed leads to.
    ASSERT_EQ(Make(0).m_recipePool->m_recipes.size(), 32u);
    struct Case {
        int level, seed, board, moves;
    };
    // Level 37 is the sixth of the second round, as level 5 is of the first, yet it has board 27
    // and not 9: each round has its own order. A negative seed is valid too.
    for (const Case& each : {Case{5, 42, 9, 21}, {37, 42, 27, 21}, {0, -7, 12, 23}}) {
        const auto recipe = Make(each.level, each.seed);
        EXPECT_EQ(recipe.m_boardIndexWithinPool, each.board) << each.seed << " " << each.level;
        EXPECT_EQ(recipe.m_tournamentThresholdNumMoves, each.moves) << each.seed << " " << each.level;
    }
}

TEST_F(CupLevel, HasTheColoursOfItsDefinition) {
    const engine::Asset<game::TileColourTags> tags("TileColourTags");
    const auto red = tags->GetColourBoosterColour(std::string_view("red"));
    const auto blue = tags->GetColourBoosterColour(std::string_view("blue"));
    // Colours are given out from the first place on, and none twice while there is a choice. Red
    // goes first, so "red,blue" leaves blue, and the empty list must avoid both. Many seeds show
    // that this doesn't hang on chance.
    for (int seed = 0; seed < 20; ++seed) {
        const auto colours = Make(0, seed).m_colourDistribution;
        EXPECT_EQ(colours[0].m_colour, red);
        EXPECT_EQ(colours[1].m_colour, blue) << "red is taken";
        EXPECT_TRUE(colours[2].m_colour != red && colours[2].m_colour != blue);
        EXPECT_NE(colours[3].m_colour, game::TileColourNone) << "all it may be is taken: any will do";
    }
}

TEST_F(CupLevel, GivesPointsForPieces) {
    // Called for what it sets up in the generator; the recipe itself isn't needed.
    Make(0);
    const auto& objectives = generator.GetObjectiveSet()->Objectives;
    EXPECT_EQ(objectives[0].m_objectiveType, "T3");
    EXPECT_EQ(objectives[0].m_points, 10);
    EXPECT_EQ(objectives[1].m_objectiveType.front(), 'T') << "a colour's tag stands for its type";
    EXPECT_EQ(generator.GetObjectiveSet()->GetDressBoosters().size(), 2u);
}

TEST_F(CupLevel, ThatNobodyDescribesIsNone) {
    // A leaderboard without a definition must give an empty recipe and no goals, and must not
    // fail.
    generator.Setup(Leaderboard());
    EXPECT_FALSE(generator.Recipe().m_recipePool);
    EXPECT_TRUE(generator.GetObjectiveSet()->Objectives.empty());
    // An index near the upper end of int gets no moves at all, although the definition asks for at
    // least 21.
    EXPECT_EQ(Make(2000000000).m_tournamentThresholdNumMoves, 0);
}

} // namespace
