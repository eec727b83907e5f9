/*
 * Works out what an offer costs and whether it can be sold at all. The worth of the items comes
 * from the catalogue, the booster settings or a currency exchange; BaseCost is applied to that
 * worth, and InstanceCost to the result, so a percentage in either builds on the price beneath it.
 * Pricing throws for what it can't handle, and IsSound turns these exceptions into a log entry and
 * false. That is why an offer should pass IsSound before other code asks for its price.
 */
#include "shop/ShopOfferInstance.h"

#include "fashion/CatalogueHandler.h"
#include "framework/ParseEnum.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "match3/rules/Match3Settings.h"
#include "shop/ShopOfferUtils.h"

#include <stdexcept>

namespace game {

namespace {

Cost ToCost(CurrencyType currency, int32_t amount) {
    if (currency == CurrencyType::Coins)
        return {amount, 0, {}};
    if (currency == CurrencyType::Diamonds)
        return {0, amount, {}};
    throw std::invalid_argument("Unhandled currency: " + GetEnumName(currency));
}

Cost GetCatalogueCost(const std::string& id) {
    const CatalogueItem* const item = CatalogueHandler::Instance()->GetCatalogueManager().m_catalogueData.Find(id);
    if (!item)
        throw std::invalid_argument("Unknown catalogue item: " + id);
    // A cost of 0 goes round ToCost, which throws for any currency but coins and diamonds, so a
    // free item may carry whatever currency it likes.
    return item->m_cost == 0 ? Cost() : ToCost(item->m_currency, item->m_cost);
}

Cost GetBoosterCost(const std::string& id, int32_t quantity) {
    const OffBoardBoosterInfo::BoosterInfo* const booster = OffBoardBoosterInfo::Instance().GetInfo(id);
    if (!booster)
        throw std::invalid_argument("Unknown booster: " + id);
    const OffBoardBoosterPurchase* const purchase =
        Match3Settings::Instance().GetOffBoardBoosterPurchase(int(booster->m_boosterType));
    if (!purchase)
        throw std::invalid_argument("No booster purchase info for booster: " + id);
    // Boosters are priced in bundles. Multiplying before dividing keeps the fraction as long as
    // possible, and the result is rounded down: 3 boosters from a bundle of 2 for 25 give 75 / 2 =
    // 37. A bundle of 0 boosters would divide by zero, so it costs nothing instead.
    const int32_t amount = purchase->m_boosterCount ? quantity * purchase->m_currencyAmount / purchase->m_boosterCount : 0;
    return ToCost(CurrencyType(purchase->m_currencyType), amount);
}

// What a newer game knows may be new to this one.
bool IsKnown(const ShopOfferItem& item) {
    switch (item.ItemTypeEnum()) {
    case ShopOfferItem::ItemType::Currency:
        return item.ID == "coins" || item.ID == "diamonds";
    case ShopOfferItem::ItemType::CatalogueItem:
        return CatalogueHandler::Instance()->GetCatalogueManager().m_catalogueData.Find(item.ID);
    case ShopOfferItem::ItemType::Booster:
        return OffBoardBoosterInfo::Instance().GetInfo(item.ID);
    // Boxes, wheels and tagged items pass without a look-up.
    default:
        return true;
    }
}

void CheckOffer(const ShopOfferInstance& offer) {
    // The type can hold a number that has no name in the enumeration; going to the name and back
    // finds only those that are listed.
    if (!FindEnum<ShopOfferType>(GetEnumName(offer.ClientInfo.OfferType)))
        throw std::invalid_argument("it is of a kind that nobody knows");
    // Only offers that hand out their items directly are checked item by item, and with the extra
    // percentage already added, as that is the quantity the player would get.
    if (offer.PurchaseType() == ShopPurchaseType::Inventory)
        for (const ShopOfferItem& item : ShopOfferUtils::AdjustedItems(offer.Items, offer.ExtraFree))
            if (item.Quantity < 1 || !IsKnown(item))
                throw std::invalid_argument("it gives " + std::to_string(item.Quantity) + " of \"" + item.ID + "\"");
    // Asking for both prices is a check in itself, since whatever can't be priced throws here.
    for (const Cost& cost : {offer.GetCost(), offer.GetBaseCost().GetCost()}) {
        if (cost.Coins < 0 || cost.Diamonds < 0)
            throw std::invalid_argument("its price is below nothing");
        cost.ToSingleType(false); // throws for a price that no label can show
    }
}

} // namespace

void ClientShopOffer::Describe(engine::Describer<ClientShopOffer>& type) {
    type.Field<&ClientShopOffer::OfferType>("OfferType")
        .Field<&ClientShopOffer::Icon>("Icon")
        .Field<&ClientShopOffer::Name>("Name")
        .Field<&ClientShopOffer::IsDailyGiftUpsell>("IsDailyGiftUpsell");
}

// Type stays plain text here and is parsed only when ItemTypeEnum is called.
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
        // Currency is worth its exchange value in the other kind: coins are priced in diamonds,
        // and diamonds in coins.
        if (ID == "coins")
            return {0, ShopOfferUtils::Convert(Quantity, CurrencyType::Coins, CurrencyType::Diamonds), {}};
        if (ID == "diamonds")
            return {ShopOfferUtils::Convert(Quantity, CurrencyType::Diamonds, CurrencyType::Coins), 0, {}};
        throw std::invalid_argument("Unhandled currency: " + ID);
    case ItemType::CatalogueItem:
        return GetCatalogueCost(ID);
    case ItemType::Booster:
        return GetBoosterCost(ID, Quantity);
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

// Compares the text itself, so it needs neither the enum nor a base price. A relative price is
// free from 100 percent off, whatever lies beneath it.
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
    // The base is asked for its price only here. With a fixed amount or a store product, items
    // that have no price of their own therefore do no harm.
    const Cost cost = base.GetCost();
    if (!cost.IAP.empty())
        throw std::invalid_argument("Can't make relative price adjustment to IAP");
    return {ShopOfferUtils::AdjustedPrice(cost.Coins, Discount), ShopOfferUtils::AdjustedPrice(cost.Diamonds, Discount), {}};
}

// The order matters: a wheel or box that costs real money counts as IAP, not by its content.
// Otherwise the first item alone decides, and an offer without items is Inventory.
ShopPurchaseType ShopOfferInstance::PurchaseType() const {
    if (InstanceCost.IsIAP())
        return ShopPurchaseType::IAP;
    if (!Items.empty() && Items[0].Type == "Gacha")
        return ShopPurchaseType::Gacha;
    if (!Items.empty() && Items[0].Type == "GachaSpinner")
        return ShopPurchaseType::GachaSpinner;
    return ShopPurchaseType::Inventory;
}

// Looks at BaseCost, not at the instance's own price, and doesn't rely on the DailyGift type: any
// single free box or wheel outside the daily deals counts.
bool ShopOfferInstance::IsDailyGift() const {
    return ClientInfo.OfferType != ShopOfferType::DailyDeal && Items.size() == 1 &&
           (Items[0].Type == "Gacha" || Items[0].Type == "GachaSpinner") && BaseCost.IsFree();
}

CostUtil ShopOfferInstance::GetBaseCost() const {
    // The lambda holds copies of the price and the items, so the result doesn't depend on this
    // offer staying alive.
    return CostUtil([baseCost = BaseCost, items = Items] { return baseCost.CalcCost(CostUtil2(items)); });
}

bool ShopOfferInstance::IsSound() const {
    try {
        CheckOffer(*this);
        return true;
    } catch (const std::exception& error) {
        engine::LogError("The offer \"" + OfferInstanceID + "\" can't be sold: " + error.what());
        return false;
    }
}

Cost ShopOfferInstance::GetCost() const {
    return InstanceCost.CalcCost(GetBaseCost());
}

} // namespace game
