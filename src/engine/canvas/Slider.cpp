/*
 * Turns a pointer's place on a bar into a value within a range, and shows the value by a fill, a
 * handle or both. A press and a drag both go through Follow, which leaves rounding, limits and the
 * event to SetValue. ShowValue goes the opposite way, from value to anchors, and both honour the
 * same axis and direction, so a change to one needs the same in the other.
 */
#include "engine/canvas/Slider.h"

#include "engine/canvas/RayCaster.h"

#include <algorithm>

namespace engine {

void Slider::Describe(Describer<Slider>& type) {
    type.Base<Control>()
        .Field<&Slider::m_minimum>("minimum")
        .Field<&Slider::m_maximum>("maximum")
        .Field<&Slider::m_wholeNumbers>("wholeNumbers")
        .Field<&Slider::m_value>("value")
        .Field<&Slider::m_direction>("direction")
        .Field<&Slider::m_fill>("fill")
        .Field<&Slider::m_handle>("handle")
        .Field<&Slider::m_onChanged>("onChanged")
        .AfterChange<&Slider::ShowValue>()
        .Action("SetValue", &Slider::Slide);
}

void Slider::SetRange(float minimum, float maximum) {
    m_minimum = minimum;
    m_maximum = std::max(minimum, maximum);
    SetValue(m_value);
    // SetValue returns early when the value still fits, yet its part of the range may differ: 5 is
    // half of 0 to 10 but a quarter of 0 to 20.
    ShowValue();
}

void Slider::SetValue(float value, bool notify) {
    // Rounds before it clamps, so the result never leaves the range, though a limit that isn't
    // whole can then be the value. The inner max is for scene data with the maximum below the
    // minimum, which std::clamp doesn't allow.
    value = std::clamp(m_wholeNumbers ? std::round(value) : value, m_minimum, std::max(m_minimum, m_maximum));
    if (m_value == value)
        return;
    m_value = value;
    ShowValue();
    if (notify)
        m_onChanged.Raise(value);
}

void Slider::WhenEnabled() {
    Control::WhenEnabled();
    ShowValue();
}

void Slider::WhenPointerDown(PointerEvent& event) {
    Control::WhenPointerDown(event);
    Follow(event);
}

void Slider::WhenDragged(PointerEvent& event) {
    Follow(event);
}

void Slider::Follow(const PointerEvent& event) {
    const RectTransform* part = m_handle ? m_handle.Get() : m_fill.Get();
    // The parent of the handle, or else of the fill, is the bar, as their anchors are parts of it.
    // With neither, the slider's own rectangle serves.
    const SceneObject* bar = part ? part->GetObject().GetParent() : &GetObject();
    if (!CanBeUsed() || !bar || !bar->FindRect())
        return;
    const Rect rect = bar->FindRect()->GetRect();
    const std::optional<Vector2> point = GetPlaceOn(*bar->FindRect(), event);
    if (!point)
        return;
    const float place = GetAxis() == 0 ? InverseLerp(rect.x, rect.Right(), point->x) : InverseLerp(rect.y, rect.Top(), point->y);
    // Reversed, a place of 0.3 on a range from 0 to 10 gives 7.
    SetValue(Lerp(m_minimum, m_maximum, IsReversed() ? 1 - place : place));
}

void Slider::ShowValue() {
    const float part = InverseLerp(m_minimum, m_maximum, m_value);
    const int axis = GetAxis();
    if (RectTransform* fill = m_fill.Get()) {
        // An image with a fill mode is cut by its amount and keeps its anchors; others are resized
        // through them.
        if (auto* image = fill->GetComponent<Image>(); image && image->GetFill() != Image::Fill::None) {
            image->SetFillAmount(part);
        } else {
            Vector2 low = fill->GetAnchorMin();
            Vector2 high = fill->GetAnchorMax();
            // A part of 0.3 spans 0 to 0.3, or 0.7 to 1 when reversed. Only the slider's axis is
            // touched.
            low[axis] = IsReversed() ? 1 - part : 0;
            high[axis] = IsReversed() ? 1 : part;
            fill->SetAnchorMin(low);
            fill->SetAnchorMax(high);
        }
    }
    if (RectTransform* handle = m_handle.Get()) {
        Vector2 low = handle->GetAnchorMin();
        Vector2 high = handle->GetAnchorMax();
        // Both anchors meet in one point, so the handle moves along the bar without being
        // stretched.
        low[axis] = high[axis] = IsReversed() ? 1 - part : part;
        handle->SetAnchorMin(low);
        handle->SetAnchorMax(high);
    }
}

} // namespace engine
