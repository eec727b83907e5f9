#include "shop/ShopOfferUtils.h"

#include "match3/rules/Match3Settings.h"

namespace game {

namespace {
constexpr int32_t kPercent = 100;
}

int32_t ShopOfferUtils::AdjustedPrice(int32_t base, int32_t discount) {
    const int32_t price = (kPercent - discount) * base;
    return price < kPercent && base > 0 ? 1 : price / kPercent;
}

int32_t ShopOfferUtils::AdjustedQuantity(int32_t base, int32_t extraFree) {
    return (kPercent + extraFree) * base / kPercent;
}

std::vector<ShopOfferItem> ShopOfferUtils::AdjustedItems(const std::vector<ShopOfferItem>& base, int32_t extraFree) {
    std::vector<ShopOfferItem> items = base;
    for (ShopOfferItem& item : items)
        item.Quantity = AdjustedQuantity(item.Quantity, extraFree);
    return items;
}

int32_t ShopOfferUtils::ExtraFree(int32_t base, int32_t now) {
    return base == 0 || base >= now ? 0 : (now - base) * kPercent / base;
}

int32_t ShopOfferUtils::CalcDiscount(int64_t base, int64_t now) {
    return now < base ? int32_t(kPercent - now * kPercent / base) : 0;
}

ShopOfferUtils::Price ShopOfferUtils::CalculateCost(const ShopOfferInstance& offer) {
    const SingleTypeCost price = offer.GetCost().ToSingleType(offer.VideoAd);
    const SingleTypeCost oldPrice = offer.GetBaseCost().GetCost().ToSingleType(offer.VideoAd);
    const ShopOfferCost& own = offer.InstanceCost;
    const bool isComputed = price.type == oldPrice.type && (own.Discount == 0 || own.IsIAP());
    return {{price.type, price.text, oldPrice.type, oldPrice.text},
            isComputed ? CalcDiscount(oldPrice.amount, price.amount) : own.Discount};
}

int32_t ShopOfferUtils::Convert(int32_t amount, CurrencyType from, CurrencyType to) {
    const int32_t rate = Match3Settings::Instance().CoinToGemRate;
    if (from == CurrencyType::Diamonds && to == CurrencyType::Coins)
        return amount * rate;
    if (from == CurrencyType::Coins && to == CurrencyType::Diamonds)
        return rate == 0 ? 0 : (amount + rate - 1) / rate;
    return 0;
}

} // namespace game
