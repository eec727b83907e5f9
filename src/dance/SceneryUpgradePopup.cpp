#include "dance/SceneryUpgradePopup.h"

namespace game {

void SceneryUpgradeManager::Describe(engine::Describer<SceneryUpgradeManager>& type) {
    type.Base<Component>();
}
void SceneryUpgradeManager::ShowUpgradePopup(const std::vector<PlayerScenery>&, engine::Delegate<const PlayerScenery&>,
                                             engine::Delegate<> onFailure) {
    onFailure();
}

} // namespace game
