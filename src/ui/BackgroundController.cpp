/*
 * Lets the object glide towards the reading of the accelerometer, which serves directly as its
 * local position.
 */
#include "ui/BackgroundController.h"

#include "engine/core/Clock.h"
#include "engine/core/Transform.h"
#include "engine/display/Accelerometer.h"

namespace game {

void BackgroundController::Describe(engine::Describer<BackgroundController>& type) {
    type.Base<Component>().Field<&BackgroundController::m_smoothTime>("m_smoothTime");
}

void BackgroundController::EachFrame() {
    const engine::Vector3 fall = engine::Accelerometer::Read(), place = GetTransform().GetLocalPosition();
    const float seconds = engine::Clock::GetDeltaTime();
    // Each axis keeps its own speed in m_velocity from frame to frame, which makes the movement
    // smooth; depth is held at 0.
    const engine::Vector3 next(engine::SmoothDamp(place.x, fall.x, m_velocity.x, m_smoothTime, seconds),
                               engine::SmoothDamp(place.y, fall.y, m_velocity.y, m_smoothTime, seconds), 0);
    // A background at rest isn't moved, which spares the transform a needless change.
    if (next != place)
        GetTransform().SetLocalPosition(next);
}

void BackgroundController::WhenDisabled() {
    engine::Accelerometer::Rest();
}

} // namespace game
