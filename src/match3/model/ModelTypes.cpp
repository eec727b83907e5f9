/*
 * Registers the model's data tables with the engine, one RegisterTable call per type. The list is
 * written out by hand, so a new table type needs its own line here.
 */
#include "match3/model/ModelTypes.h"

#include "engine/data/Content.h"
#include "match3/model/BoardGeneratorData.h"
#include "match3/model/BoardLifeParameters.h"
#include "match3/model/MergeResults.h"
#include "match3/model/RecipePoolDatabase.h"
#include "match3/model/ReferenceTiles.h"

namespace game {

void RegisterMatch3ModelTypes() {
    engine::RegisterTable<ReferenceTiles>();
    engine::RegisterTable<MergeResults>();
    engine::RegisterTable<BoardLifeParameters>();
    engine::RegisterTable<ObjectiveTypes>();
    engine::RegisterTable<TileColourTags>();
    engine::RegisterTable<RecipePoolDatabase>();
}

} // namespace game
