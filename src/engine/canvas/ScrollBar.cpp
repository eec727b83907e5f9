/*
 * Keeps a handle's anchors in step with a value and a size, both parts of the bar. With a view,
 * EachLateFrame copies the view's state into the bar, while a drag goes the other way: FindPlace
 * turns the pointer into a part of the room, WhenDragged turns that into a value and writes it to
 * the view. ShowValue is the one place that moves the handle.
 */
#include "engine/canvas/ScrollBar.h"

#include "engine/canvas/RayCaster.h"

#include <algorithm>

namespace engine {

void ScrollBar::Describe(Describer<ScrollBar>& type) {
    type.Base<Control>()
        .NeedsRect()
        .Field<&ScrollBar::m_view>("view")
        .Field<&ScrollBar::m_handle>("handle")
        .Field<&ScrollBar::m_horizontal>("horizontal")
        .Field<&ScrollBar::m_value>("value")
        .Field<&ScrollBar::m_size>("size")
        .Field<&ScrollBar::m_onChanged>("onChanged")
        .AfterChange<&ScrollBar::ShowValue>();
}

void ScrollBar::SetValue(float value, bool notify) {
    value = Clamp01(value);
    if (std::exchange(m_value, value) == value)
        return;
    ShowValue();
    if (notify)
        m_onChanged.Raise(value);
}

void ScrollBar::SetSize(float size) {
    size = std::clamp(size, 0.05f, 1.f); // large enough to be touched
    if (std::exchange(m_size, size) != size)
        ShowValue();
}

void ScrollBar::WhenEnabled() {
    Control::WhenEnabled();
    ShowValue();
}

void ScrollBar::EachLateFrame() {
    const RectTransform* const content = m_view ? m_view->GetContent() : nullptr;
    const int axis = GetAxis();
    // An empty content would mean a division by zero below; the bar then stays as it was.
    if (!content || content->GetSize()[axis] <= 0)
        return;
    SetSize(m_view->GetViewport().GetSize()[axis] / content->GetSize()[axis]);
    // Quiet, because the bar only follows the view here and nobody dragged it. The value is
    // clamped, so a content pulled past its end leaves the handle at the end.
    SetValue(m_view->GetNormalisedPosition()[axis], false);
}

std::optional<float> ScrollBar::FindPlace(const PointerEvent& event) const {
    // The handle's anchors are parts of its parent, so the finger has to be measured there too and
    // not on the bar itself.
    const SceneObject* const room = m_handle ? m_handle->GetObject().GetParent() : nullptr;
    if (!CanBeUsed() || !room || !room->FindRect())
        return std::nullopt;
    const Rect rect = room->FindRect()->GetRect();
    const std::optional<Vector2> point = GetPlaceOn(*room->FindRect(), event);
    if (!point)
        return std::nullopt;
    return m_horizontal ? InverseLerp(rect.x, rect.Right(), point->x) : InverseLerp(rect.y, rect.Top(), point->y);
}

// A finger beside the handle brings its middle there.
void ScrollBar::WhenPointerDown(PointerEvent& event) {
    Control::WhenPointerDown(event);
    // The handle's lower end: a size of 0.2 at value 0.5 covers 0.4 to 0.6. A touch at 0.45 then
    // has a grip of 0.05, one at 0.9 a grip of 0.1.
    const float start = m_value * (1 - m_size);
    const float place = FindPlace(event).value_or(start);
    m_grip = place >= start && place <= start + m_size ? place - start : m_size / 2;
    WhenDragged(event);
}

void ScrollBar::WhenDragged(PointerEvent& event) {
    const std::optional<float> place = FindPlace(event);
    // A handle that fills the bar has no way to go, and 1 - m_size would divide by zero.
    if (!place || m_size >= 1)
        return;
    // Undoes the sum for the handle's start: size 0.2, grip 0.05 and the finger at 0.65 give 0.6 /
    // 0.8 = 0.75.
    SetValue((*place - m_grip) / (1 - m_size));
    if (!m_view)
        return;
    Vector2 position = m_view->GetNormalisedPosition();
    // Takes m_value rather than the raw result, since SetValue has clamped it. The other axis
    // keeps its position.
    position[GetAxis()] = m_value;
    m_view->SetNormalisedPosition(position);
}

void ScrollBar::ShowValue() {
    RectTransform* const handle = m_handle.Get();
    if (!handle)
        return;
    Vector2 low = handle->GetAnchorMin(), high = handle->GetAnchorMax();
    low[GetAxis()] = m_value * (1 - m_size);
    high[GetAxis()] = low[GetAxis()] + m_size;
    handle->SetAnchorMin(low);
    handle->SetAnchorMax(high);
}

} // namespace engine
