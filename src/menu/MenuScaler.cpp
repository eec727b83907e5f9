/*
 * Sizes the strip from the width of the canvas's root, when it is created, when it starts and
 * whenever the display changes.
 */
#include "menu/MenuScaler.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Screen.h"
#include "menu/MenuController.h"

namespace game {

void MenuScaler::Describe(engine::Describer<MenuScaler>& type) {
    type.Base<Component>().NeedsRect().Field<&MenuScaler::m_screenCount>("m_screenCount").Field<&MenuScaler::m_rect>("m_rect");
}

void MenuScaler::WhenCreated() {
    Scale();
    engine::Screen::OnChanged().Add(engine::Bind<&MenuScaler::ScreenChanged>(this));
}
void MenuScaler::WhenDestroyed() {
    engine::Screen::OnChanged().Remove(engine::Bind<&MenuScaler::ScreenChanged>(this));
}

void MenuScaler::ScreenChanged() {
    // The order matters: Scale puts the strip back at the home screen, and FitToScreen then brings
    // it to the screen that is open.
    Scale();
    if (MenuController* const menu = MenuController::Instance())
        menu->FitToScreen();
}

void MenuScaler::Scale() {
    auto* const canvas = GetComponentInParent<engine::Canvas>();
    if (!canvas)
        return;
    engine::RectTransform& strip = m_rect ? *m_rect : GetRect();
    const float width = canvas->GetRoot().GetRect().GetWidth();
    // With a root 1000 wide and five screens, the strip is placed at -2000 and made 5000 wide.
    strip.SetAnchoredPosition({-width * float(MenuController::SCREEN_HOME), 0});
    strip.SetSize(engine::Axis::Horizontal, width * float(m_screenCount));
}

} // namespace game
