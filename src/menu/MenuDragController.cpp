/*
 * Whether a drag moves the strip or the camera is settled once, when it begins, and m_looksAround
 * holds that choice for every move until the next drag begins.
 */
#include "menu/MenuDragController.h"

#include "fashion/CharacterCameraController.h"
#include "menu/MenuController.h"

namespace game {

namespace {
constexpr float kMetresPerPixel = 0.0025f;
} // namespace

void MenuDragController::Describe(engine::Describer<MenuDragController>& type) {
    type.Base<PointerEvents>();
}

// One or the other: the strip takes the camera along, and both at once would shake it.
void MenuDragController::WhenDragBegan(engine::PointerEvent& event) {
    const MenuController* const menu = MenuController::Instance();
    const engine::Vector2 way = glm::abs(event.position - event.pressPosition);
    // On the home screen 10 across and 30 up looks around, while 20 and 20 still goes to the
    // strip, as does any drag without a menu.
    m_looksAround = menu && menu->GetCurrentScreen() == MenuController::SCREEN_HOME && way.y > way.x;
    if (!m_looksAround)
        PointerEvents::WhenDragBegan(event);
}

void MenuDragController::WhenDragged(engine::PointerEvent& event) {
    if (!m_looksAround)
        return PointerEvents::WhenDragged(event);
    if (CharacterCameraController* const camera = MenuController::GetCharacterCamera())
        camera->MoveCamera(engine::Vector3(event.delta.x, -event.delta.y, 0) * kMetresPerPixel);
}

} // namespace game
