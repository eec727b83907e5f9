// Particles in the UI.
#pragma once
#include "engine/animation/ParticleSystem.h"
#include "engine/canvas/Graphic.h"

namespace engine {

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
