#include "shop/ShopTypes.h"

#include "shop/AfterLevelHelper.h"
#include "shop/CurrencyRenderer.h"
#include "shop/InGameRecommendationManager.h"
#include "shop/ShopManager.h"
#include "shop/ShopOfferPanelCore.h"
#include "shop/ShopScreen.h"

namespace game {

void RegisterShopTypes() {
    engine::RegisterTypes<AfterLevelHelper, CurrencyRenderer, InGameRecommendationManager, ShopManager, ShopOfferPanelCore,
                          ShopScreen>();
}

} // namespace game
