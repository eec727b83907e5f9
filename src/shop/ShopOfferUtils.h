// Percentages of prices and quantities. All round down.
#pragma once
#include "shop/ShopOfferInstance.h"
#include "ui/CurrencyDisplay.h"

namespace game {

struct ShopOfferUtils {
    // A price that is lowered never gets below 1.
    static int32_t AdjustedPrice(int32_t base, int32_t discount);
    static int32_t AdjustedQuantity(int32_t base, int32_t extraFree);
    static std::vector<ShopOfferItem> AdjustedItems(const std::vector<ShopOfferItem>& base, int32_t extraFree);

    // How many percent more, or less, the new amount is; 0 the other way round.
    static int32_t ExtraFree(int32_t base, int32_t now);
    static int32_t CalcDiscount(int64_t base, int64_t now);

    // The offer's price as its label shows it, with the old one, and what it is lowered by.
    struct Price {
        CurrencyDisplay::Values values;
        int32_t discount = 0; // in percent
    };
    static Price CalculateCost(const ShopOfferInstance& offer);

    // Between coins and diamonds at the shop's rate; other currencies have none and give 0.
    static int32_t Convert(int32_t amount, CurrencyType from, CurrencyType to);
};

} // namespace game
