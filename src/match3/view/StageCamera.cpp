#include "match3/view/StageCamera.h"

#include "engine/core/RectTransform.h"
#include "engine/display/Camera.h"
#include "engine/display/Screen.h"

namespace game {

void StageCamera::Describe(engine::Describer<StageCamera>& type) {
    type.Base<Component>().Field<&StageCamera::m_stage>("m_stage");
}

void StageCamera::EachLateFrame() {
    auto* const camera = GetComponent<engine::Camera>();
    if (!m_stage || !camera)
        return;
    const auto corners = m_stage->GetWorldCorners();
    const engine::Vector2 low = corners[0], high = corners[2];
    const engine::Rect area{low.x, low.y, high.x - low.x, high.y - low.y};
    if (area == m_area)
        return;
    m_area = area;
    const engine::Vector2 screen = engine::Screen::GetSize();
    camera->SetViewport({area.x / screen.x, area.y / screen.y, area.width / screen.x, area.height / screen.y});
}

} // namespace game
