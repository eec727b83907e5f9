// Shows one dance bucket below the board.
#pragma once
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"

namespace game {

class DanceBucketRenderer final : public engine::Component {
public:
    static void Describe(engine::Describer<DanceBucketRenderer>& type);

    // For tutorials that let it shine through the dimmed screen.
    engine::Ref<engine::Button> GetButton() const { return m_button; }
    engine::Ref<engine::Image> WaterMask() const { return m_waterMask; }
    engine::Ref<engine::Image> BucketBackBackground() const { return m_bucketBackBackground; }
    engine::Ref<engine::Image> BucketBoosterPanel() const { return m_bucketBoosterPanel; }

private:
    engine::Ref<engine::Button> m_button;
    engine::Ref<engine::Image> m_waterMask;
    engine::Ref<engine::Image> m_bucketBackBackground;
    engine::Ref<engine::Image> m_bucketBoosterPanel;
};

} // namespace game
