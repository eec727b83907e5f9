#include "menu/MenuTypes.h"

#include "menu/LifeManager.h"
#include "menu/MenuScene.h"

namespace game {

void RegisterMenuTypes() {
    engine::RegisterTypes<LifeManager, MenuScene>();
}

} // namespace game
