/*
 * Makes the shop's data tables and its component types known to the engine, gathered in one
 * function.
 */
#include "shop/ShopTypes.h"

#include "engine/data/Content.h"
#include "shop/AfterLevelHelper.h"
#include "shop/CurrencyRenderer.h"
#include "shop/GemFlyerBurst.h"
#include "shop/InGameRecommendationManager.h"
#include "shop/PurchaseDialogsHandler.h"
#include "shop/ShopDailyGiftNotification.h"
#include "shop/ShopManager.h"
#include "shop/ShopOfferPanelCore.h"
#include "shop/ShopScreen.h"
#include "shop/StandInStore.h"
#include "shop/TagOfferRandomise.h"

namespace game {

void RegisterShopTypes() {
    engine::RegisterTable<InGameRecommendationData>();
    engine::RegisterTable<StandInPrices>();
    // Structs that are merely fields of a listed type have no entry of their own.
    // ShopOfferPanelGroup, for example, is reached through the fields that ShopScreen describes.
    engine::RegisterTypes<AfterLevelHelper, CounterRenderer, CurrencyRenderer, GemFlyerBurst, InGameRecommendationManager,
                          ShopDailyGiftNotification, ShopManager, ShopOfferSource, StorePurchases, PurchaseDialogsHandler,
                          ShopOfferPanel, ShopOfferPanelCore, ShopScreen, TagOfferRandomise>();
}

} // namespace game
