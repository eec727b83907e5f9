/*
 * Reduces the backend's instances to one per offer and puts them in display order. It sorts twice:
 * first by offer, so that one pass over neighbours can pick the instance, then by what the player
 * sees. The offers must not be null.
 */
#include "shop/ShopOfferOrder.h"

#include <algorithm>
#include <tuple>

namespace game {

namespace {

using Offer = std::shared_ptr<ShopOfferInstance>;

// The instances of an offer together, the best one first.
bool ComesFirst(const Offer& a, const Offer& b) {
    return std::tie(a->OfferID, a->ShopPriority, a->OfferInstanceID) < std::tie(b->OfferID, b->ShopPriority, b->OfferInstanceID);
}

bool IsShownFirst(const Offer& a, const Offer& b) {
    return std::tie(a->ClientInfo.OfferType, a->DisplayPriority, a->OfferInstanceID) <
           std::tie(b->ClientInfo.OfferType, b->DisplayPriority, b->OfferInstanceID);
}

} // namespace

ShopOffers ShopOfferOrder::Filter(ShopOffers offers, const std::function<bool(const std::string&)>& isKnownProduct) {
    // Counted before anything is erased, so a taken gift unlocks its upsells even if it is itself
    // left out.
    const bool hasDailyGift =
        std::ranges::any_of(offers, [](const Offer& offer) { return offer->IsDailyGift() && offer->PurchaseCount > 0; });
    std::erase_if(offers, [&](const Offer& offer) {
        const auto isUnknown = [&](const ShopOfferCost& cost) { return cost.IsIAP() && !isKnownProduct(cost.IAP); };
        return isUnknown(offer->BaseCost) || isUnknown(offer->InstanceCost) ||
               (offer->ClientInfo.IsDailyGiftUpsell && !hasDailyGift);
    });
    std::ranges::sort(offers, ComesFirst);

    ShopOffers chosen;
    // With priorities 1 and 2 sold out and 3 and 4 open, 1 is taken, 2 skipped, 3 replaces 1, and
    // 4 is skipped. If all are sold out, 1 stays.
    for (Offer& offer : offers) {
        if (chosen.empty() || chosen.back()->OfferID != offer->OfferID)
            chosen.push_back(std::move(offer));
        else if (chosen.back()->PurchaseLimitReached() && !offer->PurchaseLimitReached())
            chosen.back() = std::move(offer);
    }
    std::ranges::sort(chosen, IsShownFirst);
    return chosen;
}

} // namespace game
