// What the shop sells, and for how much.
#pragma once
#include "backend/rest/GachaSummary.h"
#include "engine/core/Type.h"
#include "player/Cost.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace game {

enum class ShopOfferType : int32_t { DailyDeal, DailyGift, Diamonds, Coins, None };

// How an offer is bought: with real money, or for coins and diamonds.
enum class ShopPurchaseType : int32_t { IAP, Gacha, Inventory, GachaSpinner };

// How an offer is presented.
struct ClientShopOffer {
    static void Describe(engine::Describer<ClientShopOffer>& type);

    ShopOfferType OfferType = ShopOfferType::DailyDeal;
    std::string Icon;               // a thumbnail
    std::string Name;               // a term without its brackets
    bool IsDailyGiftUpsell = false; // only for who has taken the daily gift
};

// One thing that an offer gives.
struct ShopOfferItem {
    enum class ItemType { Currency, CatalogueItem, Booster, Gacha, TaggedItem, GachaSpinner };
    static void Describe(engine::Describer<ShopOfferItem>& type);

    ItemType ItemTypeEnum() const;
    // What it is worth. Throws for what has no price of its own.
    Cost GetCost() const;

    std::string Type; // the name of an ItemType
    std::string ID;
    int32_t Quantity = 0;
    std::vector<std::string> Tags;
};

// A price: an amount, a product of the store, or a percentage off the price beneath it.
struct ShopOfferCost {
    enum class CostType { Currency, Relative, IAP };
    static void Describe(engine::Describer<ShopOfferCost>& type);

    CostType CostTypeEnum() const;
    bool IsIAP() const { return Type == "IAP"; }
    bool IsFree() const;
    // Throws when a product of the store should get cheaper by a percentage.
    Cost CalcCost(const ICostable& base) const;

    std::string Type; // the name of a CostType
    int32_t Diamonds = 0;
    int32_t Coins = 0;
    int32_t Discount = 0; // in percent; below 0 it gets dearer
    std::string IAP;      // the product
};

struct ShopOfferInstance final : ICostable {
    ShopPurchaseType PurchaseType() const;
    bool IsDailyGift() const;
    bool PurchaseLimitReached() const { return MaxPurchaseCount != 0 && PurchaseCount >= MaxPurchaseCount; }

    // False, and why goes to the log, for an offer that must not be made: what it gives or costs makes no sense here.
    bool IsSound() const;
    // What it costs, and what it would cost without this instance's own price. Both throw for offers that are not sound.
    Cost GetCost() const override;
    CostUtil GetBaseCost() const;

    std::string OfferID;
    std::string OfferInstanceID;
    std::string TransactionID;
    int32_t DisplayPriority = 0; // lower first
    bool InCooldown = false;     // a daily gift that was taken
    bool VideoAd = false;        // a daily gift for an advert
    ShopOfferCost BaseCost;
    ShopOfferCost InstanceCost;
    std::vector<ShopOfferItem> Items;
    int32_t ExtraFree = 0; // percent more of every item
    int32_t Popularity = 0;
    int32_t Value = 0;
    bool Consumable = false;
    int32_t ShopPriority = 0; // among the instances of one offer, lower first
    int32_t PurchaseCount = 0;
    int32_t MaxPurchaseCount = 0;                     // 0: no limit
    std::vector<rest::GachaSummaryItem> GachaSummary; // what a box holds, as the backend tells it
    std::vector<int32_t> SpinnerUpgrades;             // of a prize wheel
    ClientShopOffer ClientInfo;
    bool DisableTimer = false;
};

using ShopOffers = std::vector<std::shared_ptr<ShopOfferInstance>>;

} // namespace game

template <>
struct engine::EnumerationNames<game::ShopOfferType> {
    static constexpr EnumerationValue values[] = {{"DailyDeal", 0}, {"DailyGift", 1}, {"Diamonds", 2}, {"Coins", 3}, {"None", 4}};
};
template <>
struct engine::EnumerationNames<game::ShopOfferItem::ItemType> {
    static constexpr EnumerationValue values[] = {{"Currency", 0}, {"CatalogueItem", 1}, {"Booster", 2},
                                                  {"Gacha", 3},    {"TaggedItem", 4},    {"GachaSpinner", 5}};
};
template <>
struct engine::EnumerationNames<game::ShopOfferCost::CostType> {
    static constexpr EnumerationValue values[] = {{"Currency", 0}, {"Relative", 1}, {"IAP", 2}};
};
