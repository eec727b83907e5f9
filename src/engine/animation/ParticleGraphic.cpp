/*
 * Draws the particle system of its object into a canvas. It looks the system up once when created,
 * marks itself changed late in the frame while there are particles, and Build passes them to
 * AddParticles.
 */
#include "engine/animation/ParticleGraphic.h"

#include "engine/animation/ParticleMesh.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Material.h"

#include <glm/gtc/matrix_inverse.hpp>

namespace engine {

void ParticleGraphic::Describe(Describer<ParticleGraphic>& type) {
    type.Base<Graphic>();
}

void ParticleGraphic::WhenCreated() {
    SetTakesPointer(false);
    m_system = GetComponent<ParticleSystem>();
    if (m_system && !GetMaterial())
        SetMaterial(m_system->GetSettings().material);
}

void ParticleGraphic::EachLateFrame() {
    const bool isVisible = m_system && !m_system->GetParticles().empty();
    // Marked once more after the last particle has gone, or its picture would stay.
    if (isVisible || m_wasVisible)
        MarkChanged();
    m_wasVisible = isVisible;
}

void ParticleGraphic::Build(CanvasMesh& mesh) {
    if (!m_system || m_system->GetParticles().empty())
        return;
    const bool isLocal = m_system->GetSettings().space == ParticleSettings::Space::Local;
    // Particles in world space have to be brought back into the object's own.
    const Matrix4 toMesh = isLocal ? Matrix4(1) : glm::affineInverse(GetTransform().GetWorldMatrix());
    AddParticles(*m_system, toMesh, {1, 0, 0}, {0, 1, 0}, GetColour(), mesh);
}

} // namespace engine
