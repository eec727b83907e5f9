/*
 * Registers InstantMessage, NestedEvent and PlayerManager with the engine in a single call.
 */
#include "player/PlayerTypes.h"

#include "framework/InstantMessage.h"
#include "player/PlayerManager.h"

namespace game {

void RegisterPlayerTypes() {
    engine::RegisterTypes<InstantMessage, NestedEvent, PlayerManager>();
}

} // namespace game
