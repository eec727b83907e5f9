// The board of a cup. Everybody in a group of players gets the same one: it follows from two numbers that the backend sends.
#pragma once
#include "match3/levels/BoardGenerator.h"

namespace game {

struct Leaderboard;
class TournamentObjectiveSet;

class RecipeGeneratorImpl final : public BoardGenerator::RecipeGenerator {
public:
    // Anew before each use. Without a definition there is no board.
    void Setup(const Leaderboard& leaderboard);

    BoardGenerator::GeneratorRecipe Recipe() override { return m_recipe; }
    const std::shared_ptr<const TournamentObjectiveSet>& GetObjectiveSet() const { return m_objectiveSet; }

private:
    // The moves of the level.
    int ChooseBoard(SeededRandom& random, const Leaderboard& leaderboard);

    BoardGenerator::GeneratorRecipe m_recipe;
    std::shared_ptr<const TournamentObjectiveSet> m_objectiveSet;
};

} // namespace game
