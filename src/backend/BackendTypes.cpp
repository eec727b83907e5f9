/*
 * Makes the engine know the backend's component type, in one call.
 */
#include "backend/BackendTypes.h"

#include "backend/BrixoOstrelManager.h"

namespace game {

void RegisterBackendTypes() {
    engine::RegisterTypes<BrixoOstrelManager>();
}

} // namespace game
