// Shows the particles of a ParticleSystem in space.
#pragma once
#include "engine/animation/ParticleSystem.h"
#include "engine/display/CanvasMesh.h"
#include "engine/display/MeshRenderer.h"

namespace engine {

// Beside the system, on an object without a rectangle. The pictures face the main camera. Without a material in the settings they
// cover what lies behind.
class ParticleRenderer final : public MeshRenderer {
public:
    static void Describe(Describer<ParticleRenderer>& type);

    size_t CountSharedBones() const override { return 0; } // its mesh is new in every frame
    void WhenCreated() override;
    void EachLateFrame() override;

private:
    Ref<ParticleSystem> m_system;
    CanvasMesh m_quads;
};

} // namespace engine
