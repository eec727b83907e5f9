/*
 * Recomputes camera and canvas shapes late in each frame, so changes of the screen or of the view
 * are followed without any notice. One component derives the field of view from a plane, one sets
 * the aspect, and one goes the other way and derives a canvas size from a field of view. The last
 * one instead rests its camera between two messages.
 */
#include "ui/CameraFitters.h"

#include "engine/core/RectTransform.h"
#include "engine/display/Screen.h"
#include "framework/InstantMessageSystem.h"
#include "ui/RenderTextureController.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Bind;
using engine::Vector2;

void CameraViewAdjust::Describe(engine::Describer<CameraViewAdjust>& type) {
    type.Base<Component>()
        .Field<&CameraViewAdjust::m_minFieldOfView>("m_minFieldOfView")
        .Field<&CameraViewAdjust::m_maxFieldOfView>("m_maxFieldOfView")
        .Field<&CameraViewAdjust::m_planeDistance>("m_planeDistance")
        .Field<&CameraViewAdjust::m_planeWidth>("m_planeWidth")
        .Field<&CameraViewAdjust::m_planeHeight>("m_planeHeight")
        .Field<&CameraViewAdjust::m_dontShowOutsidePlane>("m_dontShowOutsidePlane");
}

void CameraViewAdjust::EachLateFrame() {
    auto* const camera = GetComponent<engine::Camera>();
    if (!camera || m_planeDistance <= 0)
        return;
    // The height seen when the plane's width just fits. The larger of the two heights shows the
    // whole plane, the smaller shows nothing beside it: a plane 2 wide and 1.5 high at an aspect
    // of 2 gives 1.5 or 1.
    const float heightForWidth = m_planeWidth / camera->GetAspect();
    const float height =
        m_dontShowOutsidePlane ? std::min(m_planeHeight, heightForWidth) : std::max(m_planeHeight, heightForWidth);
    // Half the height over the distance is the tangent of half the angle, so a height of 2 at
    // distance 1 gives 90 degrees. The limits below win over the fit.
    const float angle = engine::RadiansToDegrees(2 * std::atan(height / 2 / m_planeDistance));
    camera->SetFieldOfView(std::clamp(angle, m_minFieldOfView, m_maxFieldOfView));
}

void CameraAspectRatio::Describe(engine::Describer<CameraAspectRatio>& type) {
    type.Base<Component>().Field<&CameraAspectRatio::m_aspect>("m_aspect").Field<&CameraAspectRatio::m_mode>("m_mode");
}

void CameraAspectRatio::EachLateFrame() {
    const Vector2 screen = engine::Screen::GetSize();
    // In Screen mode an m_aspect of 1 on 1920 by 1080 gives about 1.78.
    if (auto* const camera = GetComponent<engine::Camera>())
        camera->SetAspect(m_mode == Mode::Fixed ? m_aspect : m_aspect * screen.x / screen.y);
}

void CanvasScaleFromCamera::Describe(engine::Describer<CanvasScaleFromCamera>& type) {
    type.Base<Component>()
        .NeedsRect()
        .Field<&CanvasScaleFromCamera::m_planeDistance>("m_planeDistance")
        .Field<&CanvasScaleFromCamera::m_camera>("m_camera")
        .Field<&CanvasScaleFromCamera::m_maxWidth>("m_maxWidth")
        .Field<&CanvasScaleFromCamera::m_maxHeight>("m_maxHeight")
        .Field<&CanvasScaleFromCamera::m_renderTextureController>("m_renderTextureController");
}

void CanvasScaleFromCamera::EachLateFrame() {
    const engine::Camera* const camera = m_camera.Get();
    if (!camera)
        return;
    // The reverse of the sum in CameraViewAdjust: 90 degrees at distance 1 gives 2.
    const float height = 2 * m_planeDistance * std::tan(engine::DegreesToRadians(camera->GetFieldOfView() / 2));
    const Vector2 size(std::min(m_maxWidth, height * camera->GetAspect()), std::min(m_maxHeight, height));
    // Leaving here when nothing changed also keeps the texture from being requested in every
    // frame.
    if (GetRect().GetSize() == size)
        return;
    GetRect().SetSize(size);
    if (m_renderTextureController)
        m_renderTextureController->RequestForFrames("CanvasScaleFromCamera", 2);
}

void CameraStopper::WhenCreated() {
    // Listens from creation to destruction, so a disabled component still obeys.
    InstantMessageSystem::AddListener(RENDER_PAUSE_MESSAGE, Bind<&CameraStopper::RenderPause>(this));
    InstantMessageSystem::AddListener(RENDER_RESUME_MESSAGE, Bind<&CameraStopper::RenderResume>(this));
}

void CameraStopper::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(RENDER_PAUSE_MESSAGE, Bind<&CameraStopper::RenderPause>(this));
    InstantMessageSystem::RemoveListener(RENDER_RESUME_MESSAGE, Bind<&CameraStopper::RenderResume>(this));
}

bool CameraStopper::SetResting(bool rests) {
    if (auto* const camera = GetComponent<engine::Camera>())
        camera->rests = rests;
    return true;
}

} // namespace game
