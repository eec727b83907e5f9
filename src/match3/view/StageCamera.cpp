#include "match3/view/StageCamera.h"

#include "engine/core/RectTransform.h"
#include "engine/display/Camera.h"
#include "engine/display/Screen.h"

namespace game {

using engine::Lerp;

void StageCamera::View::Describe(engine::Describer<View>& type) {
    type.Field<&View::fieldOfView>("fieldOfView").Field<&View::tilt>("tilt");
}

void StageCamera::Describe(engine::Describer<StageCamera>& type) {
    type.Base<Component>()
        .Field<&StageCamera::m_lip>("m_lip")
        .Field<&StageCamera::m_stageView>("m_stageView")
        .Field<&StageCamera::m_fullScreenView>("m_fullScreenView");
}

void StageCamera::EachLateFrame() {
    auto* const camera = GetComponent<engine::Camera>();
    if (!m_lip || !camera)
        return;
    const float bottom = engine::Clamp01(m_lip->TransformPoint({0, 0, 0}).y / engine::Screen::GetSize().y);
    camera->SetViewport({0, bottom, 1, 1 - bottom});
    camera->SetFieldOfView(Lerp(m_stageView.fieldOfView, m_fullScreenView.fieldOfView, m_fullScreen));
    GetTransform().SetLocalAngles({Lerp(m_stageView.tilt, m_fullScreenView.tilt, m_fullScreen), 180, 0});
}

} // namespace game
