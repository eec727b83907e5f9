/*
 * Works out a UI rectangle's size and position from its anchors, pivot, anchored position and size
 * delta, relative to the parent's rectangle. Setters store the values and mark the results as old;
 * GetSize and RefreshPlace compute them when next asked, going up through the parents. MarkResized
 * passes a size change down to the children, while a mere move leaves sizes alone. PlaceWasSet
 * goes the other way, from a position set directly back to the anchored one.
 */
#include "engine/core/RectTransform.h"

namespace engine {

void RectTransform::Describe(Describer<RectTransform>& type) {
    type.Base<Transform>()
        .Property<&RectTransform::GetAnchorMin, &RectTransform::SetAnchorMin>("anchorMin")
        .Property<&RectTransform::GetAnchorMax, &RectTransform::SetAnchorMax>("anchorMax")
        .Property<&RectTransform::GetPivot, &RectTransform::SetPivot>("pivot")
        .Property<&RectTransform::GetAnchoredPosition, &RectTransform::SetAnchoredPosition>("position")
        .Property<&RectTransform::GetSizeDelta, &RectTransform::SetSizeDelta>("size");
}

void RectTransform::Set(Vector2& member, Vector2 value) {
    if (member == value)
        return;
    member = value;
    MarkResized();
}

void RectTransform::SetAnchoredPosition(Vector2 position) {
    if (m_anchoredPosition == position)
        return;
    m_anchoredPosition = position;
    m_placeIsOld = true;
    MarkMoved();
}

void RectTransform::SetOffsetMin(Vector2 offset) {
    const Vector2 change = offset - GetOffsetMin();
    m_sizeDelta -= change;
    // The pivot moves by its share of the change, so the upper right corner stays. With pivot 0.5,
    // size 100 and position 0, raising the offset from -50 to -30 gives size 80 and position 10,
    // and the upper offset is still 50.
    m_anchoredPosition += change * (Vector2(1, 1) - m_pivot);
    MarkResized();
}

void RectTransform::SetOffsetMax(Vector2 offset) {
    const Vector2 change = offset - GetOffsetMax();
    m_sizeDelta += change;
    m_anchoredPosition += change * m_pivot;
    MarkResized();
}

Vector2 RectTransform::GetParentSize() const {
    const SceneObject* parent = GetObject().GetParent();
    const RectTransform* rect = parent ? parent->FindRect() : nullptr;
    return rect ? rect->GetSize() : Vector2(0, 0);
}

Vector2 RectTransform::GetSize() const {
    if (m_sizeIsOld) {
        // Anchors 0 and 1 in a parent 200 wide with a delta of -20 give 180.
        m_size = (m_anchorMax - m_anchorMin) * GetParentSize() + m_sizeDelta;
        m_sizeIsOld = false;
    }
    return m_size;
}

Rect RectTransform::GetRect() const {
    const Vector2 size = GetSize();
    return {-size.x * m_pivot.x, -size.y * m_pivot.y, size.x, size.y};
}

std::array<Vector3, 4> RectTransform::GetWorldCorners() const {
    const Rect rect = GetRect();
    return {TransformPoint({rect.x, rect.y, 0}), TransformPoint({rect.x, rect.Top(), 0}),
            TransformPoint({rect.Right(), rect.Top(), 0}), TransformPoint({rect.Right(), rect.y, 0})};
}

void RectTransform::SetSize(Axis axis, float size) {
    const int i = int(axis);
    Vector2 delta = m_sizeDelta;
    delta[i] = size - GetParentSize()[i] * (m_anchorMax[i] - m_anchorMin[i]);
    SetSizeDelta(delta);
}

void RectTransform::SetSize(Vector2 size) {
    SetSize(Axis::Horizontal, size.x);
    SetSize(Axis::Vertical, size.y);
}

void RectTransform::SetInsetAndSize(Edge edge, float inset, float size) {
    const int i = edge == Edge::Left || edge == Edge::Right ? 0 : 1;
    const bool atEnd = edge == Edge::Right || edge == Edge::Top;
    const float anchor = atEnd ? 1 : 0;
    // The anchored position is the pivot's: at the right edge with inset 10, size 100 and pivot
    // 0.5 it is -10 - 50 = -60, which puts the right side 10 inside.
    const float position = atEnd ? -inset - size * (1 - m_pivot[i]) : inset + size * m_pivot[i];
    if (m_anchorMin[i] == anchor && m_anchorMax[i] == anchor && m_sizeDelta[i] == size) {
        Vector2 place = m_anchoredPosition;
        place[i] = position;
        return SetAnchoredPosition(place); // what only moves needs no new layout
    }
    m_anchorMin[i] = m_anchorMax[i] = anchor;
    m_sizeDelta[i] = size;
    m_anchoredPosition[i] = position;
    MarkResized();
}

void RectTransform::Stretch() {
    m_anchorMin = {0, 0};
    m_anchorMax = {1, 1};
    m_sizeDelta = m_anchoredPosition = {0, 0};
    MarkResized();
}

void RectTransform::CopyPlace(const Transform& other) {
    Transform::CopyPlace(other);
    // The cast isn't checked: other must be a RectTransform.
    const auto& rect = static_cast<const RectTransform&>(other);
    m_anchorMin = rect.m_anchorMin;
    m_anchorMax = rect.m_anchorMax;
    m_pivot = rect.m_pivot;
    m_anchoredPosition = rect.m_anchoredPosition;
    m_sizeDelta = rect.m_sizeDelta;
    MarkResized();
}

Vector2 RectTransform::GetAnchorPlace() const {
    const SceneObject* parent = GetObject().GetParent();
    const RectTransform* rect = parent ? parent->FindRect() : nullptr;
    if (!rect)
        return {0, 0};
    // The parent's space has its origin at the parent's pivot, hence the subtraction: both anchors
    // at 1, parent pivot 0.5 and parent size 200 give 100.
    return (m_anchorMin + (m_anchorMax - m_anchorMin) * m_pivot - rect->m_pivot) * rect->GetSize();
}

void RectTransform::RefreshPlace() const {
    if (!m_placeIsOld)
        return;
    m_placeIsOld = false;
    const Vector2 place = GetAnchorPlace() + m_anchoredPosition;
    m_position = {place.x, place.y, m_position.z};
}

void RectTransform::PlaceWasSet() {
    m_anchoredPosition = Vector2(m_position) - GetAnchorPlace();
    m_placeIsOld = false;
}

void RectTransform::MarkResized() {
    ++ms_resizeVersion;
    m_placeIsOld = true;
    MarkMoved();
    // An old size means the children are marked already: a child that computes its size or place
    // calls this GetSize first, which clears the flag here.
    if (m_sizeIsOld)
        return;
    m_sizeIsOld = true;
    for (SceneObject* child : GetObject().GetChildren())
        if (RectTransform* rect = child->FindRect())
            rect->MarkResized();
}

} // namespace engine
