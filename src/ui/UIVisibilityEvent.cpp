/*
 * Measures how long a target has been wholly in sight without a break, and raises OnVisible when
 * that is long enough. EachFrame adds to m_visibleTime or sets it back to zero, as IsInSight says.
 * That time is also the only mark that the event is done, so ResetTimer is enough to start again.
 */
#include "ui/UIVisibilityEvent.h"

#include "engine/core/Clock.h"
#include "engine/display/Screen.h"

namespace game {

using engine::Rect;

namespace {

Rect FindWorldRect(const engine::RectTransform& rect) {
    const auto corners = rect.GetWorldCorners();
    return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
}

bool Holds(const Rect& outer, const Rect& inner) {
    constexpr float kRounding = 0.5f; // pixels
    // The margin keeps a target that exactly fills the view from failing through rounding.
    return inner.x >= outer.x - kRounding && inner.y >= outer.y - kRounding && inner.Right() <= outer.Right() + kRounding &&
           inner.Top() <= outer.Top() + kRounding;
}

} // namespace

void UIVisibilityEvent::Describe(engine::Describer<UIVisibilityEvent>& type) {
    type.Base<Component>()
        .Field<&UIVisibilityEvent::RequiredTime>("RequiredTime")
        .Field<&UIVisibilityEvent::Target>("Target")
        .Field<&UIVisibilityEvent::ViewPort>("ViewPort")
        .Field<&UIVisibilityEvent::ResetOnEnable>("ResetOnEnable")
        .Field<&UIVisibilityEvent::AutoDisable>("AutoDisable")
        .Field<&UIVisibilityEvent::OnVisible>("OnVisible")
        .Field<&UIVisibilityEvent::OnUpdate>("OnUpdate")
        .Action("ResetAndEnable", &UIVisibilityEvent::ResetAndEnable);
}

void UIVisibilityEvent::WhenEnabled() {
    if (ResetOnEnable)
        ResetTimer();
}

void UIVisibilityEvent::ResetAndEnable() {
    ResetTimer();
    SetEnabled(true);
}

bool UIVisibilityEvent::IsInSight() const {
    Rect view{0, 0, engine::Screen::GetSize().x, engine::Screen::GetSize().y};
    if (ViewPort) {
        const Rect port = FindWorldRect(*ViewPort);
        // A viewport that sticks out of the screen counts as out of sight, wherever the target is
        // in it.
        if (!Holds(view, port))
            return false;
        view = port;
    }
    return Target && Holds(view, FindWorldRect(*Target));
}

void UIVisibilityEvent::EachFrame() {
    if (HasBeenSeen())
        return;
    OnUpdate.Raise();
    m_visibleTime = IsInSight() ? m_visibleTime + engine::Clock::GetDeltaTime() : 0;
    if (!HasBeenSeen())
        return;
    // Disabling comes before the event, so that a listener which calls ResetAndEnable has the last
    // word.
    if (AutoDisable)
        SetEnabled(false);
    OnVisible.Raise();
}

} // namespace game
