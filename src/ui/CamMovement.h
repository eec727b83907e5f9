// For developers: a camera that flies through the place. One finger or the mouse turns it; two fingers, or the keys W, A, S, D, Q
// and E, move it.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

namespace game {

class CamMovement final : public engine::Component {
public:
    static void Describe(engine::Describer<CamMovement>& type);
    void EachFrame() override;

private:
    void Fly();

    engine::Ref<engine::Transform> m_target; // looked through from its front while nobody flies; may be none
    float m_speed = 4;                       // metres for a finger that crosses the screen
    float m_step = 0.2f;                     // and for a key
    engine::Vector2 m_lastPosition{0, 0};
    bool m_wasHeld = false;
};

// Moves the middle of the picture away from what the camera looks at: shadows and whatever else follows the view must bear it.
class OffsetCameraShadowTest final : public engine::Component {
public:
    static void Describe(engine::Describer<OffsetCameraShadowTest>& type);
    void EachLateFrame() override { Apply({m_horizontalOblique, m_verticalOblique}); }
    void WhenDisabled() override { Apply({0, 0}); }
    void Toggle() { SetEnabled(!IsEnabled()); }

private:
    void Apply(engine::Vector2 offset);

    float m_horizontalOblique = 0.5f;
    float m_verticalOblique = 0.25f;
};

} // namespace game
