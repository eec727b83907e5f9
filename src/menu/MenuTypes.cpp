#include "menu/MenuTypes.h"

#include "menu/LifeManager.h"

namespace game {

void RegisterMenuTypes() {
    engine::RegisterTypes<LifeManager>();
}

} // namespace game
