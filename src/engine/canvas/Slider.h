// A value that the player drags along a bar, or that a bar shows.
#pragma once
#include "engine/canvas/Control.h"
#include "engine/data/DesignerEvent.h"

namespace engine {

class Slider final : public Control {
public:
    enum class Direction : uint8_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
    static void Describe(Describer<Slider>& type);
    Slider() : Control(1) {}

    float GetValue() const { return m_value; }
    // Held between minimum and maximum.
    void SetValue(float value, bool notify = true);
    float GetMinimum() const { return m_minimum; }
    float GetMaximum() const { return m_maximum; }
    void SetRange(float minimum, float maximum);
    void SetWholeNumbers(bool whole) { m_wholeNumbers = whole; }
    DesignerEvent<float>& OnChanged() { return m_onChanged; }

    void WhenEnabled() override;
    void WhenPointerDown(PointerEvent& event) override;
    void WhenDragged(PointerEvent& event) override;

private:
    void Slide(float value) { SetValue(value); } // for scene data
    void Follow(const PointerEvent& event);
    void ShowValue();
    bool IsReversed() const { return m_direction == Direction::RightToLeft || m_direction == Direction::TopToBottom; }
    int GetAxis() const { return m_direction == Direction::LeftToRight || m_direction == Direction::RightToLeft ? 0 : 1; }

    float m_value = 0;
    float m_minimum = 0;
    float m_maximum = 1;
    bool m_wholeNumbers = false;
    Direction m_direction = Direction::LeftToRight;
    Ref<RectTransform> m_fill;   // reaches from the start of its parent to the value, or is an image with a filling
    Ref<RectTransform> m_handle; // stands at the value, in its parent
    DesignerEvent<float> m_onChanged;
};

template <>
struct EnumerationNames<Slider::Direction> {
    static constexpr EnumerationValue values[] = {{"LeftToRight", 0}, {"RightToLeft", 1}, {"BottomToTop", 2}, {"TopToBottom", 3}};
};

} // namespace engine
