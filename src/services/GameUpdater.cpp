#include "services/GameUpdater.h"

namespace game {

void GameUpdater::Describe(engine::Describer<GameUpdater>& type) {
    type.Base<Component>();
}

} // namespace game
