/*
 * Adds prices up and turns a price into what its label shows.
 */
#include "player/Cost.h"

#include "player/InventoryServices.h"

#include <stdexcept>

namespace game {

void Cost::Accumulate(Cost& destination, const Cost& cost) {
    // Checked before anything is added, so the destination is unchanged after a throw.
    if (!destination.IAP.empty() && !cost.IAP.empty())
        throw std::invalid_argument("Cannot accumulate IAP costs");
    destination.Coins += cost.Coins;
    destination.Diamonds += cost.Diamonds;
    if (destination.IAP.empty())
        destination.IAP = cost.IAP;
}

SingleTypeCost Cost::ToSingleType(bool freeIsVideoAd) const {
    constexpr int64_t kMillion = 1'000'000;
    // Counts the currencies in use: 100 coins and 5 diamonds give 2 and throw, a free price gives
    // 0.
    if ((Coins > 0) + (Diamonds > 0) + !IAP.empty() > 1)
        throw std::invalid_argument("Multiple currency types not handled");
    // 250 coins give "250" and 250,000,000 millionths, worked out in 64 bits.
    if (Coins > 0)
        return {CurrencyType::Coins, std::to_string(Coins), Coins * kMillion};
    if (Diamonds > 0)
        return {CurrencyType::Diamonds, std::to_string(Diamonds), Diamonds * kMillion};
    if (IAP.empty())
        return {CurrencyType::Real, freeIsVideoAd ? "<WATCH_AD_BUTTON>" : "<FREE>", 0};
    if (const std::optional<StoreProduct> product = InventoryServices::Get().LookupIAPProduct(IAP))
        return {CurrencyType::Real, product->localisedPriceText, product->localisedPrice};
    // The store doesn't know the product, so an amount of 0 doesn't prove that a price is free.
    return {CurrencyType::Real, "<BUY>", 0};
}

} // namespace game
