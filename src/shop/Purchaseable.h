// What somebody asks the shop to sell.
#pragma once
#include "player/TransactionEnvironment.h"
#include "shop/ShopOfferInstance.h"

namespace game {

struct Purchaseable {
    std::string Id; // what kind of thing it is: it decides what the popup says
    int32_t AmountGained = 0;
    int32_t CoinCost = 0;
    int32_t DiamondCost = 0;
    std::string TransactionID;
    std::string ShopOfferInstanceID;
    std::vector<ShopOfferItem> ShopOfferItems;
    ShopOfferType OfferType = ShopOfferType::DailyDeal;
    TransactionEnvironment Environment = TransactionEnvironment::Unknown;
};

} // namespace game
