// A background that shifts as the phone is tilted, so that what lies on it seems to lie in front.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

namespace game {

// It moves by up to 1 in each direction: how far that is, the scale of the object above it says.
class BackgroundController final : public engine::Component {
public:
    static void Describe(engine::Describer<BackgroundController>& type);
    void EachFrame() override;
    void WhenDisabled() override;

private:
    float m_smoothTime = 0.2f; // seconds
    engine::Vector2 m_velocity{0, 0};
};

} // namespace game
