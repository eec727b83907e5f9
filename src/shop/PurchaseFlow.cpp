/*
 * Takes one purchase at a time from the request to its result. Start stores it in m_purchase and
 * blocks input, TryPurchase compares the price with the balance, and FinishPurchase empties
 * m_purchase, reports the result and lifts the block. Begin enters this path through the buttons
 * of a popup, BeginNoPopup directly. Missing coins lead to a second popup that comes back to
 * TryPurchase once a pack is bought, while missing diamonds cancel. Button and advert callbacks
 * can arrive after the purchase has ended, so the methods they reach check m_purchase first.
 */
#include "shop/PurchaseFlow.h"

#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AdvertManager.h"
#include "shop/PurchaseDialogsHandler.h"
#include "ui/SimplePopup.h"

namespace game {

using engine::Bind;

namespace {

void BlockInput(bool block) {
    if (PopupManager* const popups = PopupManager::Instance())
        popups->EnableInputBlocker(block);
}

// The player didn't send it away, whatever its closing looks like.
void CloseQuietly(Popup* popup, bool atOnce) {
    if (!popup)
        return;
    // The flag has to be cleared before Close, or the closing would count as the player's and call
    // the purchase off. Only a SimplePopup has it; other popups are just closed.
    if (auto* const question = dynamic_cast<SimplePopup*>(popup))
        question->SetPlayerClosed(false);
    if (atOnce)
        popup->SetInstantClose(true);
    popup->Close();
}

} // namespace

SimplePopup* PurchaseFlow::Begin(std::shared_ptr<Purchaseable> item, const PurchaseCallback& whenDone, AdPlacementType advert,
                                 const engine::Delegate<Popup*>& interruptClose) {
    Start({.item = item, .whenDone = whenDone, .advert = advert, .interruptClose = interruptClose});
    // An item that costs nothing gets no buy button, which leaves the advert, if one is ready, as
    // the way to obtain it.
    const bool costsSomething = item->CoinCost > 0 || item->DiamondCost > 0;
    const bool canWatchAd = advert != AdPlacementType::None && AdvertManager::IsAdvertReady(advert);
    SimplePopup* const popup = m_dialogs.CreateSpendPopup(
        *item, {.buy = costsSomething ? Bind<&PurchaseFlow::BuyPressed>(this) : engine::Delegate<Popup&>(),
                .watchAd = canWatchAd ? Bind<&PurchaseFlow::WatchAd>(this) : engine::Delegate<Popup&>(),
                .closedByPlayer = Bind<&PurchaseFlow::ClosedByPlayer>(this)});
    // Without a popup nobody could answer, so the caller is told Cancelled before Begin returns
    // null.
    if (!popup)
        AbortPurchase(nullptr);
    else if (m_purchase)
        m_purchase->popup = popup;
    return popup;
}

// Everything up to the first popup happens within this call, so whenDone may already have run when
// it returns.
void PurchaseFlow::BeginNoPopup(std::shared_ptr<Purchaseable> item, const PurchaseCallback& whenDone, const Source& source) {
    Start({.item = std::move(item),
           .whenDone = whenDone,
           .interruptClose = {},
           .keepsPopupOpen = source.staysOpen,
           .mayConvertDiamonds = source.mayConvertDiamonds});
    TryPurchase(source.popup);
}

void PurchaseFlow::Start(Purchase purchase) {
    while (m_purchase) // whoever is called off may begin another one
        AbortPurchase(m_purchase->popup.Get());
    m_purchase = std::make_shared<Purchase>(std::move(purchase));
    BlockInput(true);
}

void PurchaseFlow::CallOff() {
    if (m_purchase && !AdvertManager::IsShowingAdvert())
        AbortPurchase(m_purchase->popup.Get());
}

// Reads the balance anew on each pass, so a bought pack is counted and a changed price is
// respected. Coins come first because a shortage of them can be mended: a cost of 300 with 250
// owned asks for the missing 50.
void PurchaseFlow::TryPurchase(Popup* popup) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!m_purchase)
        return;
    if (!profile)
        return AbortPurchase(popup);
    if (const int32_t missing = m_purchase->item->CoinCost - profile->GetSoftCurrency(); missing > 0)
        return GetMissingCoins(popup, missing);
    // The spend popup offers no buy button while diamonds are missing, so this concerns purchases
    // without a popup and prices or balances that have changed since.
    if (profile->GetHardCurrency() < m_purchase->item->DiamondCost)
        return AbortPurchase(popup);
    if (m_purchase->interruptClose)
        m_purchase->interruptClose(popup);
    else
        CloseQuietly(popup, false);
    FinishPurchase(Result::Success);
}

void PurchaseFlow::GetMissingCoins(Popup* popup, int32_t coins) {
    // The exchange uses the permission up: the popup that led here may stay open for the first
    // shortage only.
    if (!std::exchange(m_purchase->keepsPopupOpen, false))
        CloseQuietly(popup, true);
    m_purchase->interruptClose = nullptr; // it is for the popup that has just closed
    // Holds the fliers back while coins are being bought. FinishPurchase releases them with false,
    // whatever the result.
    m_delayCurrencyFliers(true);
    m_purchase->popup = m_dialogs.NotEnoughSoftCurrencyPopup(coins, Bind<&PurchaseFlow::TryAgain>(this),
                                                             Bind<&PurchaseFlow::ClosedByPlayer>(this));
    if (!m_purchase->popup)
        AbortPurchase(nullptr);
}

void PurchaseFlow::AbortPurchase(Popup* popup) {
    CloseQuietly(popup, false);
    FinishPurchase(Result::Cancelled);
}

// The callback may begin the next purchase at once.
void PurchaseFlow::FinishPurchase(Result result) {
    // m_purchase is emptied before anything is reported, so a purchase begun in whenDone doesn't
    // call off the one that is just ending, and a second call for the same purchase finds nothing
    // and returns. The local pointer keeps the data alive during the callback.
    const std::shared_ptr<Purchase> purchase = std::exchange(m_purchase, nullptr);
    if (!purchase)
        return;
    m_delayCurrencyFliers(false);
    // The conversion comes before whenDone, so the callback already finds the changed balance when
    // it takes the price.
    if (result == Result::Success)
        ConvertDiamonds(*purchase);
    try {
        purchase->whenDone(result);
    } catch (...) {
        // Caught here so that input is released below even if the callback throws.
        engine::LogCurrentException("end of a purchase");
    }
    BlockInput(false);
}

void PurchaseFlow::ConvertDiamonds(const Purchase& purchase) {
    if (!purchase.mayConvertDiamonds || purchase.diamondsAdded < 1)
        return;
    Transaction conversion(TransactionType::CurrencyCurrency, TransactionEnvironment::ShortfallFlow);
    conversion.items.emplace_back(PlayerProfile::ms_HardCurrencyID, 0, purchase.diamondsAdded);
    conversion.items.emplace_back(PlayerProfile::ms_SoftCurrencyID, purchase.coinsRemoved);
    PlayerManager::CurrentProfile()->Inventory.ApplyTransaction(conversion);
}

// Example: with 100 coins to pay, a call with 40 and 4 leaves 60 coins and adds 4 diamonds. The
// coin price stops at 0. The totals add up over several calls for ConvertDiamonds, and the item is
// shared with the caller, who therefore sees the new price too.
void PurchaseFlow::AdjustPurchaseStack(int32_t coinsToRemove, int32_t diamondsToAdd) {
    if (!m_purchase)
        return;
    m_purchase->coinsRemoved += coinsToRemove;
    m_purchase->diamondsAdded += diamondsToAdd;
    Purchaseable& item = *m_purchase->item;
    if (item.CoinCost >= 1)
        item.CoinCost = std::max(item.CoinCost - coinsToRemove, 0);
    if (diamondsToAdd >= 1)
        item.DiamondCost += diamondsToAdd;
}

void PurchaseFlow::WatchAd() {
    if (m_purchase)
        AdvertManager::ShowReward(m_purchase->advert, Bind<&PurchaseFlow::AdvertWatched>(this),
                                  Bind<&PurchaseFlow::AdvertFailed>(this));
}

// The advert is the payment, so neither the balance check nor the conversion takes place, and the
// caller learns from WatchedAd that there is no price to take.
void PurchaseFlow::AdvertWatched() {
    if (!m_purchase)
        return;
    CloseQuietly(m_purchase->popup.Get(), false);
    FinishPurchase(Result::WatchedAd);
}

// The offer stands; sending it away calls the purchase off.
void PurchaseFlow::AdvertFailed() {
    if (auto* const popup = m_purchase ? dynamic_cast<SimplePopup*>(m_purchase->popup.Get()) : nullptr)
        popup->SetPlayerClosed(true);
}

} // namespace game
