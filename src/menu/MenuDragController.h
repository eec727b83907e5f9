// Takes the swipes across the menu.
#pragma once
#include "engine/canvas/PointerEvents.h"
#include "framework/Singleton.h"

namespace game {

// What a swipe does is wired to its events. On the play screen it also turns the view.
class MenuDragController final : public SceneSingleton<MenuDragController, engine::PointerEvents> {
public:
    static void Describe(engine::Describer<MenuDragController>& type);
    void WhenDragged(engine::PointerEvent& event) override;
};

} // namespace game
