#include "menu/MenuScene.h"

#include "framework/InstantMessageSystem.h"

namespace game {

void MenuScene::Describe(engine::Describer<MenuScene>& type) {
    type.Base<Component>().StartsLast();
}

void MenuScene::WhenStarted() {
    InstantMessageSystem::SendMessage("MenuSceneStart");
}

} // namespace game
