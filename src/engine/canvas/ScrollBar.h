// Shows which part of a scroll view's content can be seen. Dragging its handle scrolls.
#pragma once
#include "engine/canvas/Control.h"
#include "engine/canvas/ScrollView.h"

namespace engine {

// Along the height unless told otherwise. Without a view it is a value from 0 to 1 that the player drags.
class ScrollBar final : public Control {
public:
    static void Describe(Describer<ScrollBar>& type);
    ScrollBar() : Control(1) {}

    // 0 at the lower or left end.
    float GetValue() const { return m_value; }
    void SetValue(float value, bool notify = true);
    // The handle's part of the bar.
    float GetSize() const { return m_size; }
    void SetSize(float size);
    DesignerEvent<float>& OnChanged() { return m_onChanged; }

    void SetView(ScrollView* view) { m_view = view; }
    void SetHandle(RectTransform* handle) { m_handle = handle; }

    void WhenEnabled() override;
    void WhenPointerDown(PointerEvent& event) override;
    void WhenDragged(PointerEvent& event) override;
    void EachLateFrame() override;

private:
    std::optional<float> FindPlace(const PointerEvent& event) const;
    int GetAxis() const { return m_horizontal ? 0 : 1; }
    void ShowValue();

    Ref<ScrollView> m_view;
    Ref<RectTransform> m_handle; // stretched between its anchors, in the room that it moves in
    bool m_horizontal = false;
    float m_value = 1;
    float m_size = 0.2f;
    float m_grip = 0; // from the handle's start to the finger
    DesignerEvent<float> m_onChanged;
};

} // namespace engine
