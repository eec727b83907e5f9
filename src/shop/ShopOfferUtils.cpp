/*
 * Works out prices, quantities and discounts in whole percent, and changes coins into diamonds and
 * back. The adjusting methods go through TakePercent, which multiplies in 64 bits and drops
 * fractions.
 */
#include "shop/ShopOfferUtils.h"

#include "match3/rules/Match3Settings.h"

#include <algorithm>
#include <limits>

namespace game {

namespace {
constexpr int32_t kPercent = 100;

// Offers come from outside: what is too large for a number ends at the largest one.
int32_t TakePercent(int32_t amount, int64_t percent) {
    const int64_t result = percent * amount / kPercent;
    return int32_t(std::clamp<int64_t>(result, std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max()));
}
} // namespace

int32_t ShopOfferUtils::AdjustedPrice(int32_t base, int32_t discount) {
    const int32_t price = TakePercent(base, int64_t(kPercent) - discount);
    // With a base above 0 the price is at least 1: 3 at 90 percent off is 30 / 100 = 0, so 1.
    return price < 1 && base > 0 ? 1 : price;
}

int32_t ShopOfferUtils::AdjustedQuantity(int32_t base, int32_t extraFree) {
    return TakePercent(base, int64_t(kPercent) + extraFree);
}

std::vector<ShopOfferItem> ShopOfferUtils::AdjustedItems(const std::vector<ShopOfferItem>& base, int32_t extraFree) {
    std::vector<ShopOfferItem> items = base;
    for (ShopOfferItem& item : items)
        item.Quantity = AdjustedQuantity(item.Quantity, extraFree);
    return items;
}

int32_t ShopOfferUtils::ExtraFree(int32_t base, int32_t now) {
    // A base of 0 has no percentage and would divide by 0; from 100 to 150 gives 50.
    return base == 0 || base >= now ? 0 : int32_t((int64_t(now) - base) * kPercent / base);
}

int32_t ShopOfferUtils::CalcDiscount(int64_t base, int64_t now) {
    // The share still paid is rounded down, so the discount rounds up: 200 instead of 300 is 100 -
    // 66 = 34.
    return now < base ? int32_t(kPercent - now * kPercent / base) : 0;
}

ShopOfferUtils::Price ShopOfferUtils::CalculateCost(const ShopOfferInstance& offer) {
    const SingleTypeCost price = offer.GetCost().ToSingleType(offer.VideoAd);
    const SingleTypeCost oldPrice = offer.GetBaseCost().GetCost().ToSingleType(offer.VideoAd);
    const ShopOfferCost& own = offer.InstanceCost;
    // Amounts of different types can't be compared, so then the offer's own discount stands, as
    // does one that is set outside IAP.
    const bool isComputed = price.type == oldPrice.type && (own.Discount == 0 || own.IsIAP());
    return {{price.type, price.text, oldPrice.type, oldPrice.text},
            isComputed ? CalcDiscount(oldPrice.amount, price.amount) : own.Discount};
}

int32_t ShopOfferUtils::Convert(int32_t amount, CurrencyType from, CurrencyType to) {
    const int32_t rate = Match3Settings::Instance().CoinToGemRate;
    if (from == CurrencyType::Diamonds && to == CurrencyType::Coins)
        return TakePercent(amount, int64_t(kPercent) * rate);
    // Rounds up, so that the diamonds cover the coins: at a rate of 10, 25 coins are 34 / 10 = 3.
    if (from == CurrencyType::Coins && to == CurrencyType::Diamonds)
        return rate == 0 ? 0 : int32_t((int64_t(amount) + rate - 1) / rate);
    return 0;
}

} // namespace game
