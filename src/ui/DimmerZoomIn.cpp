/*
 * Shows its object, with a zoom if asked: ShowDimmer enlarges it to kFarthest, and EachFrame then
 * shrinks it by the time passed until the scale it began with is reached, which ends the zoom.
 */
#include "ui/DimmerZoomIn.h"

#include "engine/core/Clock.h"
#include "engine/core/Transform.h"

namespace game {

namespace {

void SetScale(engine::Transform& transform, float scale) {
    transform.SetLocalScale({scale, scale, scale});
}

} // namespace

void DimmerZoomIn::Describe(engine::Describer<DimmerZoomIn>& type) {
    type.Base<Component>().Action("ShowDimmer", &DimmerZoomIn::ShowDimmer);
}

void DimmerZoomIn::ShowDimmer(bool zoomIn) {
    constexpr float kFarthest = 10;
    m_zoomIn = zoomIn;
    if (zoomIn) {
        m_startLocalScale = GetTransform().GetLocalScale().x;
        // The way left is also the speed, so it takes one second: from a starting scale of 2 the
        // speed is 8, and 10 is down to 2 after a second.
        m_zoomInSpeed = kFarthest - m_startLocalScale;
        SetScale(GetTransform(), kFarthest);
    }
    GetObject().SetActive(true);
}

void DimmerZoomIn::EachFrame() {
    if (!m_zoomIn)
        return;
    const float scale = GetTransform().GetLocalScale().x - engine::Clock::GetDeltaTime() * m_zoomInSpeed;
    m_zoomIn = scale > m_startLocalScale;
    SetScale(GetTransform(), m_zoomIn ? scale : 1);
}

} // namespace game
