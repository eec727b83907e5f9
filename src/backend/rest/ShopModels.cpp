/*
 * Ties the members of the shop's structs to their JSON names, for the offers and for opening
 * boxes. An answer with offers nests in steps: GetShopOffersSuccessV2 lists offers, and each offer
 * holds its costs, its items and a summary of prizes. The names must match the backend's apart
 * from letter case when they are read, and are sent exactly as they stand here.
 */
#include "backend/rest/ShopModels.h"

#include "engine/core/Describe.h"

namespace game::rest {

void GetShopOffersBodyV2::Describe(engine::Describer<GetShopOffersBodyV2>& type) {
    type.Field<&GetShopOffersBodyV2::BundleVersion>("bundleVersion")
        .Field<&GetShopOffersBodyV2::TimezoneOffset>("timezoneOffset")
        .Field<&GetShopOffersBodyV2::DevTimeOffset>("devTimeOffset");
}

void ShopOfferItemV2::Describe(engine::Describer<ShopOfferItemV2>& type) {
    type.Field<&ShopOfferItemV2::Type>("type").Field<&ShopOfferItemV2::Id>("id").Field<&ShopOfferItemV2::Quantity>("quantity");
}

// Serves for both "baseCost" and "instanceCost" of an offer, so a name changed here changes in
// both.
void ShopOfferCost::Describe(engine::Describer<ShopOfferCost>& type) {
    type.Field<&ShopOfferCost::Type>("type")
        .Field<&ShopOfferCost::Diamonds>("diamonds")
        .Field<&ShopOfferCost::Coins>("coins")
        .Field<&ShopOfferCost::Discount>("discount")
        .Field<&ShopOfferCost::Iap>("iap");
}

// "gachaSummary" is read straight as a list of GachaSummaryItem, without the Id that the struct
// GachaSummary has around its items. "clientInfo" must arrive as text: JSON placed there as an
// object makes ReadModel throw, so its content has to be parsed in a second step.
void ShopOfferInstanceV2::Describe(engine::Describer<ShopOfferInstanceV2>& type) {
    type.Field<&ShopOfferInstanceV2::OfferID>("offerID")
        .Field<&ShopOfferInstanceV2::OfferInstanceID>("offerInstanceID")
        .Field<&ShopOfferInstanceV2::TransactionID>("transactionID")
        .Field<&ShopOfferInstanceV2::DisplayPriority>("displayPriority")
        .Field<&ShopOfferInstanceV2::VideoAd>("videoAd")
        .Field<&ShopOfferInstanceV2::BaseCost>("baseCost")
        .Field<&ShopOfferInstanceV2::InstanceCost>("instanceCost")
        .Field<&ShopOfferInstanceV2::Items>("items")
        .Field<&ShopOfferInstanceV2::ExtraFree>("extraFree")
        .Field<&ShopOfferInstanceV2::Popularity>("popularity")
        .Field<&ShopOfferInstanceV2::Value>("value")
        .Field<&ShopOfferInstanceV2::Consumable>("consumable")
        .Field<&ShopOfferInstanceV2::ShopPriority>("shopPriority")
        .Field<&ShopOfferInstanceV2::PurchaseCount>("purchaseCount")
        .Field<&ShopOfferInstanceV2::MaxPurchaseCount>("maxPurchaseCount")
        .Field<&ShopOfferInstanceV2::GachaSummary>("gachaSummary")
        .Field<&ShopOfferInstanceV2::SpinnerUpgrades>("spinnerUpgrades")
        .Field<&ShopOfferInstanceV2::ClientInfo>("clientInfo");
}

// The four members after "offers" are whole numbers; a text in place of one fails the reading of
// the whole answer, offers included.
void GetShopOffersSuccessV2::Describe(engine::Describer<GetShopOffersSuccessV2>& type) {
    type.Field<&GetShopOffersSuccessV2::Offers>("offers")
        .Field<&GetShopOffersSuccessV2::DailyDealRefresh>("dailyDealRefresh")
        .Field<&GetShopOffersSuccessV2::FreeGiftCountdown>("freeGiftCountdown")
        .Field<&GetShopOffersSuccessV2::FreeGiftPeriod>("freeGiftPeriod")
        .Field<&GetShopOffersSuccessV2::OfferListRefresh>("offerListRefresh");
}

// The body of both OpenGacha and SpinGacha. Members left empty are written as null and not left
// out, so a caller sets just those that its case needs.
void OpenGachaBody::Describe(engine::Describer<OpenGachaBody>& type) {
    type.Field<&OpenGachaBody::BundleVersion>("bundleVersion")
        .Field<&OpenGachaBody::Gacha>("gacha")
        .Field<&OpenGachaBody::Source>("source")
        .Field<&OpenGachaBody::OfferInstanceID>("offerInstanceID")
        .Field<&OpenGachaBody::TimezoneOffset>("timezoneOffset")
        .Field<&OpenGachaBody::DevTimeOffset>("devTimeOffset")
        .Field<&OpenGachaBody::Coins>("coins")
        .Field<&OpenGachaBody::Diamonds>("diamonds")
        .Field<&OpenGachaBody::SpinnerUpgrades>("spinnerUpgrades")
        .Field<&OpenGachaBody::DailyRewardID>("dailyRewardID");
}

// Both calls answer with this one transaction, which is empty when the backend sends none.
void OpenGachaSuccess::Describe(engine::Describer<OpenGachaSuccess>& type) {
    type.Field<&OpenGachaSuccess::Transaction>("transaction");
}

} // namespace game::rest
