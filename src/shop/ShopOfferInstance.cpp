#include "shop/ShopOfferInstance.h"

#include "framework/ParseEnum.h"
#include "shop/ShopOfferUtils.h"

#include <stdexcept>

namespace game {

void ClientShopOffer::Describe(engine::Describer<ClientShopOffer>& type) {
    type.Field<&ClientShopOffer::OfferType>("OfferType")
        .Field<&ClientShopOffer::Icon>("Icon")
        .Field<&ClientShopOffer::Name>("Name")
        .Field<&ClientShopOffer::IsDailyGiftUpsell>("IsDailyGiftUpsell");
}

void ShopOfferItem::Describe(engine::Describer<ShopOfferItem>& type) {
    type.Field<&ShopOfferItem::Type>("Type")
        .Field<&ShopOfferItem::ID>("ID")
        .Field<&ShopOfferItem::Quantity>("Quantity")
        .Field<&ShopOfferItem::Tags>("Tags");
}

void ShopOfferCost::Describe(engine::Describer<ShopOfferCost>& type) {
    type.Field<&ShopOfferCost::Type>("Type")
        .Field<&ShopOfferCost::Diamonds>("Diamonds")
        .Field<&ShopOfferCost::Coins>("Coins")
        .Field<&ShopOfferCost::Discount>("Discount")
        .Field<&ShopOfferCost::IAP>("IAP");
}

ShopOfferItem::ItemType ShopOfferItem::ItemTypeEnum() const {
    return ParseEnum<ItemType>(Type);
}

Cost ShopOfferItem::GetCost() const {
    switch (ItemTypeEnum()) {
    case ItemType::Currency:
        if (ID == "coins")
            return {0, ShopOfferUtils::Convert(Quantity, CurrencyType::Coins, CurrencyType::Diamonds), {}};
        if (ID == "diamonds")
            return {ShopOfferUtils::Convert(Quantity, CurrencyType::Diamonds, CurrencyType::Coins), 0, {}};
        throw std::invalid_argument("Unhandled currency: " + ID);
    case ItemType::CatalogueItem:
        throw std::invalid_argument("Unknown catalogue item: " + ID);
    case ItemType::Booster:
        throw std::invalid_argument("Unknown booster: " + ID);
    case ItemType::TaggedItem:
        throw std::invalid_argument("Tagged items have no base purchase price");
    case ItemType::Gacha:
    case ItemType::GachaSpinner:
        break;
    }
    throw std::invalid_argument("Gachas have no base purchase price");
}

ShopOfferCost::CostType ShopOfferCost::CostTypeEnum() const {
    return ParseEnum<CostType>(Type);
}

bool ShopOfferCost::IsFree() const {
    constexpr int kAll = 100;
    return (Type == "Currency" && Diamonds == 0 && Coins == 0) || (Type == "Relative" && Discount >= kAll);
}

Cost ShopOfferCost::CalcCost(const ICostable& base) const {
    switch (CostTypeEnum()) {
    case CostType::Currency:
        return {Coins, Diamonds, {}};
    case CostType::IAP:
        return {0, 0, IAP};
    case CostType::Relative:
        break;
    }
    const Cost cost = base.GetCost();
    if (!cost.IAP.empty())
        throw std::invalid_argument("Can't make relative price adjustment to IAP");
    return {ShopOfferUtils::AdjustedPrice(cost.Coins, Discount), ShopOfferUtils::AdjustedPrice(cost.Diamonds, Discount), {}};
}

ShopPurchaseType ShopOfferInstance::PurchaseType() const {
    if (InstanceCost.IsIAP())
        return ShopPurchaseType::IAP;
    if (!Items.empty() && Items[0].Type == "Gacha")
        return ShopPurchaseType::Gacha;
    if (!Items.empty() && Items[0].Type == "GachaSpinner")
        return ShopPurchaseType::GachaSpinner;
    return ShopPurchaseType::Inventory;
}

bool ShopOfferInstance::IsDailyGift() const {
    return ClientInfo.OfferType != ShopOfferType::DailyDeal && Items.size() == 1 &&
           (Items[0].Type == "Gacha" || Items[0].Type == "GachaSpinner") && BaseCost.IsFree();
}

CostUtil ShopOfferInstance::GetBaseCost() const {
    return CostUtil([baseCost = BaseCost, items = Items] { return baseCost.CalcCost(CostUtil2(items)); });
}

Cost ShopOfferInstance::GetCost() const {
    return InstanceCost.CalcCost(GetBaseCost());
}

} // namespace game
