#include "services/NotificationManager.h"

namespace game {

void NotificationManager::Describe(engine::Describer<NotificationManager>& type) {
    type.Base<Component>();
}

void NotificationManager::RequestPermission_FreeBox(int64_t /*secondsBetweenFreeGifts*/) {}

} // namespace game
