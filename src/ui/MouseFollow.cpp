/*
 * Moves its object towards the point under the pointer, at a set distance from the camera.
 * WhenEnabled settles which camera to use and fits the texture to the screen; after that EachFrame
 * covers part of the remaining way, and does nothing without a camera.
 */
#include "ui/MouseFollow.h"

#include "engine/canvas/Input.h"
#include "engine/core/Clock.h"
#include "engine/core/Transform.h"
#include "engine/display/RenderTexture.h"
#include "engine/display/Screen.h"

namespace game {

void MouseFollow::Describe(engine::Describer<MouseFollow>& type) {
    type.Base<Component>()
        .Field<&MouseFollow::m_speed>("m_speed")
        .Field<&MouseFollow::m_distanceFromCamera>("m_distanceFromCamera")
        .Field<&MouseFollow::m_ignoreTimeScale>("m_ignoreTimeScale")
        .Field<&MouseFollow::m_camera>("m_camera")
        .Field<&MouseFollow::m_renderTexture>("m_renderTexture");
}

void MouseFollow::WhenEnabled() {
    if (!m_camera)
        m_camera = engine::Camera::GetMain();
    if (auto* const texture = dynamic_cast<engine::RenderTexture*>(m_renderTexture.Get()))
        texture->SetSize(int(engine::Screen::GetSize().x), int(engine::Screen::GetSize().y));
}

void MouseFollow::EachFrame() {
    if (!m_camera)
        return;
    const engine::Vector3 goal = m_camera->ScreenToWorld({engine::Input::GetPosition(), m_distanceFromCamera});
    const float seconds = m_ignoreTimeScale ? engine::Clock::GetUnscaledDeltaTime() : engine::Clock::GetDeltaTime();
    // The exponential makes the pace independent of the frame rate: at speed 15 a frame of 1/60 s
    // covers 1 - exp(-0.25), about 22% of what remains.
    GetTransform().SetPosition(engine::Lerp(GetTransform().GetPosition(), goal, 1 - std::exp(-seconds * m_speed)));
}

} // namespace game
