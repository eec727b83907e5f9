/*
 * Decides a spin, books its prize, books it once more or takes it back. RequestSpin only fills in
 * a transaction and leaves the inventory alone; GiveSpin books it and completes it in place.
 * GiveSpinAgain and TakeSpinBack then work from that same transaction, so they come after
 * GiveSpin. Prize and price are lines of one transaction, told apart by what is gained and what is
 * spent.
 */
#include "rewards/wheel/SpinnerTransactions.h"

#include "backend/BrixoOstrelManager.h"
#include "backend/OstrelSettings.h"
#include "fashion/CatalogueManager.h"
#include "fashion/recommendation/BoughtItems.h"
#include "framework/BundleFiles.h"
#include "framework/InstantMessageSystem.h"
#include "match3/play/LifeManager.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "shop/ShopManager.h"
#include "ui/NetworkErrorPopup.h"

namespace game {

namespace {

// The price joins the prize as lines with nothing gained and the cost spent, so that booking and
// taking back treat both together. None when the wheel yields no prize.
std::optional<Transaction> SpinWithoutBackend(const ShopOfferInstance& offer, const GachaSpinnerDefinition& wheel,
                                              TransactionEnvironment environment, const Cost& cost) {
    Transaction transaction(TransactionType::GachaSpinner, environment);
    transaction.shopOfferInstanceID = offer.OfferInstanceID;
    if (!wheel.Spin(offer, transaction))
        return {};
    if (cost.Coins > 0)
        transaction.items.emplace_back(PlayerProfile::ms_SoftCurrencyID, 0, cost.Coins);
    if (cost.Diamonds > 0)
        transaction.items.emplace_back(PlayerProfile::ms_HardCurrencyID, 0, cost.Diamonds);
    return transaction;
}

// Endless ones, which are counted in minutes, begin at once.
void UseHearts(const Transaction& prize) {
    LifeManager* const lives = LifeManager::Instance();
    for (const InventoryItem& line : prize.items) {
        if (line.counter.Count() <= 0 || !lives)
            continue;
        // The line counts minutes and the call takes seconds: 30 gained become 1800.
        if (line.id == PlayerProfile::ms_InfiniteLivesID)
            lives->ApplyInfiniteLives(line.counter.gained * 60);
        else if (line.id == PlayerProfile::ms_livesID)
            lives->UpdateLifeCount();
    }
}

} // namespace

// The parameters are copies because the routine pauses for the backend, and references could
// outlive what they refer to. The result is shared for the same reason.
engine::Routine RequestSpin(ShopOfferInstance offer, GachaSpinnerDefinition wheel, SpinRequest request,
                            std::shared_ptr<std::optional<Transaction>> result) {
    const Cost cost = request.hasPrice ? offer.GetCost() : Cost();
    BrixoOstrelManager* const backend = BrixoOstrelManager::Instance();
    if (!backend || OstrelSettings::Get().URL.empty()) {
        *result = SpinWithoutBackend(offer, wheel, request.environment, cost);
        co_return;
    }
    const auto output = std::make_shared<OpenGachaOutput>();
    PopupManager::ShowSpinner(true);
    // The offer must have at least one item, since the first one names the wheel to the backend.
    co_yield backend->SpinGacha(GetCurrentBundleVersion("Economy"), offer.Items.front().ID, request.source, offer.OfferInstanceID,
                                cost.Coins, cost.Diamonds, offer.SpinnerUpgrades, output);
    PopupManager::ShowSpinner(false);
    if (output->m_requestOutcome.IsSuccess() && output->m_response.Transaction)
        *result = Transaction::FromBackend(*output->m_response.Transaction, request.environment);
    // A failed request and an answer without a transaction both go on to the error popup. The
    // caller must pass the result in empty, or an old value would pass for success here.
    if (*result)
        co_return;
    SimplePopupCreator popup;
    SetupNetworkErrorPopup(popup, output->m_requestOutcome);
    popup.CreatePopup();
}

bool GiveSpin(Transaction& spin, const std::string& iapProduct) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    ShopManager* const shop = ShopManager::Instance();
    if (!profile)
        return false;
    // A store purchase is completed by the shop instead of being applied here. Without a
    // ShopManager even a spin with a product goes through the inventory.
    if (!iapProduct.empty() && shop) {
        shop->CompleteDelayedTransaction(iapProduct, spin);
        // The receipt is no prize: another try takes back only those.
        std::erase_if(spin.items, [&](const InventoryItem& line) { return line.id == spin.id; });
    } else if (const auto id = profile->Inventory.ApplyTransaction2(spin)) {
        spin.id = *id; // an advert that doubles it names it
    } else {
        return false;
    }
    profile->Inventory.UnseeItems(spin);
    for (const InventoryItem& line : spin.items)
        AddBoughtItemToRecommend(*profile, line.id);
    UseHearts(spin);
    // Saved only once the items, their unseen marks and the hearts are in the profile; listeners
    // are told after that.
    PlayerManager::SavePlayerProfile();
    InstantMessageSystem::SendMessage(CatalogueManager::UNLOCKS_CHANGED);
    return true;
}

bool GiveSpinAgain(const Transaction& spin) {
    Transaction again(TransactionType::DoubleSpinnerAd, spin.AnalyticsInfo.currentEnvironment);
    // The id is derived from that of the first booking, so "42" becomes "42SpinnerDouble" and the
    // two stay distinct but related.
    again.id = spin.id + "SpinnerDouble";
    for (const InventoryItem& line : spin.items)
        if (line.counter.Count() >= 0)
            again.items.push_back(line);
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile || !profile->Inventory.ApplyTransaction(again))
        return false;
    UseHearts(again);
    return true;
}

void TakeSpinBack(const Transaction& spin) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    Transaction removal(TransactionType::RespinRemoval, TransactionEnvironment::DailyGiftRespin);
    for (const InventoryItem& line : spin.items) {
        // GiveSpin marked the prize as unseen, and that mark has to go along with the prize.
        if (line.counter.gained > 0)
            profile->Inventory.AddSeenItem(line.id);
        // Gained and spent change places: a prize of 50 gained becomes 50 spent, and a price of
        // 100 spent becomes 100 gained.
        removal.items.emplace_back(line.id, line.counter.spent, line.counter.gained);
    }
    profile->Inventory.ApplyTransaction(removal);
}

} // namespace game
