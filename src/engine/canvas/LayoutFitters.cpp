/*
 * Sets the size of a rule's own rectangle, one axis a call, either from what the object needs or
 * from a ratio to its other side or its parent. The parent's size is read as it is at that moment.
 */
#include "engine/canvas/LayoutFitters.h"

#include <algorithm>

namespace engine {

void ContentSizeFitter::Describe(Describer<ContentSizeFitter>& type) {
    type.Base<LayoutRule>()
        .Field<&ContentSizeFitter::m_horizontal>("horizontal")
        .Field<&ContentSizeFitter::m_vertical>("vertical");
}

void ContentSizeFitter::FitItself(Axis axis) {
    const Mode mode = axis == Axis::Horizontal ? m_horizontal : m_vertical;
    if (mode == Mode::Unconstrained)
        return;
    const LayoutSize need = GetLayoutSize(GetObject(), axis);
    // AtLeastParent starts from the preferred size too: 300 in a parent of 500 becomes 500, while
    // 700 stays.
    float size = mode == Mode::MinimumSize ? need.minimum : need.preferred;
    const SceneObject* parent = GetObject().GetParent();
    if (mode == Mode::AtLeastParent && parent && parent->FindRect())
        size = std::max(size, parent->FindRect()->GetSize()[int(axis)]);
    GetRect().SetSize(axis, size);
}

void AspectRatioFitter::Describe(Describer<AspectRatioFitter>& type) {
    type.Base<LayoutRule>().Field<&AspectRatioFitter::m_mode>("mode").Field<&AspectRatioFitter::m_ratio>("ratio");
}

void AspectRatioFitter::FitItself(Axis axis) {
    if (m_ratio <= 0)
        return;
    RectTransform& rect = GetRect();
    const bool isHorizontal = axis == Axis::Horizontal;
    if (m_mode == Mode::WidthControlsHeight || m_mode == Mode::HeightControlsWidth) {
        // Only the side that depends on the other is set; the call for the controlling axis
        // changes nothing.
        if ((m_mode == Mode::HeightControlsWidth) == isHorizontal)
            rect.SetSize(axis, isHorizontal ? rect.GetHeight() * m_ratio : rect.GetWidth() / m_ratio);
        return;
    }
    const SceneObject* parent = GetObject().GetParent();
    if (!parent || !parent->FindRect())
        return;
    const Vector2 room = parent->FindRect()->GetSize();
    const float fromHeight = room.y * m_ratio;
    // With room of 400 by 200 and a ratio of 1.6, `fromHeight` is 320: fitting gives 320 by 200,
    // enveloping 400 by 250.
    const float width = m_mode == Mode::FitInParent ? std::min(room.x, fromHeight) : std::max(room.x, fromHeight);
    rect.SetSize(axis, isHorizontal ? width : width / m_ratio);
}

} // namespace engine
