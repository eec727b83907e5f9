/*
 * Describes AnalyticsManager to the engine with its base and no fields.
 */
#include "services/AnalyticsManager.h"

namespace game {

void AnalyticsManager::Describe(engine::Describer<AnalyticsManager>& type) {
    type.Base<Component>();
}

} // namespace game
