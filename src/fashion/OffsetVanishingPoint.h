// Cameras whose lines don't meet in the middle of their picture.
#pragma once
#include "engine/core/Maths.h"

namespace engine {
class Transform;
}

namespace game {

struct OffsetVanishingPoint {
    // Looking up moves the point where lines meet down the screen. Only the height counts.
    static void SetVanishingPoint(engine::Transform& camera, engine::Vector2 offset);
    // A projection whose near side has these edges.
    static engine::Matrix4 PerspectiveOffCentre(float left, float right, float bottom, float top, float near, float far) {
        return glm::frustum(left, right, bottom, top, near, far);
    }
};

} // namespace game
