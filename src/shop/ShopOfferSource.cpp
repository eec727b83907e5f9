/*
 * Fetches the shop's offers from the backend, falls back on those that came with the game, and
 * tells the listeners. When a new list is needed, a routine flushes the transaction log, fetches,
 * turns the answer into offers and filters them with a look at the store's products.
 * m_unfilteredOffers holds the list as it came, m_shopOffers what is shown, and m_serial rises
 * with each filtering or counted purchase. AutoRefresh starts a refresh once IsDue says so;
 * FetchAnew forces one by clearing m_isValid. Which offers were seen is kept apart, in the
 * preferences.
 */
#include "shop/ShopOfferSource.h"

#include "backend/BrixoOstrelManager.h"
#include "backend/NetUtil.h"
#include "engine/data/JsonFields.h"
#include "engine/data/Preferences.h"
#include "framework/BundleFiles.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/NotificationManager.h"
#include "shop/OfflineShop.h"
#include "shop/ShopManager.h"
#include "shop/ShopOfferOrder.h"
#include "ui/PopupManager.h"

#include <algorithm>

namespace game {

namespace {

constexpr std::string_view kSeenOffers = "BrixoSeenShopOffers";
constexpr double kTryAgain = 120;    // seconds, after a list that didn't come from the backend
constexpr double kShortestPause = 5; // after one that did, whatever it says

// The view points into the profile's own text, so whoever waits before using it must copy it, as
// FetchOffers does.
std::string_view GetOstrelID() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile ? std::string_view(profile->OstrelID) : "";
}

bool HasOstrelID() {
    const PlayerManager* const manager = PlayerManager::Instance();
    return manager && manager->HaveOstrelID();
}

// False, and what is wrong goes to the log, when the text is no JSON.
template <class T>
bool ReadText(const std::string& text, std::string source, T& value) {
    engine::Json json;
    std::string error;
    if (!engine::Json::Parse(text, json, error)) {
        engine::LogError(source + " can't be read: " + error);
        return false;
    }
    engine::JsonReader(std::move(source)).Read(json, value);
    return true;
}

ShopOfferCost ToCost(const std::optional<rest::ShopOfferCost>& input) {
    if (!input)
        return {};
    return {.Type = input->Type.value_or(""),
            .Diamonds = input->Diamonds.value_or(0),
            .Coins = input->Coins.value_or(0),
            .Discount = input->Discount.value_or(0),
            .IAP = input->Iap.value_or("")};
}

} // namespace

void ShopOfferSource::Describe(engine::Describer<ShopOfferSource>& type) {
    type.Base<Component>();
}
void ShopOfferSource::SeenOffers::Describe(engine::Describer<SeenOffers>& type) {
    type.Field<&SeenOffers::o>("o");
}

void ShopOfferSource::WhenCreated() {
    ReadText(engine::Preferences::GetText(kSeenOffers, "{}"), "The list of offers that were seen", m_seenOffers);
}

std::shared_ptr<ShopOfferInstance> ShopOfferSource::GetOffer(std::string_view offerInstanceID) const {
    const auto found =
        std::ranges::find_if(m_shopOffers, [&](const auto& offer) { return offer->OfferInstanceID == offerInstanceID; });
    return found == m_shopOffers.end() ? nullptr : *found;
}

bool ShopOfferSource::IsOnOffer(std::string_view offerInstanceID) const {
    const std::shared_ptr<ShopOfferInstance> offer = GetOffer(offerInstanceID);
    const bool isDeal = offer && offer->ClientInfo.OfferType == ShopOfferType::DailyDeal;
    // The countdown ends daily deals only; while m_dealsEnd is empty, just the purchase limit or a
    // new list takes them off.
    return offer && !offer->PurchaseLimitReached() && !(isDeal && m_dealsEnd && m_dealsEnd->IsOver());
}

void ShopOfferSource::Refresh() {
    if (!m_isRefreshing)
        StartRoutine(RefreshOffers());
}

void ShopOfferSource::AutoRefresh() {
    if (HasOstrelID() && IsDue() && !PopupManager::IsAnyOpen())
        Refresh();
}

// Due when the countdown is over, when the network is back after a lack of it, or when a known
// player has no valid list of their own. Without an ID a fetch leaves m_isValid false, so the last
// case must ask for one, or the list would be due for ever.
bool ShopOfferSource::IsDue() const {
    return m_refresh.IsOver() || (m_lacksNetwork && NetUtil::HasNetwork()) ||
           (HasOstrelID() && (!m_isValid || m_ostrelID != GetOstrelID()));
}

engine::Routine ShopOfferSource::RefreshOffers() {
    // Clears the flag however the routine ends, even if it is destroyed while it waits; otherwise
    // Refresh would never start another.
    struct Running {
        bool& flag;
        ~Running() { flag = false; }
    } running{m_isRefreshing};
    m_isRefreshing = true;
    if (m_unfilteredOffers.empty()) { // the packs of the game are there while the backend thinks
        m_unfilteredOffers = OfflineShop::Instance().OfflineOffers();
        FilterOffers();
    }
    Tell(); // whoever came since the last time
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!m_isValid || m_isOffline || IsDue() || (profile && profile->Inventory.TransactionLogLength() > 0)) {
        // The log is sent before the list is asked for, so that the answer can take those
        // transactions into account. If the player changed during the wait, the list is for
        // someone else and both steps run again. Without an ID m_isValid is false, which ends the
        // loop.
        do {
            co_yield BrixoOstrelManager::Instance()->FlushToServer(
                std::make_shared<BrixoOstrelManager::FlushTransactionLogResult>());
            co_yield FetchOffers();
        } while (m_isValid && m_ostrelID != GetOstrelID()); // the player became another one meanwhile
        Tell();
    }
}

engine::Routine ShopOfferSource::FetchOffers() {
    const auto output = std::make_shared<GetShopOffersOutput>();
    const bool isKnown = HasOstrelID();
    // A copy from before the wait: RefreshOffers compares it with the ID of a later moment to
    // notice a change of player.
    const std::string ostrelID(GetOstrelID());
    if (isKnown)
        co_yield BrixoOstrelManager::Instance()->GetShopOffers(GetCurrentBundleVersion("Economy"), output);
    m_isValid = isKnown;
    m_ostrelID = ostrelID;
    // TakeOver runs only after a successful request. When it returns false it may already have
    // emptied the list and set the countdown, so both are set again below.
    m_isOffline = !output->m_requestOutcome.IsSuccess() || !TakeOver(output->m_response);
    if (m_isOffline) {
        m_unfilteredOffers = OfflineShop::Instance().OfflineOffers();
        m_refresh = {kTryAgain};
    }
    m_lacksNetwork = m_isOffline && !NetUtil::HasNetwork();
    FilterOffers();
}

// False for an answer that was spoilt on its way: no list, or one with nothing in it that makes sense.
bool ShopOfferSource::TakeOver(const rest::GetShopOffersSuccessV2& response) {
    if (!response.Offers)
        return false;
    // At least 5 seconds, so that a missing or tiny value doesn't cause a stream of requests: 0
    // gives 5, 3600 stays 3600.
    m_refresh = {std::max(kShortestPause, double(response.OfferListRefresh.value_or(0)))};
    m_dealsEnd = response.DailyDealRefresh ? std::optional(Countdown{double(*response.DailyDealRefresh)}) : std::nullopt;
    m_dailyGift = {double(response.FreeGiftCountdown.value_or(0))};
    m_timeBetweenDailyGifts = response.FreeGiftPeriod.value_or(0);
    m_isGiftTimeKnown = true;
    m_unfilteredOffers.clear();
    for (const rest::ShopOfferInstanceV2& input : *response.Offers)
        if (auto offer = FromBackend(input))
            m_unfilteredOffers.push_back(std::move(offer));
    // An empty list is a proper answer. Of three offers one usable is enough, but with none the
    // game's own offers take over.
    return response.Offers->empty() || !m_unfilteredOffers.empty();
}

std::shared_ptr<ShopOfferInstance> ShopOfferSource::FromBackend(const rest::ShopOfferInstanceV2& input) {
    auto offer = std::make_shared<ShopOfferInstance>();
    offer->OfferID = input.OfferID.value_or("");
    offer->OfferInstanceID = input.OfferInstanceID.value_or("");
    offer->TransactionID = input.TransactionID.value_or("");
    offer->DisplayPriority = input.DisplayPriority.value_or(0);
    offer->BaseCost = ToCost(input.BaseCost);
    offer->InstanceCost = ToCost(input.InstanceCost);
    offer->ExtraFree = input.ExtraFree.value_or(0);
    offer->Popularity = input.Popularity.value_or(0);
    offer->Value = input.Value.value_or(0);
    offer->Consumable = input.Consumable.value_or(false);
    offer->ShopPriority = input.ShopPriority.value_or(0);
    offer->PurchaseCount = input.PurchaseCount.value_or(0);
    offer->MaxPurchaseCount = input.MaxPurchaseCount.value_or(0);
    offer->VideoAd = input.VideoAd.value_or(false);
    if (!ReadText(input.ClientInfo.value_or(""), "The offer \"" + offer->OfferInstanceID + "\"", offer->ClientInfo))
        return nullptr;
    if (input.Items)
        for (const rest::ShopOfferItemV2& item : *input.Items)
            offer->Items.push_back({item.Type.value_or(""), item.Id.value_or(""), item.Quantity.value_or(0), {}});
    if (offer->PurchaseType() == ShopPurchaseType::Gacha && input.GachaSummary)
        offer->GachaSummary = *input.GachaSummary;
    if (offer->PurchaseType() == ShopPurchaseType::GachaSpinner && input.SpinnerUpgrades)
        offer->SpinnerUpgrades = *input.SpinnerUpgrades;
    if (!offer->IsSound())
        return nullptr;
    if (offer->IsDailyGift()) {
        // Reads VideoAd as it was sent, so it must come before the next line, which may clear it.
        // One purchase is enough for the cooldown unless a video ad came with the gift.
        offer->InCooldown = offer->PurchaseCount > 0 && !offer->VideoAd;
        offer->VideoAd = offer->VideoAd && offer->GetCost().IsFree();
    }
    return offer;
}

void ShopOfferSource::FilterOffers() {
    m_shopOffers = ShopOfferOrder::Filter(m_unfilteredOffers, [](const std::string& product) {
        return ShopManager::Instance()->LookupIAPProduct(product).has_value();
    });
    // Listeners tell lists apart by this number, but hear of it only when Tell runs, which doesn't
    // happen here.
    ++m_serial;
}

void ShopOfferSource::CountPurchase(std::string_view offerInstanceID) {
    if (offerInstanceID.empty())
        return;
    const std::shared_ptr<ShopOfferInstance> offer = GetOffer(offerInstanceID);
    const ShopOfferType type = offer ? offer->ClientInfo.OfferType : ShopOfferType::None;
    // An unknown offer has the type None, so the pointer is used only when there is one. Other
    // types aren't counted here and wait for the backend's numbers.
    if (type == ShopOfferType::DailyDeal || type == ShopOfferType::DailyGift) {
        ++offer->PurchaseCount;
        offer->DisableTimer |= type == ShopOfferType::DailyGift;
        offer->InCooldown |= type == ShopOfferType::DailyGift;
        // The list holds the same instances with changed content, so it needs a new number to
        // count as new.
        ++m_serial;
        Tell();
    }
    FetchAnew();
}

void ShopOfferSource::FetchAnew() {
    if (m_isRefreshing)
        return;
    m_isValid = false;
    Refresh();
}

bool ShopOfferSource::IsOfferNew(const ShopOfferInstance& offer) const {
    return std::ranges::find(m_seenOffers.o, offer.OfferInstanceID) == m_seenOffers.o.end();
}

void ShopOfferSource::MarkOfferSeen(const ShopOfferInstance& offer) {
    if (!IsOfferNew(offer))
        return;
    // Once a run, at the first new offer marked, IDs that aren't in the present list go.
    // WhenCreated would be too early: m_shopOffers is still empty there and every ID would look
    // gone.
    if (!std::exchange(m_hasForgottenOld, true))
        std::erase_if(m_seenOffers.o, [this](const std::string& id) { return !GetOffer(id); });
    m_seenOffers.o.push_back(offer.OfferInstanceID);
    engine::Preferences::SetText(kSeenOffers, engine::WriteJson(m_seenOffers).Write());
}

double ShopOfferSource::GetDailyDealTime() const {
    return m_dealsEnd ? m_dealsEnd->GetTimeLeft() : 0;
}
double ShopOfferSource::GetDailyGiftTime() const {
    return m_dailyGift.GetTimeLeft();
}

void ShopOfferSource::AskForNotifications() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (m_isAsking || !profile || profile->NotificationSettings.AllowNotifications)
        return;
    m_isAsking = true;
    // Makes the routine wait for a fresh answer, not an earlier one: only TakeOver sets this
    // again, and the refresh that leads there must be started elsewhere.
    m_isGiftTimeKnown = false;
    StartRoutine(AskOnceTimeIsKnown());
}

engine::Routine ShopOfferSource::AskOnceTimeIsKnown() {
    constexpr int kMostLooks = 20;
    // Looks up to 20 times, 0.1 seconds apart, so it waits about 2 seconds at most, and less
    // without a network.
    for (int i = 0; i < kMostLooks && !m_isGiftTimeKnown && NetUtil::IsConnectedToNetwork(); ++i)
        co_yield engine::Seconds(0.1);
    m_isAsking = false;
    if (PopupManager::IsAnyOpen())
        co_return; // the player has gone on: the next gift comes tomorrow
    NotificationManager::RequestPermission_FreeBox(m_timeBetweenDailyGifts);
}

} // namespace game
