#include "shop/ShopOfferPanelCore.h"

namespace game {

void ShopOfferPanelCore::Describe(engine::Describer<ShopOfferPanelCore>& type) {
    type.Base<Component>();
}

} // namespace game
