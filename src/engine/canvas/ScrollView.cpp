/*
 * Moves a content rectangle behind a viewport by drag, wheel, glide or a position that is set.
 * These paths change the anchored position through MoveBy, which drops the axes that don't scroll,
 * and use GetContentPlace to compare the content with the viewport. A drag begins in
 * WhenDragBegan, which may hand it to a view further up, and lasts until EndDrag. EachLateFrame
 * then measures the speed while dragged, or lets Glide use it up, and raises m_onMoved whatever
 * moved the content.
 */
#include "engine/canvas/ScrollView.h"

#include "engine/canvas/Layout.h"
#include "engine/canvas/RayCaster.h"
#include "engine/core/Clock.h"

namespace engine {

namespace {
constexpr float kSpringSeconds = 0.1f;
constexpr float kWheelStep = 60;
constexpr float kRest = 1; // units a second that nobody sees

// A pull beyond the end meets the more resistance the further it goes.
float GetStretch(float pull, float viewSize) {
    // Grows towards the view's size but never reaches it: with a view of 100, a pull of 100 shows
    // as about 35. The sign of the pull is kept.
    return viewSize > 0 ? (1 - 1 / (std::abs(pull) * 0.55f / viewSize + 1)) * viewSize * std::copysign(1.f, pull) : 0;
}
} // namespace

void ScrollView::Describe(Describer<ScrollView>& type) {
    type.Base<InputTarget>()
        .NeedsRect()
        .Field<&ScrollView::m_content>("content")
        .Field<&ScrollView::m_viewport>("viewport")
        .Field<&ScrollView::m_horizontal>("horizontal")
        .Field<&ScrollView::m_vertical>("vertical")
        .Field<&ScrollView::m_movement>("movement")
        .Field<&ScrollView::m_inertia>("inertia")
        .Field<&ScrollView::m_slowdown>("slowdown")
        .Field<&ScrollView::m_onMoved>("onMoved")
        .Action("SetVerticalPosition", &ScrollView::SetVerticalPosition)
        .Action("StopMoving", &ScrollView::StopMoving);
}

// The content's bounds in the space of the viewport, at least as large as that.
Rect ScrollView::GetContentPlace() const {
    const RectTransform& viewport = GetViewport();
    const Rect view = viewport.GetRect();
    const std::array<Vector3, 4> corners = m_content->GetWorldCorners();
    Vector2 low = viewport.InverseTransformPoint(corners[0]);
    Vector2 size = Vector2(viewport.InverseTransformPoint(corners[2])) - low;
    const Vector2 missing = glm::max(Vector2(view.width, view.height) - size, Vector2(0, 0));
    // A content smaller than the view is widened to fill it, and the pivot says on which side.
    // With 60 in a view of 100 and a pivot of 1 in y, all 40 are added below, so the content rests
    // at the top.
    low -= missing * m_content->GetPivot();
    size += missing;
    return {low.x, low.y, size.x, size.y};
}

// How far the content has to go back after that move so that it fills the viewport.
Vector2 ScrollView::GetWayBack(Vector2 move) const {
    const Rect view = GetViewport().GetRect();
    const Rect content = GetContentPlace();
    const auto find = [](float viewLow, float viewHigh, float low, float high) {
        // With a view from 0 to 100, a content whose low end would come to 20 has to go back by
        // -20, one whose high end would come to 80 by 20. Both can't happen at once, as
        // GetContentPlace is never smaller than the view.
        return low > viewLow ? viewLow - low : high < viewHigh ? viewHigh - high : 0;
    };
    return {m_horizontal ? find(view.x, view.Right(), content.x + move.x, content.Right() + move.x) : 0,
            m_vertical ? find(view.y, view.Top(), content.y + move.y, content.Top() + move.y) : 0};
}

void ScrollView::MoveBy(Vector2 move) {
    m_content->SetAnchoredPosition(m_content->GetAnchoredPosition() + move * Vector2(m_horizontal, m_vertical));
}

Vector2 ScrollView::GetNormalisedPosition() const {
    if (!m_content)
        return {0, 1};
    const Rect view = GetViewport().GetRect();
    const Rect content = GetContentPlace();
    const Vector2 hidden = Vector2(content.width - view.width, content.height - view.height);
    // Where nothing is hidden there is nothing to divide by, so it counts as the left and upper
    // end, where reading starts.
    return {hidden.x > 0.01f ? (view.x - content.x) / hidden.x : 0, hidden.y > 0.01f ? (view.y - content.y) / hidden.y : 1};
}

void ScrollView::SetNormalisedPosition(Vector2 position) {
    if (!m_content)
        return;
    UpdateLayout(); // rows may have been added in this frame
    const Rect view = GetViewport().GetRect();
    const Rect content = GetContentPlace();
    const Vector2 hidden(content.width - view.width, content.height - view.height);
    // The reverse of GetNormalisedPosition: a content of 300 in a view of 100 hides 200, so 0.5
    // puts its low end 100 below the view's. The position isn't clamped.
    MoveBy(Vector2(view.x, view.y) - position * hidden - Vector2(content.x, content.y));
    StopMoving();
}

void ScrollView::SetVerticalPosition(float position) {
    SetNormalisedPosition({GetNormalisedPosition().x, position});
}

void ScrollView::CentreOn(const RectTransform& target) {
    if (!m_content)
        return;
    UpdateLayout();
    const Rect rect = target.GetRect();
    const Vector3 centre = target.TransformPoint(Vector3(rect.Centre(), 0));
    const Rect view = GetViewport().GetRect();
    Vector2 move = view.Centre() - Vector2(GetViewport().InverseTransformPoint(centre));
    // Lowers what is too high by half of the excess: 300 in a view of 100 goes down by another
    // 100, which brings its top to the view's top.
    move.y -= std::max(rect.height - view.height, 0.0f) / 2;
    // The way back is found for the planned move, so that one step both centres and respects the
    // ends.
    MoveBy(move + GetWayBack(move));
    StopMoving();
}

ScrollView* ScrollView::FindOther(const PointerEvent& event) const {
    // The whole way since the press decides, not the last step; a tie counts as vertical.
    const Vector2 moved = glm::abs(event.position - event.pressPosition);
    const Axis axis = moved.x > moved.y ? Axis::Horizontal : Axis::Vertical;
    if (Scrolls(axis))
        return nullptr;
    for (const SceneObject* above = GetObject().GetParent(); above; above = above->GetParent())
        if (auto* view = above->GetComponent<ScrollView>(); view && view->IsActiveAndEnabled() && view->Scrolls(axis))
            return view;
    return nullptr;
}

void ScrollView::WhenDisabled() {
    EndDrag();
    StopMoving();
}

void ScrollView::WhenDragPrepared(PointerEvent& /*event*/) {
    StopMoving();
}

void ScrollView::WhenDragBegan(PointerEvent& event) {
    // A second finger must not take over a drag that is running here or was handed on.
    if (m_isDragged || m_other)
        return;
    // Noted even when the drag is handed on, because WhenDragged and WhenDragEnded let only this
    // pointer through.
    m_pointer = event.pointer;
    m_other = FindOther(event);
    if (m_other)
        return m_other->WhenDragBegan(event);
    if (!m_content)
        return;
    m_isDragged = true;
    m_dragStart = GetPlaceOn(GetViewport(), event).value_or(Vector2(0, 0));
    m_contentStart = m_content->GetAnchoredPosition();
}

void ScrollView::WhenDragged(PointerEvent& event) {
    if (event.pointer != m_pointer)
        return;
    if (m_other)
        return m_other->WhenDragged(event);
    if (!m_isDragged || !m_content)
        return;
    const Vector2 finger = GetPlaceOn(GetViewport(), event).value_or(m_dragStart);
    // Measured from the start of the drag and not from the last event. Otherwise the resistance
    // would be applied to its own result again and the content would drift from the finger.
    const Vector2 move = m_contentStart + finger - m_dragStart - m_content->GetAnchoredPosition();
    const Vector2 back = GetWayBack(move);
    const Vector2 view = GetViewport().GetSize();
    const bool isElastic = m_movement == Movement::Elastic;
    // move + back would stop right at the end. Taking the smaller stretch off again leaves the
    // content that far beyond it, as back points inwards.
    MoveBy(move + back - (isElastic ? Vector2(GetStretch(back.x, view.x), GetStretch(back.y, view.y)) : Vector2(0, 0)));
}

void ScrollView::WhenDragEnded(PointerEvent& event) {
    if (event.pointer == m_pointer)
        EndDrag();
}

void ScrollView::EndDrag() {
    // The other view may be following another finger by now; its drag must then go on.
    if (ScrollView* other = m_other.Get(); other && other->m_pointer == m_pointer)
        other->EndDrag();
    m_other = nullptr;
    m_isDragged = false;
}

void ScrollView::WhenScrolled(PointerEvent& event) {
    if (!m_content)
        return;
    const Vector2 move = -event.scroll * kWheelStep;
    // The wheel stops at the ends even when the movement is elastic.
    MoveBy(move + GetWayBack(move));
}

void ScrollView::EachLateFrame() {
    if (!m_content)
        return;
    // Unscaled, so that lists still glide when the game's time is slowed or stopped.
    const float step = Clock::GetUnscaledDeltaTime();
    if (!m_isDragged)
        Glide(step);
    const Vector2 place = m_content->GetAnchoredPosition();
    if (m_isDragged && m_inertia && step > 0)
        m_velocity = Lerp(m_velocity, (place - m_lastPlace) / step, step * 10);
    // Comes after the speed, which needs the place of the frame before.
    if (std::exchange(m_lastPlace, place) != place)
        m_onMoved.Raise();
}

void ScrollView::Glide(float step) {
    const Vector2 back = GetWayBack({0, 0});
    if (back == Vector2(0, 0) && m_velocity == Vector2(0, 0))
        return;
    Vector2 move(0, 0);
    for (int axis = 0; axis < 2; ++axis) {
        if (back[axis] != 0 && m_movement == Movement::Elastic) {
            // Works on the offset still to go, from 0 to back, and carries the speed of the throw
            // into the spring.
            move[axis] = SmoothDamp(0, back[axis], m_velocity[axis], kSpringSeconds, step);
            // Goes the last bit at once, so that the content lands exactly on its end instead of
            // creeping towards it.
            if (std::abs(back[axis]) < 0.1f)
                move[axis] = back[axis];
        } else {
            // The power makes the loss independent of the frame rate: at 0.135 a second, half a
            // second leaves about 0.37, and two halves multiply to 0.135 again.
            m_velocity[axis] *= std::pow(m_slowdown, step);
            move[axis] = m_velocity[axis] * step;
        }
        if (std::abs(m_velocity[axis]) < kRest)
            m_velocity[axis] = 0;
    }
    // An elastic content may run past its end here; the next frame then finds a way back and
    // springs.
    MoveBy(m_movement == Movement::Clamped ? move + GetWayBack(move) : move);
}

} // namespace engine
