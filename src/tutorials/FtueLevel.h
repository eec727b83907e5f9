// The level of the tutorial before the story. It belongs to no day of the diary, and nothing of it is kept.
#pragma once
#include "engine/core/Component.h"
#include "match3/levels/BoardGenerator.h"

namespace game {

// The first recipe of the pool that stands for chapter "0".
class FtueRecipeGenerator final : public BoardGenerator::RecipeGenerator {
public:
    BoardGenerator::GeneratorRecipe Recipe() override;
};

// In the level's scene: chooses what is played there, and the place for it.
class FtueLevel final : public engine::Component {
public:
    static void Describe(engine::Describer<FtueLevel>& type);
    void WhenCreated() override;

private:
    std::string m_environment;
};

} // namespace game
