// The shop's offers, boxes and the prize wheel on the way to and from the backend. All members are optional, as in
// InventoryModels.h.
#pragma once
#include "backend/rest/TournamentModels.h"

namespace game::rest {

struct GetShopOffersBodyV2 {
    static void Describe(engine::Describer<GetShopOffersBodyV2>& type);

    std::optional<std::string> BundleVersion;
    std::optional<int32_t> TimezoneOffset;
    std::optional<int32_t> DevTimeOffset;
};

struct ShopOfferItemV2 {
    static void Describe(engine::Describer<ShopOfferItemV2>& type);

    std::optional<std::string> Type;
    std::optional<std::string> Id;
    std::optional<int32_t> Quantity;
};

struct ShopOfferCost {
    static void Describe(engine::Describer<ShopOfferCost>& type);

    std::optional<std::string> Type; // "Currency", "Relative" or "IAP"
    std::optional<int32_t> Diamonds;
    std::optional<int32_t> Coins;
    std::optional<int32_t> Discount; // percent off the base price
    std::optional<std::string> Iap;
};

struct ShopOfferInstanceV2 {
    static void Describe(engine::Describer<ShopOfferInstanceV2>& type);

    std::optional<std::string> OfferID;
    std::optional<std::string> OfferInstanceID;
    std::optional<std::string> TransactionID;
    std::optional<int32_t> DisplayPriority;
    std::optional<bool> VideoAd;
    std::optional<ShopOfferCost> BaseCost;
    std::optional<ShopOfferCost> InstanceCost;
    std::optional<std::vector<ShopOfferItemV2>> Items;
    std::optional<int32_t> ExtraFree; // percent
    std::optional<int32_t> Popularity;
    std::optional<int32_t> Value;
    std::optional<bool> Consumable;
    std::optional<int32_t> ShopPriority;
    std::optional<int32_t> PurchaseCount;
    std::optional<int32_t> MaxPurchaseCount;
    std::optional<std::vector<GachaSummaryItem>> GachaSummary;
    std::optional<std::vector<int32_t>> SpinnerUpgrades;
    std::optional<std::string> ClientInfo; // JSON text: how it is shown
};

struct GetShopOffersSuccessV2 {
    static void Describe(engine::Describer<GetShopOffersSuccessV2>& type);

    std::optional<std::vector<ShopOfferInstanceV2>> Offers;
    std::optional<int32_t> DailyDealRefresh; // this and the next three: seconds from now
    std::optional<int32_t> FreeGiftCountdown;
    std::optional<int32_t> FreeGiftPeriod;
    std::optional<int32_t> OfferListRefresh;
};

struct OpenGachaBody {
    static void Describe(engine::Describer<OpenGachaBody>& type);

    std::optional<std::string> BundleVersion;
    std::optional<std::string> Gacha;
    std::optional<std::string> Source; // what it is opened for
    std::optional<std::string> OfferInstanceID;
    std::optional<int32_t> TimezoneOffset;
    std::optional<int32_t> DevTimeOffset;
    std::optional<int32_t> Coins;
    std::optional<int32_t> Diamonds;
    std::optional<std::vector<int32_t>> SpinnerUpgrades;
    std::optional<std::string> DailyRewardID;
};

struct OpenGachaSuccess {
    static void Describe(engine::Describer<OpenGachaSuccess>& type);

    std::optional<InventoryTransactionInput> Transaction;
};

} // namespace game::rest
