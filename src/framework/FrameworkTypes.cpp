/*
 * Makes the framework's described types known to the engine in one call.
 */
#include "framework/FrameworkTypes.h"

#include "framework/InstantMessage.h"
#include "framework/PlayerManager.h"

namespace game {

void RegisterFrameworkTypes() {
    engine::RegisterTypes<InstantMessage, NestedEvent, PlayerManager>();
}

} // namespace game
