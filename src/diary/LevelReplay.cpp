/*
 * Turns a recorded level back into play. Read parses the record and finds its recipe, Begin
 * restores the recorded conditions and starts the board, and each Next plays one action. They
 * belong in this order, since Begin and Next use the level that only a successful Read creates.
 */
#include "diary/LevelReplay.h"

#include "diary/StoryLevel.h"
#include "match3/levels/RecipePool.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/rules/BoardProperties.h"

#include <algorithm>

namespace game {

bool LevelReplay::Read(std::string_view code, LevelRecord::Error& error) {
    m_next = 0;
    if (!m_record.Read(code, error))
        return false;
    const auto pool = m_record.pool.empty() ? nullptr : RecipePoolCache::LoadFromPoolName(m_record.pool);
    if (!pool) {
        error = {0, "there is no such pool of levels"};
        return false;
    }
    const RecipePool::Recipe* const recipe = pool->FindRecipe(m_record.recipeSeed);
    if (!recipe) {
        // Points one character past the end of the pool's name: a name of 8 characters gives 9.
        error = {m_record.pool.size() + 1, "the pool has no recipe with that seed"};
        return false;
    }
    m_recipe = int(recipe - pool->m_recipes.data());
    m_level.emplace(pool, m_recipe);
    return true;
}

bool LevelReplay::Begin() {
    if (!m_level->Prepare({.ExtraMoves = m_record.extraMoves}))
        return false;
    // These values are static and live outside the level, so they must be in place before the
    // board starts below.
    BoardProperties::BonusTileColour = m_record.bonusTileColour;
    BoardProperties::BonusTileMaxCounter = m_record.bonusTileMaxCounter;
    BoardProperties::DressBoosterName = m_record.dressBooster;
    DynamicDifficulty::BestColour = m_record.bestColour;
    DynamicDifficulty::WornColour = m_record.wornColour;
    // The record tells which dance steps were used; the others may as well not have been learnt.
    const std::optional<StoryLevel> story = FindStoryLevel(m_record.pool, m_recipe);
    int learnt = 0;
    // The highest number used plus one: steps 0 and 2 give 3, and no use at all leaves 0.
    for (const LevelRecord::Action& action : m_record.actions)
        if (action.kind == LevelRecord::ActionKind::DressBooster)
            learnt = std::max(learnt, action.number + 1);
    LevelBuckets::NextSteps = {story ? story->steps.dance : DanceType::Any, learnt};
    if (!m_level->Begin(m_record.boardSeed, m_record.handicap))
        return false;
    m_level->GetDriver().PreventOutOfMoves(true); // what was given besides the level's own moves is not in the record
    return true;
}

bool LevelReplay::Next() {
    // A refused action leaves m_next where it was, so the replay doesn't count as complete.
    if (IsComplete() || !m_level->Play(m_record.actions[m_next]))
        return false;
    ++m_next;
    if (!m_level->IsWon())
        return true;
    m_level->PlayBonus();
    // Uses recorded after the win are stepped over, or the next call would try to play them on a
    // level already won.
    while (!IsComplete() && m_record.actions[m_next].kind == LevelRecord::ActionKind::DressBooster)
        ++m_next; // the full buckets have fired by themselves
    return true;
}

} // namespace game
