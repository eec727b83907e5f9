// Which offers the player sees, and in which order.
#pragma once
#include "shop/ShopOfferInstance.h"

#include <functional>

namespace game {

struct ShopOfferOrder {
    // Of each offer its best instance that is not sold out, or else its best one. Offers whose product the store doesn't know are
    // left out, and so are those that come only after the daily gift while that waits.
    static ShopOffers Filter(ShopOffers offers, const std::function<bool(const std::string&)>& isKnownProduct);
};

} // namespace game
