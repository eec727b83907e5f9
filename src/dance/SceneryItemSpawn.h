// A piece of a place that grows out of a cloud of sparks.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/core/Component.h"

namespace game {

class SceneryItemSpawn final : public engine::Component {
public:
    static void Describe(engine::Describer<SceneryItemSpawn>& type);
    void WhenStarted() override;
    void EachFrame() override;

    // Shows it from the beginning. So does the key N.
    void SpawnScenery();

private:
    engine::Ref<engine::Transform> m_sceneryItem;
    engine::Ref<engine::SceneObject> m_particleSystem;
    float m_spawnDuration = 1;
    float m_spawnDelay = 0; // after the sparks
    engine::AnimationCurve m_spawnAnimScaleY = engine::AnimationCurve::FromTo(0, 0, 1, 1);
    engine::AnimationCurve m_spawnAnimScaleXZ = engine::AnimationCurve::FromTo(0, 0, 1, 1);

    bool m_isSpawning = false;
    float m_timer = 0;
};

} // namespace game
