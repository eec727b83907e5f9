// Particles in the UI.
#pragma once
#include "engine/animation/ParticleSystem.h"
#include "engine/canvas/Graphic.h"

namespace engine {

// Adds a square for each particle. The matrix leads from the particles' space to the mesh's, where the two directions are the
// picture's.
void AddParticles(const ParticleSystem& system, const Matrix4& toMesh, Vector3 right, Vector3 up, const Colour& tint,
                  CanvasMesh& mesh);

// Shows the particle system of its object.
class ParticleGraphic : public Graphic {
public:
    static void Describe(Describer<ParticleGraphic>& type);
    void WhenCreated() override;
    void EachLateFrame() override;

protected:
    void Build(CanvasMesh& mesh) override;

private:
    Ref<ParticleSystem> m_system;
    bool m_wasVisible = false;
};

} // namespace engine
