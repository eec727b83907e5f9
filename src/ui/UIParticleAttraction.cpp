/*
 * Moves the particles of a system towards a target each frame and ends those that have reached it.
 * EachFrame picks the system and finds the goal once; Attract then changes the place and the
 * remaining life of each particle.
 */
#include "ui/UIParticleAttraction.h"

#include "engine/animation/ParticleSystem.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"

#include <glm/geometric.hpp>

namespace game {

void UIParticleAttraction::Describe(engine::Describer<UIParticleAttraction>& type) {
    type.Base<Component>()
        .Field<&UIParticleAttraction::m_particleSystem>("m_particleSystem")
        .Field<&UIParticleAttraction::m_target>("m_target")
        .Field<&UIParticleAttraction::m_speed>("m_speed")
        .Field<&UIParticleAttraction::m_lerp>("m_lerp");
}

void UIParticleAttraction::EachFrame() {
    auto* const system = m_particleSystem ? m_particleSystem.Get() : GetComponent<engine::ParticleSystem>();
    if (!m_target || !system)
        return;
    const bool isLocal = system->GetSettings().space == engine::ParticleSettings::Space::Local;
    const engine::Vector3 place = m_target->GetPosition();
    // Local particles have their places relative to the system, so the goal must be brought into
    // the same space before the two are subtracted.
    const engine::Vector3 goal = isLocal ? system->GetTransform().InverseTransformPoint(place) : place;
    for (engine::Particle& particle : system->GetParticles())
        Attract(particle, goal);
}

// A particle that is still on its way lives on.
void UIParticleAttraction::Attract(engine::Particle& particle, engine::Vector3 goal) const {
    constexpr float kThere = 0.1f;
    const engine::Vector3 way = goal - particle.position;
    const float distance = glm::length(way);
    if (distance <= kThere) {
        particle.remaining = 0;
        return;
    }
    const float step = engine::Clock::GetDeltaTime() * m_speed;
    // At speed 5 and 0.02 seconds the step is 0.1. With m_lerp that covers about 9.5% of what is
    // left; otherwise it is 0.1 units, capped so that a particle can't shoot past the goal.
    particle.position += m_lerp ? way * (1 - std::exp(-step)) : way * std::min(step / distance, 1.f);
    particle.remaining = m_lerp ? distance * m_speed : distance / m_speed;
}

} // namespace game
