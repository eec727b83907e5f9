// Pigeons that take off one after the other, a while after the player has come.
#pragma once
#include "engine/animation/Animator.h"

#include <vector>

namespace game {

class PigeonFlock final : public engine::Component {
public:
    static void Describe(engine::Describer<PigeonFlock>& type);
    void WhenStarted() override;
    void EachFrame() override;

private:
    std::vector<engine::Ref<engine::Animator>> m_anims;
    float m_flyOffTime = 5; // seconds after the scene came, for the first one
    size_t m_flownCount = 0;
    double m_loadedAt = 0;
};

} // namespace game
