/*
 * Leads a purchase from the player's request through the store into the profile, and confirms it
 * to the store once it is saved. PurchaseItem starts the request and waits; the store answers
 * through Purchased or Failed, from where Deliver, Give and ConfirmOnceSaved carry it on.
 * m_purchasing holds the one request under way, m_unclaimed the paid purchases whose goods are
 * held back for now. The receipt travels as an item in the same transaction as the goods, so its
 * presence in the profile shows that a purchase which the store hands out again was already given.
 */
#include "shop/StorePurchases.h"

#include "framework/TimeUtil.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/InstallAttribution.h"
#include "shop/ShopOfferInstance.h"
#include "shop/WheelServices.h"
#include "ui/SimplePopupCreator.h"

#include <algorithm>

namespace game {

using engine::Bind;

namespace {

constexpr double kLook = 0.1; // seconds between two looks at what is waited for

std::string GetReceiptId(const StorePurchase& purchase) {
    return "receipt:" + purchase.receipt;
}

// Also false while there is no profile, so a caller must not take it as proof that the goods are
// still owed.
bool HasArrived(const StorePurchase& purchase) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile && profile->CheckIfOwnItem(GetReceiptId(purchase));
}

// A player who has anything counts as an old one, and gets no starting inventory.
bool IsPlayerReady() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile && !profile->Inventory.IsNewProfile();
}

// A wheel is spun here. Whoever shows it makes it stop where the transaction says.
bool SpinWheel(const IAPCatalogue::Item& item, Transaction& transaction) {
    ShopOfferInstance offer;
    offer.Items.push_back({item.Type, item.ID, item.Quantity, {}});
    return WheelServices::Get().Spin(offer, transaction);
}

// What the product holds, and its receipt at the end. None when nobody knows what it brings.
std::optional<Transaction> MakeTransaction(const StorePurchase& purchase, TransactionEnvironment environment,
                                           std::string offerInstanceID) {
    const IAPCatalogue::IAP* const product = IAPCatalogue::Instance().Get(purchase.productID);
    if (!product)
        return {};
    Transaction transaction(TransactionType::IAP, environment);
    transaction.id = GetReceiptId(purchase);
    transaction.shopOfferInstanceID = std::move(offerInstanceID);
    for (const IAPCatalogue::Item& item : product->Items)
        if (item.Type != "GachaSpinner")
            transaction.items.emplace_back(item.ID, item.Quantity);
        else if (!SpinWheel(item, transaction))
            return {};
    // The receipt has to be last: ThankPlayer takes the first item for the goods.
    transaction.items.emplace_back(GetReceiptId(purchase), 1);
    // What was gained counts in full as purchased, on the receipt's line too.
    for (InventoryItem& line : transaction.items)
        line.counter.purchased = line.counter.gained;
    return transaction;
}

void GiveGoods(PlayerProfile& profile, const Transaction& transaction) {
    // The time moves only if the inventory has accepted the transaction.
    if (profile.Inventory.ApplyTransaction(transaction))
        profile.LatestIapTime = TimeUtil::GetUnixTimestampNow();
}

std::string_view GetMessage(PurchaseFailureReason reason) {
    switch (reason) {
    case PurchaseFailureReason::PurchasingUnavailable:
        return "<PURCHASE_FAILED_UNAVAILABLE>";
    case PurchaseFailureReason::ExistingPurchasePending:
        return "<PURCHASE_FAILED_PENDING>";
    case PurchaseFailureReason::ProductUnavailable:
        return "<PURCHASE_FAILED_NO_PRODUCT>";
    case PurchaseFailureReason::PaymentDeclined:
        return "<PURCHASE_FAILED_PAYMENT_DECLINED>";
    // A cancelled purchase would land here too, but ShowErrorPopup leaves before it asks for a
    // text.
    default:
        return "<PURCHASE_FAILED_UNKNOWN>";
    }
}

void ReportToCampaigns(const StorePurchase& purchase) {
    const std::optional<StoreProduct> product = Store::Get().FindProduct(purchase.productID);
    // The price comes in millionths: 2'990'000 is reported as 2.99. Without a product in the store
    // nothing is reported.
    if (product)
        InstallAttribution::OnProcessPurchase(purchase.productID, product->currency, double(product->localisedPrice) / 1e6,
                                              purchase.document);
}

} // namespace

void StorePurchases::Describe(engine::Describer<StorePurchases>& type) {
    type.Base<Component>();
}

void StorePurchases::WhenStarted() {
    // The store may answer before this call returns, as the base class Store does with its "no
    // store".
    Store::Get().Initialise({.initialised = Bind<&StorePurchases::Initialised>(this),
                             .purchased = Bind<&StorePurchases::Purchased>(this),
                             .failed = Bind<&StorePurchases::Failed>(this)},
                            IAPCatalogue::Instance());
}

void StorePurchases::Initialised(bool hasStore) {
    m_state = hasStore ? State::Ready : State::Unavailable;
    if (hasStore)
        StoreReady.Raise();
}

std::optional<StoreProduct> StorePurchases::LookupIAPProduct(std::string_view productID) const {
    return m_state == State::Ready ? Store::Get().FindProduct(productID) : std::nullopt;
}

void StorePurchases::ShowBusy(bool isBusy) {
    // The spinner is touched only when the state changes, so the methods here can call this
    // repeatedly without minding what was shown before.
    if (std::exchange(m_isBusy, isBusy) != isBusy)
        PopupManager::ShowSpinner(isBusy);
}

// The caller reads the outcome from Success once the routine has ended. The shared pointer keeps
// the request alive over all the waits.
engine::Routine StorePurchases::PurchaseItem(std::shared_ptr<IAPEvent> purchase) {
    purchase->Success = false;
    ShowBusy(true);
    while (m_state == State::Starting)
        co_yield engine::Seconds(kLook);
    if (!LookupIAPProduct(purchase->ProductID)) {
        // The lookup fails both without a store and for an unknown product, so the state is asked
        // again to pick the right message.
        const bool hasStore = m_state == State::Ready;
        co_yield ShowErrorPopup(hasStore ? PurchaseFailureReason::ProductUnavailable
                                         : PurchaseFailureReason::PurchasingUnavailable);
        co_return;
    }
    if (!PlayerManager::Instance()->HaveOstrelID()) {
        SimplePopupCreator notice;
        notice.SetupPopupForType("<SHOP_OFFLINE_TITLE>", "<SHOP_OFFLINE_MESSAGE>", {}, SimplePopupCreator::PopupType::JustText);
        notice.AddOKButton();
        co_yield WaitForPopup(std::move(notice));
        co_return;
    }
    // One purchase at a time: a second request waits until End has cleared the first.
    while (m_purchasing)
        co_yield engine::Seconds(kLook);
    // Must be set before the store is called, since its answer is matched against this request.
    m_purchasing = purchase;
    ShowBusy(true); // the purchase before has ended it
    // Already paid for, but its goods were held back: it is given now without paying again. Give
    // may remove it from the list, so it gets a copy.
    const auto paid = std::ranges::find(m_unclaimed, purchase->ProductID, &StorePurchase::productID);
    if (paid == m_unclaimed.end())
        Store::Get().Buy(purchase->ProductID);
    else
        Give(StorePurchase(*paid), purchase);
    // Compares with its own request and not with null, because another waiting purchase may take
    // the place as soon as this one has ended.
    while (m_purchasing == purchase)
        co_yield engine::Seconds(kLook);
}

void StorePurchases::Purchased(const StorePurchase& purchase) {
    StartRoutine(Deliver(purchase));
}

engine::Routine StorePurchases::Deliver(StorePurchase purchase) {
    while (!IsPlayerReady())
        co_yield engine::Seconds(kLook);
    // A purchase whose receipt the profile already has isn't reported a second time.
    if (!HasArrived(purchase))
        ReportToCampaigns(purchase);
    const bool isExpected = m_purchasing && m_purchasing->ProductID == purchase.productID;
    // The order of the cases matters. With the receipt in the profile only the confirmation is
    // missing; otherwise the waiting request gets the goods; and what is in m_unclaimed is left
    // alone, as its goods are still to be handed over.
    if (HasArrived(purchase))
        StartRoutine(ConfirmOnceSaved(purchase));
    else if (isExpected)
        Give(purchase, m_purchasing);
    else if (std::ranges::find(m_unclaimed, purchase) == m_unclaimed.end())
        Give(purchase, std::make_shared<IAPEvent>()); // the game ended, or the player went on, before the store was through
}

void StorePurchases::Give(const StorePurchase& purchase, std::shared_ptr<IAPEvent> request) {
    const auto transaction = MakeTransaction(purchase, request->TransactionEnvironment, request->ShopOfferInstanceID);
    if (!transaction) {
        engine::LogError("Nobody knows what the product \"" + purchase.productID + "\" brings: it stays with the store");
        // Ends the request without setting Success. As the purchase isn't confirmed, the store
        // will hand it out again.
        return End(request);
    }
    const bool isDelayed = bool(request->DelayTransaction);
    if (isDelayed) {
        // The purchase may come from this very list, when PurchaseItem found it there, and must
        // not be entered twice.
        if (std::ranges::find(m_unclaimed, purchase) == m_unclaimed.end())
            m_unclaimed.push_back(purchase);
        request->DelayTransaction(purchase.productID, *transaction);
    } else {
        std::erase(m_unclaimed, purchase);
        // The notifier hears of the transaction before the inventory changes.
        request->Notifier(*transaction);
        GiveGoods(*PlayerManager::CurrentProfile(), *transaction);
        StartRoutine(ConfirmOnceSaved(purchase));
    }
    // Set before End, which is what lets the waiting PurchaseItem finish.
    request->Success = true;
    End(request);
    // Goods that are held back haven't arrived yet, so there are no thanks for them here.
    if (!isDelayed)
        ThankPlayer(*transaction);
    Bought.Raise(*request);
    request->SuccessCallback();
}

void StorePurchases::ThankPlayer(const Transaction& goods) {
    const std::vector<InventoryItem>& items = goods.items;
    // Two lines mean one kind of goods. 500 coins and the receipt give the coin picture and
    // "+500"; with more lines no amount is shown.
    const std::string_view only = items.size() == 2 ? std::string_view(items[0].id) : ""; // and the receipt
    const auto* const booster = OffBoardBoosterInfo::Instance().GetInfo(only);
    const auto image = booster ? booster->m_sprite
                               : engine::Asset<engine::Sprite>(only == "coins"      ? "coin"
                                                               : only == "diamonds" ? "diamond"
                                                                                    : "present");
    SimplePopupCreator thanks;
    thanks.SetupPopupForType("<PURCHASE_THANKS_TITLE>", "<PURCHASE_THANKS_TEXT>", image,
                             SimplePopupCreator::PopupType::AmountUnderImage);
    thanks.AddOKButton();
    if (SimplePopup* const popup = thanks.CreatePopup(); popup && !only.empty())
        popup->SetAmountText("+", int(items[0].counter.gained));
}

void StorePurchases::End(const std::shared_ptr<IAPEvent>& request) {
    // Purchases that nobody waits for come with a request of their own. They must not end the one
    // under way or take its spinner down.
    if (m_purchasing != request)
        return;
    m_purchasing = nullptr;
    ShowBusy(false);
}

// A cut before the save leaves the purchase with the store, one after it the receipt with the player.
engine::Routine StorePurchases::ConfirmOnceSaved(StorePurchase purchase) {
    // The receipt sits in the profile in memory first. Confirming before it is saved could lose
    // the goods if the game ended in between.
    while (PlayerManager::Instance()->IsLoadSaveInProgressOrPending())
        co_yield engine::Seconds(kLook);
    if (HasArrived(purchase))
        Store::Get().Confirm(purchase);
    else // meanwhile another profile has taken the place of the one that got it
        StartRoutine(Deliver(purchase));
}

// The transaction has to contain the receipt, as the one passed to DelayTransaction does. Without
// it ConfirmOnceSaved wouldn't find the purchase in the profile and would deliver it again.
void StorePurchases::CompleteDelayedTransaction(const std::string& productID, const Transaction& transaction) {
    const auto paid = std::ranges::find(m_unclaimed, productID, &StorePurchase::productID);
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // A second call for the same purchase finds nothing and gives nothing. Without a profile the
    // purchase stays in the list.
    if (paid == m_unclaimed.end() || !profile)
        return;
    // Copied before the erase, which makes the iterator invalid.
    const StorePurchase purchase = *paid;
    m_unclaimed.erase(paid);
    if (!HasArrived(purchase))
        GiveGoods(*profile, transaction);
    StartRoutine(ConfirmOnceSaved(purchase));
}

// Makes the transaction anew, unlike CompleteDelayedTransaction, which applies the one it is
// handed. A wheel in the product is therefore spun again.
void StorePurchases::GiveDelayedGoods(const std::string& productID) {
    const auto paid = std::ranges::find(m_unclaimed, productID, &StorePurchase::productID);
    if (paid != m_unclaimed.end())
        Give(StorePurchase(*paid), std::make_shared<IAPEvent>());
}

void StorePurchases::Failed(const std::string& productID, PurchaseFailureReason reason) {
    // A failure of some other product than the one being bought is ignored.
    if (m_purchasing && m_purchasing->ProductID == productID)
        StartRoutine(EndFailed(m_purchasing, reason));
}

engine::Routine StorePurchases::EndFailed(std::shared_ptr<IAPEvent> request, PurchaseFailureReason reason) {
    // The request ends only after the notice is closed, so the next waiting purchase doesn't start
    // beneath it.
    co_yield ShowErrorPopup(reason);
    End(request);
}

engine::Routine StorePurchases::ShowErrorPopup(PurchaseFailureReason reason) {
    ShowBusy(false);
    // The player called it off and needs no notice. The spinner is already down by then.
    if (reason == PurchaseFailureReason::UserCancelled)
        co_return;
    SimplePopupCreator notice;
    notice.SetupPopupForType("<PURCHASE_FAILED_TITLE>", std::string(GetMessage(reason)), {},
                             SimplePopupCreator::PopupType::JustText);
    notice.AddOKButton();
    co_yield WaitForPopup(std::move(notice));
}

// Owns the popup's creator for as long as it waits, and looks every frame whether the popup is
// still there.
engine::Routine StorePurchases::WaitForPopup(SimplePopupCreator popup) {
    ShowBusy(false);
    popup.CreatePopup();
    while (popup.GetPopup())
        co_yield engine::NextFrame();
}

} // namespace game
