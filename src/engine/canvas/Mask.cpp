/*
 * Works out the rectangle and the round shape outside which nothing below a mask shows, both in
 * the canvas's space. RefreshArea starts from the object's corners and cuts their bounds with the
 * area of m_outer. It reads the outer mask's results as they stand, so that one has to be
 * refreshed first.
 */
#include "engine/canvas/Mask.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/RectTransform.h"

namespace engine {

void Mask::Describe(Describer<Mask>& type) {
    type.Base<Component>()
        .NeedsRect()
        .Field<&Mask::m_shape>("shape")
        .Field<&Mask::m_showsPicture>("showsPicture")
        .Field<&Mask::m_corner>("corner")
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
    // Only one round shape is kept: a round mask replaces the outer one's, other shapes pass it
    // on.
    if (m_shape == Shape::Round) {
        const Vector2 size = high - low;
        m_round = {low.x, low.y, size.x, size.y};
        // Scales the corner into canvas units: 10 on a rectangle 100 wide that covers 200 becomes
        // 20. Half the size makes an ellipse.
        m_roundCorner = m_corner > 0 ? size * m_corner / GetRect().GetSize() : size / 2.f;
    } else {
        m_round = m_outer ? m_outer->m_round : Rect();
        m_roundCorner = m_outer ? m_outer->m_roundCorner : Vector2(0, 0);
    }
    if (m_outer) {
        const Rect& outer = m_outer->m_area;
        low = glm::max(low, Vector2(outer.x, outer.y));
        high = glm::min(high, Vector2(outer.Right(), outer.Top()));
    }
    // Masks that don't overlap would give a negative size; they get an empty area instead.
    const Vector2 size = glm::max(high - low, Vector2(0, 0));
    m_area = {low.x, low.y, size.x, size.y};
}

} // namespace engine
