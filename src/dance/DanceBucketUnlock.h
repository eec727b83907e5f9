// Reveals a step that the player has just learnt: what it looks like and which pieces fill its bucket. Destroys itself.
#pragma once
#include "engine/canvas/Image.h"

namespace engine {
class Animator;
}

namespace game {

class DanceBucketRenderer;

class DanceBucketUnlock final : public engine::Component {
public:
    static void Describe(engine::Describer<DanceBucketUnlock>& type);

    void Setup(const DanceBucketRenderer& renderer);
    void EachLateFrame() override;

private:
    engine::Routine DestroyAfterAnimation();

    engine::Ref<engine::Image> m_bannerImage;
    engine::Ref<engine::Image> m_danceMoveImage;
    engine::Ref<engine::Image> m_tileImage;
    engine::Ref<engine::Animator> m_animator;
    float m_wayToBucket = 0; // of the step's picture; the animation sends it there at the end

    engine::Ref<engine::RectTransform> m_bucket;
    engine::Vector3 m_home{0, 0, 0};
};

} // namespace game
