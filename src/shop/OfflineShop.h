// The offers that come with the game, for when the backend can't be reached: "Shop.json" of the bundle "Economy".
#pragma once
#include "shop/ShopOfferInstance.h"

namespace game {

// An offer as the designers write it. What only the backend needs is left out here.
struct ShopOfferDefinition {
    static void Describe(engine::Describer<ShopOfferDefinition>& type);

    struct DateRange {
        static void Describe(engine::Describer<DateRange>& type);

        std::string Start;
        std::string End;
    };
    // A variant of the offer.
    struct Instance {
        static void Describe(engine::Describer<Instance>& type);

        std::string OfferInstanceID;
        int32_t ExtraFree = 0;
        ShopOfferCost Cost;
        int32_t DisplayPriority = 0;
        int32_t Popularity = 0;
        int32_t Value = 0;
        int32_t ShopPriority = 0;
        std::vector<DateRange> DateRanges;
    };

    std::string OfferID;
    std::vector<ShopOfferItem> Items;
    ShopOfferCost Cost;
    bool DailyDeal = false;
    ClientShopOffer ClientInfo;
    std::vector<Instance> Instances;
};

struct ShopFile {
    static void Describe(engine::Describer<ShopFile>& type);
    std::vector<ShopOfferDefinition> offers;
};

class OfflineShop {
public:
    // Read at first use. Without a good file there are no offers.
    static const OfflineShop& Instance();
    const ShopOffers& OfflineOffers() const { return m_offers; }

    // Packs of diamonds for real money and of coins for diamonds, as far as they are always on offer.
    static ShopOffers ToOfflineOffers(const ShopFile& file);

private:
    ShopOffers m_offers;
};

} // namespace game
