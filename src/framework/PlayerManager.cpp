/*
 * Describes the manager as a Component without fields of its own.
 */
#include "framework/PlayerManager.h"

#include "framework/PlayerProfile.h"

namespace game {

void PlayerManager::Describe(engine::Describer<PlayerManager>& type) {
    type.Base<Component>();
}

} // namespace game
