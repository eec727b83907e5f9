// Pulls particles towards something in the UI, where they end.
#pragma once
#include "engine/core/Component.h"

namespace engine {
class ParticleSystem;
struct Particle;
} // namespace engine

namespace game {

class UIParticleAttraction final : public engine::Component {
public:
    static void Describe(engine::Describer<UIParticleAttraction>& type);
    void EachFrame() override;

private:
    void Attract(engine::Particle& particle, engine::Vector3 goal) const;

    engine::Ref<engine::ParticleSystem> m_particleSystem; // the one beside it unless set
    engine::Ref<engine::RectTransform> m_target;
    float m_speed = 5;
    bool m_lerp = true; // slower and slower; else always as fast
};

} // namespace game
