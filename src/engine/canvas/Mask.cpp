#include "engine/canvas/Mask.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/RectTransform.h"

namespace engine {

void Mask::Describe(Describer<Mask>& type) {
    type.Base<Component>()
        .NeedsRect()
        .Field<&Mask::m_shape>("shape")
        .Field<&Mask::m_showsPicture>("showsPicture")
        .AfterChange<&Mask::MarkChanged>();
}

void Mask::MarkChanged() {
    Canvas::MarkChanged();
}

void Mask::RefreshArea(const RectTransform& canvas) {
    Vector2 low = canvas.InverseTransformPoint(GetRect().GetWorldCorners()[0]);
    Vector2 high = low;
    for (const Vector3& corner : GetRect().GetWorldCorners()) {
        const Vector2 place = canvas.InverseTransformPoint(corner);
        low = glm::min(low, place);
        high = glm::max(high, place);
    }
    if (m_shape == Shape::Round)
        m_ellipse = {low.x, low.y, high.x - low.x, high.y - low.y};
    else
        m_ellipse = m_outer ? m_outer->m_ellipse : Rect();
    if (m_outer) {
        const Rect& outer = m_outer->m_area;
        low = glm::max(low, Vector2(outer.x, outer.y));
        high = glm::min(high, Vector2(outer.Right(), outer.Top()));
    }
    const Vector2 size = glm::max(high - low, Vector2(0, 0));
    m_area = {low.x, low.y, size.x, size.y};
}

} // namespace engine
