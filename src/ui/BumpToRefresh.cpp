/*
 * Raises an event when a drag on the scroll view beside it ends far enough below the top. While
 * the drag lasts, the indicator shows whether letting go would do so.
 */
#include "ui/BumpToRefresh.h"

#include "framework/GeneralHelpers.h"

#include <algorithm>

namespace game {

void BumpToRefresh::Describe(engine::Describer<BumpToRefresh>& type) {
    type.Base<InputTarget>()
        .Field<&BumpToRefresh::m_StartThreshold>("m_StartThreshold")
        .Field<&BumpToRefresh::m_EndThreshold>("m_EndThreshold")
        .Field<&BumpToRefresh::m_Indicator>("m_Indicator")
        .Field<&BumpToRefresh::m_Event>("m_Event");
}

float BumpToRefresh::GetPull() const {
    const auto* const list = GetComponent<engine::ScrollView>();
    const engine::RectTransform* const content = list ? list->GetContent() : nullptr;
    const float view = list ? list->GetViewport().GetHeight() : 0;
    // With a view 1000 high, a top offset of -300 gives 0.3. Without a list, content or height the
    // pull is 0.
    return content && view > 0 ? -content->GetOffsetMax().y / view : 0;
}

bool BumpToRefresh::IsArmed() {
    const float pull = GetPull();
    m_lowestPull = std::min(m_lowestPull, pull);
    return m_lowestPull > m_StartThreshold && pull > m_EndThreshold;
}

void BumpToRefresh::WhenDragBegan(engine::PointerEvent&) {
    // Starts the minimum afresh, or one earlier drag from further down, say at -0.2, would disarm
    // all later ones.
    m_lowestPull = GetPull();
}

void BumpToRefresh::WhenDragged(engine::PointerEvent&) {
    GeneralHelpers::Enable(m_Indicator.Get(), IsArmed());
}

void BumpToRefresh::WhenDragEnded(engine::PointerEvent&) {
    GeneralHelpers::Enable(m_Indicator.Get(), false);
    if (IsArmed())
        m_Event.Raise();
}

} // namespace game
