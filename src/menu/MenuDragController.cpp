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

void MenuDragController::WhenDragged(engine::PointerEvent& event) {
    PointerEvents::WhenDragged(event);
    const MenuController* const menu = MenuController::Instance();
    CharacterCameraController* const camera = MenuController::GetCharacterCamera();
    if (camera && menu && menu->GetCurrentScreen() == MenuController::SCREEN_HOME)
        camera->MoveCamera(engine::Vector3(event.delta.x, -event.delta.y, 0) * kMetresPerPixel);
}

} // namespace game
