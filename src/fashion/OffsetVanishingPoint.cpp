/*
 * Turns a camera about its own x axis by the difference between its pitch and one that the
 * offset's height asks for.
 */
#include "fashion/OffsetVanishingPoint.h"

#include "engine/core/Transform.h"

#include <algorithm>
#include <glm/gtc/quaternion.hpp>

namespace game {

void OffsetVanishingPoint::SetVanishingPoint(engine::Transform& camera, engine::Vector2 offset) {
    constexpr float kDegreesPerOffset = -30;
    const engine::Vector3 forward = camera.GetForward();
    // Rounding can push forward.y just past 1, where asin has no result.
    const float pitch = -engine::RadiansToDegrees(std::asin(std::clamp(forward.y, -1.f, 1.f)));
    // For a level camera and a height of 0.5 this is -15 degrees.
    const float turn = engine::DegreesToRadians(kDegreesPerOffset * offset.y - pitch);
    camera.SetLocalRotation(camera.GetLocalRotation() * glm::angleAxis(turn, engine::Vector3(1, 0, 0)));
}

} // namespace game
