/*
 * Measures the page against its view in each late frame and shifts the pivot of the adjusted
 * rectangle to suit, writing it only when it changes.
 */
#include "diary/DiaryQuotePagePan.h"

#include "engine/core/RectTransform.h"

namespace game {

namespace {

// Of the rectangle with all that is on it, as the view sees it.
float MeasureHeight(const engine::RectTransform& rect, const engine::RectTransform& view) {
    float low = 1e30f, high = -1e30f;
    for (const engine::RectTransform* const part : rect.GetObject().GetComponentsInChildren<engine::RectTransform>())
        for (const engine::Vector3& corner : part->GetWorldCorners()) {
            // Measured in the view's own space, so the heights compare with GetHeight whatever the
            // scale.
            const float height = view.InverseTransformPoint(corner).y;
            low = std::min(low, height);
            high = std::max(high, height);
        }
    return std::max(high - low, 0.f);
}

} // namespace

void DiaryQuotePagePan::Describe(engine::Describer<DiaryQuotePagePan>& type) {
    type.Base<Component>()
        .Field<&DiaryQuotePagePan::m_content>("m_content")
        .Field<&DiaryQuotePagePan::m_view>("m_view")
        .Field<&DiaryQuotePagePan::m_adjust>("m_adjust");
}

void DiaryQuotePagePan::EachLateFrame() {
    if (!m_content || !m_view || !m_adjust)
        return;
    const float adjusted = MeasureHeight(*m_adjust, *m_view);
    const float ofContent = MeasureHeight(*m_content, *m_view) - adjusted;
    const float ofView = m_view->GetHeight() - adjusted;
    // With heights of 900 for the content, 1000 for the view and 400 for the adjusted part, this
    // is 500 / 600, about 0.83. Content as tall as the view gives 1, as does a view without spare
    // room, which also avoids dividing by zero.
    const float pivot = ofView <= 0 || ofContent >= ofView ? 1 : ofContent / ofView;
    if (pivot != m_adjust->GetPivot().y)
        m_adjust->SetPivot({m_adjust->GetPivot().x, pivot});
}

} // namespace game
