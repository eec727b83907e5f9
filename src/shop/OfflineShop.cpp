/*
 * Builds a small shop from the bundled file, to be used without the backend. The Describe methods
 * tie the members to the names in the file, and nested types bring their own. At first use the
 * file is read into a ShopFile, whose offers ToOfflineOffers filters and flattens into the same
 * ShopOfferInstance the rest of the shop works with. The ShopFile is then dropped; only the offers
 * and the bundle's version stay.
 */
#include "shop/OfflineShop.h"

#include "framework/JSONBundle.h"

namespace game {

namespace {

// PurchaseType belongs to ShopOfferInstance, so a temporary one is filled with just the cost and
// the items. It takes the offer's own cost, not that of a variant, so the answer holds for the
// offer as a whole. Coins for real money fail, as do diamonds paid from the inventory.
bool IsCurrencyPack(const ShopOfferDefinition& offer) {
    ShopOfferInstance whole;
    whole.InstanceCost = offer.Cost;
    whole.Items = offer.Items;
    const ShopPurchaseType purchase = whole.PurchaseType();
    return (offer.ClientInfo.OfferType == ShopOfferType::Diamonds && purchase == ShopPurchaseType::IAP) ||
           (offer.ClientInfo.OfferType == ShopOfferType::Coins && purchase == ShopPurchaseType::Inventory);
}

} // namespace

void ShopOfferDefinition::Instance::Describe(engine::Describer<Instance>& type) {
    type.Field<&Instance::OfferInstanceID>("OfferInstanceID")
        .Field<&Instance::ExtraFree>("ExtraFree")
        .Field<&Instance::Cost>("Cost")
        .Field<&Instance::DisplayPriority>("DisplayPriority")
        .Field<&Instance::Popularity>("Popularity")
        .Field<&Instance::Value>("Value")
        .Field<&Instance::ShopPriority>("ShopPriority")
        .Field<&Instance::DateRanges>("DateRanges")
        .Field<&Instance::Tags>("Tags")
        .Field<&Instance::Weight>("Weight")
        .Field<&Instance::Cooldown>("Cooldown")
        .Field<&Instance::MaxPurchases>("MaxPurchases")
        .Field<&Instance::Timer>("Timer");
}

void ShopOfferDefinition::Describe(engine::Describer<ShopOfferDefinition>& type) {
    type.Field<&ShopOfferDefinition::OfferID>("OfferID")
        .Field<&ShopOfferDefinition::Items>("Items")
        .Field<&ShopOfferDefinition::Cost>("Cost")
        .Field<&ShopOfferDefinition::DailyDeal>("DailyDeal")
        .Field<&ShopOfferDefinition::ClientInfo>("ClientInfo")
        .Field<&ShopOfferDefinition::Instances>("Instances");
}

void ShopScheduleRule::TagRestriction::Describe(engine::Describer<TagRestriction>& type) {
    type.Field<&TagRestriction::Tags>("Tags").Field<&TagRestriction::Min>("Min").Field<&TagRestriction::Max>("Max");
}

void ShopScheduleRule::Modifiers::Describe(engine::Describer<Modifiers>& type) {
    type.Field<&Modifiers::NumDailyDeals>("NumDailyDeals")
        .Field<&Modifiers::OfferRotationPeriod>("OfferRotationPeriod")
        .Field<&Modifiers::DefaultBoosterCooldown>("DefaultBoosterCooldown")
        .Field<&Modifiers::DefaultWardrobeCooldown>("DefaultWardrobeCooldown")
        .Field<&Modifiers::DefaultGachaCooldown>("DefaultGachaCooldown");
}

void ShopScheduleRule::Describe(engine::Describer<ShopScheduleRule>& type) {
    type.Field<&ShopScheduleRule::Priority>("Priority")
        .Field<&ShopScheduleRule::Slots>("Slots")
        .Field<&ShopScheduleRule::ShopModifiers>("ShopModifiers")
        .Field<&ShopScheduleRule::DateRanges>("DateRanges")
        .Field<&ShopScheduleRule::Weight>("Weight")
        .Field<&ShopScheduleRule::Tags>("Tags");
}

void ShopOfferSchedule::Describe(engine::Describer<ShopOfferSchedule>& type) {
    type.Field<&ShopOfferSchedule::Rules>("Rules");
}

void ShopFile::Describe(engine::Describer<ShopFile>& type) {
    // The schedule is read along with the rest, but ToOfflineOffers looks only at the offers.
    type.Field<&ShopFile::Version>("Version").Field<&ShopFile::offers>("offers").Field<&ShopFile::schedule>("schedule");
}

const OfflineShop& OfflineShop::Instance() {
    static const OfflineShop shop = [] {
        OfflineShop loaded;
        ShopFile file;
        // Offers and version are set together: if loading fails, both stay empty.
        if (JSONBundle("Economy", "Shop.json").LoadBundle(file)) {
            loaded.m_offers = ToOfflineOffers(file);
            loaded.m_bundleVersion = GetCurrentBundleVersion("Economy");
        }
        return loaded;
    }();
    return shop;
}

// Gives one result per variant that passes, in the order of the file. An offer with three
// variants, one of them with dates, yields two at most, both with the same OfferID but each with
// the OfferInstanceID of its variant.
ShopOffers OfflineShop::ToOfflineOffers(const ShopFile& file) {
    ShopOffers offers;
    for (const ShopOfferDefinition& offer : file.offers) {
        if (offer.DailyDeal || !IsCurrencyPack(offer))
            continue;
        for (const ShopOfferDefinition::Instance& instance : offer.Instances) {
            // Any date range rules a variant out, even one that includes today, since the list is
            // built once and not checked against the clock again.
            if (!instance.DateRanges.empty())
                continue;
            auto result = std::make_shared<ShopOfferInstance>();
            result->OfferID = offer.OfferID;
            result->OfferInstanceID = instance.OfferInstanceID;
            result->DisplayPriority = instance.DisplayPriority;
            result->BaseCost = offer.Cost;
            // The variant's own price is kept beside the offer's base price, so the two can
            // differ. Cooldown, MaxPurchases and Timer are not carried over.
            result->InstanceCost = instance.Cost;
            result->Items = offer.Items;
            result->ExtraFree = instance.ExtraFree;
            result->Popularity = instance.Popularity;
            result->Value = instance.Value;
            // Set for all of them, as the definition has no such field: packs of currency can be
            // bought again and again.
            result->Consumable = true;
            result->ShopPriority = instance.ShopPriority;
            result->ClientInfo = offer.ClientInfo;
            // Asked last, when all fields are filled in. A variant that fails is left out without
            // a word, and the others still go in.
            if (result->IsSound())
                offers.push_back(std::move(result));
        }
    }
    return offers;
}

} // namespace game
