// What is seen when a piece of the scenery gives way to another: the old one dissolves in white sparks, and sparks in white and
// colour lie over the new one.
#pragma once
#include "engine/animation/ParticleSystem.h"
#include "engine/data/Template.h"

namespace game {

class EnvironmentEffect final : public engine::Component {
public:
    static void Describe(engine::Describer<EnvironmentEffect>& type);

    // Fits the sparks to the shapes of both, of which either may be none. For an effect that is not active yet.
    void StartEffect(const engine::SceneObject* newObject, const engine::SceneObject* oldObject);

private:
    engine::Ref<engine::ParticleSystem> m_whiteIn;
    engine::Ref<engine::ParticleSystem> m_whiteOut;
    engine::Ref<engine::ParticleSystem> m_colourOut;
};

// On a place, for all of its sets.
class EnvironmentEffectSpawner final : public engine::Component {
public:
    static void Describe(engine::Describer<EnvironmentEffectSpawner>& type);

    void SpawnEffect(const engine::SceneObject* newObject, const engine::SceneObject* oldObject);

private:
    engine::Asset<engine::Template> m_effect;
    engine::Ref<EnvironmentEffect> m_latest;
};

} // namespace game
