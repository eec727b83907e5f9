// The offers that come with the game, for when the backend can't be reached: "Shop.json" of the bundle "Economy".
#pragma once
#include "framework/CustomDate.h"
#include "shop/ShopOfferInstance.h"

namespace game {

// An offer as the designers write it. Tags, weights, limits and dates are for the backend, which chooses the deals of a day.
struct ShopOfferDefinition {
    static void Describe(engine::Describer<ShopOfferDefinition>& type);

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
        std::vector<std::string> Tags;
        float Weight = 0;
        int32_t Cooldown = 0;
        int32_t MaxPurchases = 0;
        int32_t Timer = 0;
    };

    std::string OfferID;
    std::vector<ShopOfferItem> Items;
    ShopOfferCost Cost;
    bool DailyDeal = false;
    ClientShopOffer ClientInfo;
    std::vector<Instance> Instances;
};

// How the backend fills the shop.
struct ShopScheduleRule {
    static void Describe(engine::Describer<ShopScheduleRule>& type);

    struct TagRestriction {
        static void Describe(engine::Describer<TagRestriction>& type);

        std::vector<std::string> Tags;
        int32_t Min = 0;
        int32_t Max = 0;
    };
    struct Modifiers {
        static void Describe(engine::Describer<Modifiers>& type);

        int32_t NumDailyDeals = 0;
        int32_t OfferRotationPeriod = 0; // seconds
        int32_t DefaultBoosterCooldown = 0;
        int32_t DefaultWardrobeCooldown = 0;
        int32_t DefaultGachaCooldown = 0;
    };

    int32_t Priority = 0;
    std::vector<int32_t> Slots; // of the day's deals, from 0
    Modifiers ShopModifiers;
    std::vector<DateRange> DateRanges;
    float Weight = 0;
    std::vector<TagRestriction> Tags;
};

struct ShopOfferSchedule {
    static void Describe(engine::Describer<ShopOfferSchedule>& type);
    std::vector<ShopScheduleRule> Rules;
};

struct ShopFile {
    static void Describe(engine::Describer<ShopFile>& type);

    int32_t Version = 1;
    std::vector<ShopOfferDefinition> offers;
    ShopOfferSchedule schedule;
};

class OfflineShop {
public:
    // Read at first use. Without a good file there are no offers.
    static const OfflineShop& Instance();
    const ShopOffers& OfflineOffers() const { return m_offers; }
    const std::string& BundleVersion() const { return m_bundleVersion; } // that they came from

    // Packs of diamonds for real money and of coins for diamonds, as far as they are always on offer.
    static ShopOffers ToOfflineOffers(const ShopFile& file);

private:
    ShopOffers m_offers;
    std::string m_bundleVersion;
};

} // namespace game
