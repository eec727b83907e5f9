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
    void StartEffect(engine::SceneObject* newObject, engine::SceneObject* oldObject);
    // For effects that make the change themselves: shows the new piece after that time and takes the old one away.
    engine::Routine EnableObject(float seconds);

private:
    engine::Ref<engine::SceneObject> m_newObject;
    engine::Ref<engine::SceneObject> m_oldObject;
    engine::Ref<engine::ParticleSystem> m_whiteIn;
    engine::Ref<engine::ParticleSystem> m_whiteOut;
    engine::Ref<engine::ParticleSystem> m_colourOut;
};

// On a place, for all of its sets.
class EnvironmentEffectSpawner final : public engine::Component {
public:
    static void Describe(engine::Describer<EnvironmentEffectSpawner>& type);

    void SpawnEffect(engine::SceneObject* newObject, engine::SceneObject* oldObject);

private:
    engine::Asset<engine::Template> m_effect;
    engine::Ref<EnvironmentEffect> m_latest;
};

} // namespace game
