/*
 * Dresses the change of a piece of scenery in sparks shaped like the pieces. The spawner keeps one
 * effect at a time: it makes a copy from the template, lets StartEffect gather the triangles of
 * both pieces and fit three particle systems to them, and only then activates it. EnableObject, a
 * routine that is started by name, can make the change itself after a delay.
 */
#include "dance/EnvironmentEffect.h"

#include "engine/core/Transform.h"
#include "engine/display/MeshRenderer.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_inverse.hpp>

namespace game {

using engine::Vector3;

namespace {

// The triangles of all that the object shows, in the space of another.
std::vector<Vector3> CollectSurface(const engine::SceneObject& object, const engine::Transform& space) {
    std::vector<Vector3> corners;
    // Corners go from the renderer's space to the world and from there into that of the effect, so
    // the pieces may have other parents, turns and scales.
    const engine::Matrix4 fromWorld = glm::affineInverse(space.GetWorldMatrix());
    for (const engine::MeshRenderer* const renderer : object.GetComponentsInChildren<engine::MeshRenderer>(true)) {
        if (!renderer->GetMesh())
            continue;
        const engine::Matrix4 toSpace = fromWorld * renderer->GetTransform().GetWorldMatrix();
        for (const std::vector<uint32_t>& triangles : renderer->GetMesh()->parts)
            for (const uint32_t vertex : triangles)
                corners.emplace_back(toSpace * engine::Vector4(renderer->GetMesh()->positions[vertex], 1));
    }
    return corners;
}

// Bursts are as dense on small things as on large ones: their numbers are for one metre across.
void Fit(engine::ParticleSystem* system, const std::vector<Vector3>& surface) {
    if (!system || surface.empty())
        return;
    Vector3 low = surface.front(), high = low;
    for (const Vector3& corner : surface) {
        low = glm::min(low, corner);
        high = glm::max(high, corner);
    }
    if (std::vector<engine::ParticleBurst>& bursts = system->GetSettings().bursts; !bursts.empty())
        bursts.front().count = int(float(bursts.front().count) * glm::distance(low, high));
    system->SetSurface(surface);
}

} // namespace

void EnvironmentEffect::Describe(engine::Describer<EnvironmentEffect>& type) {
    type.Base<Component>()
        .Field<&EnvironmentEffect::m_whiteIn>("m_whiteIn")
        .Field<&EnvironmentEffect::m_whiteOut>("m_whiteOut")
        .Field<&EnvironmentEffect::m_colourOut>("m_colourOut")
        .Action("EnableObject", &EnvironmentEffect::EnableObject);
}

void EnvironmentEffect::StartEffect(engine::SceneObject* newObject, engine::SceneObject* oldObject) {
    m_newObject = newObject;
    m_oldObject = oldObject;
    if (!newObject)
        return;
    const std::vector<Vector3> surface = CollectSurface(*newObject, GetTransform());
    const std::vector<Vector3> before = oldObject ? CollectSurface(*oldObject, GetTransform()) : std::vector<Vector3>();
    // With no old piece, or one without a mesh, the first sparks take the shape of the new one.
    Fit(m_whiteIn.Get(), before.empty() ? surface : before);
    Fit(m_whiteOut.Get(), surface);
    Fit(m_colourOut.Get(), surface);
}

engine::Routine EnvironmentEffect::EnableObject(float seconds) {
    co_yield engine::Seconds(seconds);
    // Both changes come in the same step, with no yield between them, so there is no frame in
    // which the place is empty.
    if (m_newObject)
        m_newObject->SetActive(true);
    if (m_oldObject)
        m_oldObject->SetActive(false);
    m_oldObject = nullptr;
}

void EnvironmentEffectSpawner::Describe(engine::Describer<EnvironmentEffectSpawner>& type) {
    type.Base<Component>().Field<&EnvironmentEffectSpawner::m_effect>("m_effect");
}

// It lies on the place, as new pieces are hidden at first and grow.
void EnvironmentEffectSpawner::SpawnEffect(engine::SceneObject* newObject, engine::SceneObject* oldObject) {
    if ((!newObject && !oldObject) || !m_effect)
        return;
    if (m_latest)
        engine::Destroy(&m_latest->GetObject());
    m_latest = &m_effect->InstantiateAs<EnvironmentEffect>(&GetObject());
    m_latest->StartEffect(newObject, oldObject);
    // Last, so that the systems begin with the fitted surfaces and counts.
    m_latest->GetObject().SetActive(true);
}

} // namespace game
