// Takes the swipes across the menu.
#pragma once
#include "engine/canvas/PointerEvents.h"
#include "framework/Singleton.h"

namespace game {

// What a swipe does is wired to its events. On the play screen a drag up or down looks around instead.
class MenuDragController final : public SceneSingleton<MenuDragController, engine::PointerEvents> {
public:
    static void Describe(engine::Describer<MenuDragController>& type);
    void WhenDragBegan(engine::PointerEvent& event) override;
    void WhenDragged(engine::PointerEvent& event) override;

private:
    bool m_looksAround = false;
};

} // namespace game
