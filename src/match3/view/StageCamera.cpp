/*
 * Fits the camera to the part of the screen above the stage's lip, anew in each late frame. The
 * lip gives the viewport's lower edge, and m_fullScreen blends field of view, tilt and narrowest
 * aspect between the two views.
 */
#include "match3/view/StageCamera.h"

#include "engine/core/RectTransform.h"
#include "engine/display/Camera.h"
#include "engine/display/Screen.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Lerp;

namespace {

// From bottom to top, so that a view narrower than the one it is meant for shows as much from side to side.
float FitWidth(float fieldOfView, float meantForAspect, float aspect) {
    // An angle of 40 degrees meant for aspect 1 becomes about 72 at aspect 0.5, because the
    // tangent of the half angle is doubled, not the angle. Views wide enough keep their angle, as
    // the factor never falls below 1.
    const float height = std::tan(engine::DegreesToRadians(fieldOfView) / 2) * std::max(1.0f, meantForAspect / aspect);
    return 2 * std::atan(height) / engine::DegreesToRadians(1);
}

} // namespace

void StageCamera::View::Describe(engine::Describer<View>& type) {
    type.Field<&View::fieldOfView>("fieldOfView").Field<&View::tilt>("tilt").Field<&View::narrowest>("narrowest");
}

void StageCamera::Describe(engine::Describer<StageCamera>& type) {
    type.Base<Component>()
        .Field<&StageCamera::m_lip>("m_lip")
        .Field<&StageCamera::m_stageView>("m_stageView")
        .Field<&StageCamera::m_fullScreenView>("m_fullScreenView");
}

void StageCamera::EachLateFrame() {
    auto* const camera = GetComponent<engine::Camera>();
    if (!camera)
        return;
    // A lip at y 600 on a screen 1500 high gives 0.4, leaving the upper 0.6 for the picture.
    const float bottom = m_lip ? engine::Clamp01(m_lip->TransformPoint({0, 0, 0}).y / engine::Screen::GetSize().y) : 0;
    camera->SetViewport({0, bottom, 1, 1 - bottom});
    const auto mix = [this](float View::*member) { return Lerp(m_stageView.*member, m_fullScreenView.*member, m_fullScreen); };
    camera->SetFieldOfView(FitWidth(mix(&View::fieldOfView), mix(&View::narrowest), camera->GetAspect()));
    if (m_lip) // elsewhere others turn it
        GetTransform().SetLocalAngles({mix(&View::tilt), 180, 0});
}

} // namespace game
