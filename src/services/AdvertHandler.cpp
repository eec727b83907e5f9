#include "services/AdvertHandler.h"

namespace game {

void AdvertHandler::Describe(engine::Describer<AdvertHandler>& type) {
    type.Base<Component>();
}

} // namespace game
