#include "match3/view/ViewTypes.h"

#include "match3/view/BoardRectTransformInput.h"
#include "match3/view/BoardRenderer.h"
#include "match3/view/BoardScenery.h"
#include "match3/view/FloatyScorePool.h"
#include "match3/view/FlyerManager.h"
#include "match3/view/ParticleEffectManager.h"

namespace game {

void RegisterMatch3ViewTypes() {
    engine::RegisterTypes<BoardRectTransformInput, BoardRenderer, BoardScenery, EdgingPanel, FloatyScoreLabel, FloatyScorePool,
                          FlyerManager, ParticleEffect, ParticleEffectManager, StencilRenderer, TileRenderer>();
}

} // namespace game
