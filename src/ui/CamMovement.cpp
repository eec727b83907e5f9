/*
 * Steers a camera by hand or lets it follow a target, and, in a second component, shifts a
 * camera's offset for as long as that component is enabled. While nothing is held, the pose is
 * copied from the target each frame, so with a target the keys count only during a hold.
 */
#include "ui/CamMovement.h"

#include "engine/canvas/Input.h"
#include "engine/core/Transform.h"
#include "engine/display/Camera.h"
#include "engine/display/Screen.h"

#include <glm/gtc/quaternion.hpp>

namespace game {

using engine::Input;
using engine::Vector3;

void CamMovement::Describe(engine::Describer<CamMovement>& type) {
    type.Base<Component>()
        .Field<&CamMovement::m_target>("m_target")
        .Field<&CamMovement::m_speed>("m_speed")
        .Field<&CamMovement::m_step>("m_step");
}

void CamMovement::EachFrame() {
    if (m_target && !Input::IsHeld()) {
        GetTransform().SetPosition(m_target->GetPosition());
        // Half a turn about the vertical axis makes it look against the target's forward
        // direction.
        GetTransform().SetRotation(m_target->GetRotation() * glm::angleAxis(engine::DegreesToRadians(180), Vector3(0, 1, 0)));
    } else {
        Fly();
    }
    // Noted after Fly, which compares against the frame before.
    m_wasHeld = Input::IsHeld();
    m_lastPosition = Input::GetPosition();
}

void CamMovement::Fly() {
    constexpr float kDegrees = 120; // for a finger that crosses the screen
    constexpr std::pair<char, Vector3> kKeys[] = {{'W', {0, 0, 1}},  {'S', {0, 0, -1}}, {'A', {1, 0, 0}},
                                                  {'D', {-1, 0, 0}}, {'E', {0, 1, 0}},  {'Q', {0, -1, 0}}};
    engine::Transform& transform = GetTransform();
    Vector3 way(0, 0, 0);
    for (const auto& [key, direction] : kKeys)
        if (Input::WasKeyPressed(engine::KeyOf(key)))
            way += direction * m_step;
    // The first frame of a hold is left out, as a finger may land far from the last position and
    // the view would jump.
    if (m_wasHeld && Input::IsHeld()) {
        const engine::Vector2 drag = (Input::GetPosition() - m_lastPosition) / engine::Screen::GetSize();
        const Vector3 angles = transform.GetLocalAngles();
        if (Input::GetTouchCount() > 1)
            way += Vector3(drag.x, 0, drag.y) * m_speed;
        else
            transform.SetLocalAngles({angles.x + drag.y * kDegrees, angles.y + drag.x * kDegrees, 0});
    }
    // The way is in the camera's own axes and is rotated into the world here.
    if (way != Vector3(0, 0, 0))
        transform.SetPosition(transform.GetPosition() + transform.GetRotation() * way);
}

void OffsetCameraShadowTest::Describe(engine::Describer<OffsetCameraShadowTest>& type) {
    type.Base<Component>()
        .Field<&OffsetCameraShadowTest::m_horizontalOblique>("m_horizontalOblique")
        .Field<&OffsetCameraShadowTest::m_verticalOblique>("m_verticalOblique")
        .Action("Toggle", &OffsetCameraShadowTest::Toggle);
}

void OffsetCameraShadowTest::Apply(engine::Vector2 offset) {
    if (auto* const camera = GetComponent<engine::Camera>())
        camera->offset = offset;
}

} // namespace game
