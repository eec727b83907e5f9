// The levels of a pool one after the other, for tools and tests.
#pragma once
#include "match3/levels/BoardGenerator.h"

namespace game {

class PoolLevel final : public BoardGenerator::RecipeGenerator {
public:
    // The first of them may be one of the story.
    PoolLevel(std::shared_ptr<const RecipePool> pool, int index, std::shared_ptr<const DiaryLevelInfo> story = nullptr) {
        m_request.m_recipePool = std::move(pool);
        m_request.m_diaryLevel = std::move(story);
        m_request.m_boardIndexTotal = m_request.m_boardIndexWithinPool = index;
    }

    BoardGenerator::GeneratorRecipe Recipe() override { return m_request; }
    void Next() override {
        m_request.m_boardIndexTotal = ++m_request.m_boardIndexWithinPool;
        m_request.m_diaryLevel = nullptr;
    }

private:
    BoardGenerator::GeneratorRecipe m_request;
};

} // namespace game
