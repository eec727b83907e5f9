/*
 * Tells the engine about the match-3 view types, so that scene data can refer to them. One call
 * registers BoardShakeData as a table and the remaining types as a group; nothing is kept here
 * between calls.
 */
#include "match3/view/ViewTypes.h"

#include "engine/data/Content.h"
#include "match3/view/BoardRectTransformInput.h"
#include "match3/view/BoardRenderer.h"
#include "match3/view/BoardScenery.h"
#include "match3/view/BoardShake.h"
#include "match3/view/FloatyScorePool.h"
#include "match3/view/FlyerManager.h"
#include "match3/view/Match3Audio.h"
#include "match3/view/Match3ScoreBarRenderer.h"
#include "match3/view/ObjectivePanel.h"
#include "match3/view/ObjectivePanelAnimation.h"
#include "match3/view/ObjectiveRenderer.h"
#include "match3/view/ObjectivesHud.h"
#include "match3/view/ParticleEffectManager.h"
#include "match3/view/StageCamera.h"
#include "match3/view/StarObjectiveRenderer.h"

namespace game {

void RegisterMatch3ViewTypes() {
    engine::RegisterTable<BoardShakeData>();
    // EdgingPanel, FloatyScoreLabel, ParticleEffect, StencilRenderer and TileRenderer have no
    // include of their own name above: they come in through the other headers, so an include that
    // looks spare may still be needed.
    engine::RegisterTypes<BoardRectTransformInput, BoardRenderer, BoardScenery, BoardShake, EdgingPanel, FloatyScoreLabel,
                          FloatyScorePool, FlyerManager, Match3Audio, Match3ScoreBarRenderer, ObjectivePanel,
                          ObjectivePanelAnimation, ObjectiveRenderer, ObjectivesHud, ParticleEffect, ParticleEffectManager,
                          StageCamera, StarObjectiveRenderer, StencilRenderer, TileRenderer>();
}

} // namespace game
