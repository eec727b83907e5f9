// A window onto something larger that the player moves by dragging.
#pragma once
#include "engine/canvas/InputTarget.h"
#include "engine/core/RectTransform.h"
#include "engine/data/DesignerEvent.h"

namespace engine {

// The content lies below the viewport in the tree; a mask on the viewport hides what reaches beyond. A drag in a direction in
// which the view doesn't scroll goes to the next view above that does.
class ScrollView final : public InputTarget {
public:
    enum class Movement : uint8_t { Elastic, Clamped }; // beyond the ends: springs back, or stops there
    static void Describe(Describer<ScrollView>& type);

    RectTransform* GetContent() const { return m_content.Get(); }
    void SetContent(RectTransform* content) { m_content = content; }
    // The view's own rectangle unless set.
    RectTransform& GetViewport() const { return m_viewport ? *m_viewport : GetRect(); }
    bool Scrolls(Axis axis) const { return axis == Axis::Horizontal ? m_horizontal : m_vertical; }
    void SetScrolls(Axis axis, bool scrolls) { (axis == Axis::Horizontal ? m_horizontal : m_vertical) = scrolls; }

    // 0,0 shows the lower left end of the content, 1,1 the upper right one. Beyond them the content is pulled past its end.
    Vector2 GetNormalisedPosition() const;
    void SetNormalisedPosition(Vector2 position);
    float GetVerticalPosition() const { return GetNormalisedPosition().y; }
    void SetVerticalPosition(float position);
    // Scrolls so that it lies in the middle, as far as the ends allow. What is higher than the view is shown from its top.
    void CentreOn(const RectTransform& target);

    Vector2 GetVelocity() const { return m_velocity; } // units a second
    void StopMoving() { m_velocity = {0, 0}; }
    bool IsDragged() const { return m_isDragged; }

    void WhenDisabled() override;
    void EachLateFrame() override;
    void WhenDragPrepared(PointerEvent& event) override;
    void WhenDragBegan(PointerEvent& event) override;
    void WhenDragged(PointerEvent& event) override;
    void WhenDragEnded(PointerEvent& event) override;
    void WhenScrolled(PointerEvent& event) override;

private:
    ScrollView* FindOther(const PointerEvent& event) const;
    Rect GetContentPlace() const;
    Vector2 GetWayBack(Vector2 move) const;
    void MoveBy(Vector2 move);
    void Glide(float step);
    void EndDrag();

    Ref<RectTransform> m_content;
    Ref<RectTransform> m_viewport;
    bool m_horizontal = false;
    bool m_vertical = true;
    Movement m_movement = Movement::Elastic;
    bool m_inertia = true;
    float m_slowdown = 0.135f; // what is left of the speed after a second
    DesignerEvent<> m_onMoved;

    bool m_isDragged = false;
    int m_pointer = 0;
    Ref<ScrollView> m_other; // that the present drag is handed to
    Vector2 m_dragStart{0, 0};
    Vector2 m_contentStart{0, 0};
    Vector2 m_velocity{0, 0};
    Vector2 m_lastPlace{0, 0};
};

template <>
struct EnumerationNames<ScrollView::Movement> {
    static constexpr EnumerationValue values[] = {{"Elastic", 0}, {"Clamped", 1}};
};

} // namespace engine
