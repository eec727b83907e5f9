#include "shop/ShopScreen.h"

namespace game {

void ShopScreen::Describe(engine::Describer<ShopScreen>& type) {
    type.Base<Component>();
}

ShopOfferPanelCore* ShopScreen::GetShopOfferPanel(std::string_view) const {
    return nullptr;
}
void ShopScreen::ScrollShopOffer(const ShopOfferPanelCore&) {}
void ShopScreen::ScrollToSection(ShopOfferType) {}

} // namespace game
