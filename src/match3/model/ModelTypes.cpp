#include "match3/model/ModelTypes.h"

#include "engine/data/Content.h"
#include "match3/model/BoardLifeParameters.h"
#include "match3/model/MergeResults.h"
#include "match3/model/ReferenceTiles.h"

namespace game {

void RegisterMatch3ModelTypes() {
    engine::SetAssetLoader<ReferenceTiles>(&engine::LoadContent<ReferenceTiles, "data">);
    engine::SetAssetLoader<MergeResults>(&engine::LoadContent<MergeResults, "data">);
    engine::SetAssetLoader<BoardLifeParameters>(&engine::LoadContent<BoardLifeParameters, "data">);
}

} // namespace game
