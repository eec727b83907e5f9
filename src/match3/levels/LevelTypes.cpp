/*
 * Registers the tables that level code later asks for as assets. It has to run before
 * BoardGeneratorData::Load and BoardSetup::StartLevel, which fetch some of them by name.
 */
#include "match3/levels/LevelTypes.h"

#include "engine/data/Content.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/RecipePoolDatabase.h"
#include "match3/rules/BoardLifeParameters.h"
#include "match3/rules/MergeResults.h"
#include "match3/rules/ReferenceTiles.h"

namespace game {

void RegisterLevelTypes() {
    engine::RegisterTable<ReferenceTiles>();
    engine::RegisterTable<MergeResults>();
    engine::RegisterTable<BoardLifeParameters>();
    engine::RegisterTable<ObjectiveTypes>();
    engine::RegisterTable<TileColourTags>();
    engine::RegisterTable<RecipePoolDatabase>();
}

} // namespace game
