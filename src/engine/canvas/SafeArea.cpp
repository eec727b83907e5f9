/*
 * Sets its rectangle's anchors to the screen's safe area, once when created and again at each
 * change of the screen, until it is destroyed.
 */
#include "engine/canvas/SafeArea.h"

#include "engine/core/RectTransform.h"
#include "engine/display/Screen.h"

namespace engine {

void SafeArea::Describe(Describer<SafeArea>& type) {
    type.Base<Component>().NeedsRect();
}

void SafeArea::WhenCreated() {
    Fit();
    Screen::OnChanged().Add(Bind<&SafeArea::Fit>(this));
}

void SafeArea::WhenDestroyed() {
    Screen::OnChanged().Remove(Bind<&SafeArea::Fit>(this));
}

void SafeArea::Fit() {
    const Rect safe = Screen::GetSafeArea();
    const Vector2 screen = Screen::GetSize();
    RectTransform& rect = GetRect();
    rect.Stretch();
    // Anchors are parts of the parent, hence the division: a safe area from 50 to 950 on a screen
    // 1000 wide gives 0.05 and 0.95.
    rect.SetAnchorMin(Vector2(safe.x, safe.y) / screen);
    rect.SetAnchorMax(Vector2(safe.Right(), safe.Top()) / screen);
}

} // namespace engine
