#include "services/AssetBundleManager.h"

namespace game {

void AssetBundleManager::Describe(engine::Describer<AssetBundleManager>& type) {
    type.Base<Component>();
}

} // namespace game
