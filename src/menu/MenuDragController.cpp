#include "menu/MenuDragController.h"

namespace game {

void MenuDragController::Describe(engine::Describer<MenuDragController>& type) {
    type.Base<PointerEvents>();
}

void MenuDragController::WhenDragged(engine::PointerEvent& event) {
    PointerEvents::WhenDragged(event);
}

} // namespace game
