// The shop: everything that the player buys, wherever in the game, goes through here.
#pragma once
#include "backend/OpenGachaParams.h"
#include "engine/data/Template.h"
#include "framework/Singleton.h"
#include "player/Transaction.h"
#include "services/ActionPurchase.h"
#include "shop/CurrencyNotifier.h"
#include "shop/PurchaseFlow.h"
#include "shop/ShopOfferSource.h"
#include "shop/StorePurchases.h"

#include <optional>

namespace game {

struct DiaryReward;
struct GachaSummaryItem;
class OfferPopup;
class Popup;
class SimplePopup;

// The pack for real money that suits a need best, and how much is in it; none when there is no such.
struct CurrencyPack {
    std::shared_ptr<ShopOfferInstance> offer;
    int32_t amount = 0;
};

class ShopManager final : public SceneSingleton<ShopManager> {
public:
    static void Describe(engine::Describer<ShopManager>& type);
    void WhenCreated() override;

    // ---- Offers. They are asked for when the first listener comes.
    // Gets the offers in the order in which they are shown, and a number that tells one list from the next.
    using NewShopOffers = engine::Delegate<const ShopOffers&, int>;
    void AddShopOffersListener(const NewShopOffers& listener);
    void RemoveShopOffersListener(const NewShopOffers& listener) { m_offers->NewOffers.Remove(listener); }
    const ShopOffers& GetOffers() const { return m_offers->GetOffers(); }
    // None when it is not on offer.
    std::shared_ptr<ShopOfferInstance> GetOffer(std::string_view offerInstanceID) const {
        return m_offers->GetOffer(offerInstanceID);
    }
    // Brings the list up to date and tells the listeners.
    void RefreshShopOffers() { m_offers->Refresh(); }
    void AutoRefresh() { m_offers->AutoRefresh(); }
    bool ShopRefreshing() const { return m_offers->IsRefreshing(); }
    bool IsOfflineShop() const { return m_offers->IsOffline(); }
    // Whether the player has not looked at it yet.
    bool IsOfferNew(const ShopOfferInstance& offer) const { return m_offers->IsOfferNew(offer); }
    void MarkOfferSeen(const ShopOfferInstance& offer) { m_offers->MarkOfferSeen(offer); }
    // For what was bought elsewhere: counts it and asks for fresh offers. Without an id it does nothing.
    void CheckDailyDealPurchase(std::string_view offerInstanceID) { m_offers->CountPurchase(offerInstanceID); }

    // Whole minutes; the gift gives -1 once it is there.
    int DailyDealTimer() const;
    int DailyGiftTimer() const;
    int GetTimeBetweenDailyGifts() const { return m_offers->GetTimeBetweenDailyGifts(); } // in seconds
    // Asks for the permission to tell when the next daily gift is there, if that is still open.
    void CheckAndShowNotificationPermissionPopup() { m_offers->AskForNotifications(); }

    // ---- Purchases for coins and diamonds. Results arrive through the callbacks.
    // Asks in a popup, takes the price and gives what was bought. None when nothing could be asked.
    SimplePopup* PurchaseAction(const ActionPurchase& purchase);
    // What is being asked for has come by itself: its popup closes, and the purchase is cancelled.
    void CallOffPurchase() { m_purchaseFlow->CallOff(); }
    // For who gives the goods himself: asks nothing while the player has enough, and takes no price.
    static std::shared_ptr<Purchaseable> CreateActionPurchaseable(ActionPurchaseType type, int cost, CurrencyType currency,
                                                                  TransactionEnvironment environment);
    void TryPurchase(std::shared_ptr<Purchaseable> purchase, Popup* popup, const PurchaseCallback& whenDone, bool keepPopupOpen);
    // Things to wear, by their ids in the catalogue, with offers that go along.
    void PurchaseShopItems(const std::vector<std::string>& itemIDs, TransactionEnvironment environment,
                           const PurchaseCallback& whenDone, const ShopOffers& dailyOffers = {});
    // Any offer of the list, in the way that suits it.
    void PurchaseOffer(const std::shared_ptr<ShopOfferInstance>& offer);
    // An offer that costs no real money. The callback comes before the goods.
    void PurchaseInventoryShopOffer(const ShopOfferInstance& offer, TransactionEnvironment environment,
                                    const PurchaseCallback& whenDone = {});
    SimplePopup* PurchaseCoins(int coinsGained, int diamondsSpent, TransactionEnvironment environment, std::string transactionID,
                               std::string offerInstanceID);
    // Calls back only when it was bought: who claims the reward also takes its price.
    void PurchaseDiaryReward(const DiaryReward& reward, const engine::Delegate<const Cost&>& claim);
    void PurchaseTournamentSkipCooldown(CurrencyType currency, int cost, const PurchaseCallback& whenDone);
    // For purchases made elsewhere: remembers what to recommend before the next level.
    void RegisterWardrobeItemBought(const Transaction& transaction);

    // ---- Boxes and wheels
    // From the popup that shows the box, or with a popup of its own. The box opens by itself.
    void PurchaseGacha(const Cost& cost, std::string gachaID, std::string offerInstanceID, Popup* fromPopup = nullptr);
    static void TellNoAdvert(); // who wants to watch one, and none comes
    void DailyGiftGacha(bool forAdvert, std::string gachaID, std::string offerInstanceID);
    void OpenGachaPurchasePopup(const ShopOfferInstance& offer);
    OfferPopup* OpenGachaPreview(std::string_view title, const std::vector<GachaSummaryItem>& items, std::string_view gachaID);
    void OpenGachaSpinnerPurchasePopup(const ShopOfferInstance& offer);
    // Only the price of a spin: the wheel gives the rest.
    void PurchaseSpinner(const ShopOfferInstance& offer, const PurchaseCallback& whenDone);

    // ---- Purchases for real money
    // Ends when the purchase has ended, whichever way.
    engine::Routine PurchaseItem(std::shared_ptr<IAPEvent> purchase) { return m_store->PurchaseItem(std::move(purchase)); }
    void CompleteDelayedTransaction(const std::string& productID, const Transaction& transaction) {
        m_store->CompleteDelayedTransaction(productID, transaction);
    }
    void GiveDelayedGoods(const std::string& productID) { m_store->GiveDelayedGoods(productID); }
    // None for a product that the store doesn't sell, and before the store has begun.
    std::optional<StoreProduct> LookupIAPProduct(std::string_view productID) const {
        return m_store->LookupIAPProduct(productID);
    }
    engine::Routine ShowErrorPopup(PurchaseFailureReason reason) { return m_store->ShowErrorPopup(reason); }
    // The smallest pack that covers the need, or else the largest one.
    CurrencyPack BestSoftCurrencyOffer(int32_t coinsNeeded) const;
    CurrencyPack BestHardCurrencyOffer(int32_t diamondsNeeded) const;

    // ---- What a tournament's level has cost so far. It is given back when the score can't be counted.
    void AddRefundable(std::string_view itemID, int amount);
    void ResetRefundable() { m_refundable.clear(); }
    const std::vector<InventoryItem>& GetRefundable() const { return m_refundable; }
    // Coins and diamonds that went for a booster.
    static engine::Event<int, int>& TournamentCurrencySpent();

    // For every transaction, in the moment in which it is applied: lets the coins and diamonds that it brings fly to their
    // counters.
    void TransactionNotifier(const Transaction& transaction) { m_currencyNotifier.Notify(transaction); }

private:
    struct DecidedAction {
        ActionPurchase purchase;
        std::shared_ptr<Purchaseable> item;
    };
    struct DecidedOffer {
        std::shared_ptr<Purchaseable> item;
        PurchaseCallback whenDone;
    };
    struct DecidedItems {
        std::shared_ptr<Purchaseable> item;
        std::vector<std::string> itemIDs;
        std::vector<std::shared_ptr<Purchaseable>> offers;
        PurchaseCallback whenDone;
    };
    struct DecidedReward {
        std::shared_ptr<Purchaseable> item;
        engine::Delegate<const Cost&> claim;
    };
    struct BoxToOpen {
        OpenGachaParams params;
        TransactionEnvironment environment;
    };
    void ActionDecided(PurchaseResult result, DecidedAction action);
    void ItemsDecided(PurchaseResult result, DecidedItems items);
    void OfferDecided(PurchaseResult result, DecidedOffer offer);
    void CoinsDecided(PurchaseResult result, std::shared_ptr<Purchaseable> item);
    void RewardDecided(PurchaseResult result, DecidedReward reward);
    void TournamentCooldownExpiredHack();
    void GachaDecided(PurchaseResult result, std::shared_ptr<Purchaseable> item);
    void OpenBox(const BoxToOpen& box);
    void BoxOpened(const OpenGachaParams& params);
    void SpinComplete(PurchaseResult result, const std::string& offerInstanceID);
    OfferPopup* MakePopup(const engine::Asset<engine::Template>& original) const;

    void AskForDiamonds(const std::shared_ptr<ShopOfferInstance>& offer);
    void DiamondsWanted(Popup& question, std::shared_ptr<ShopOfferInstance> offer);
    void PurchaseForMoney(const ShopOfferInstance& offer);
    void BoughtForMoney(const IAPEvent& purchase);

    void BuyAction(const DecidedAction& action);
    void RewardAdvert(const ActionPurchase& purchase);
    void BuyItems(const Purchaseable& item, const std::vector<std::string>& itemIDs);
    void BuyOffer(const Purchaseable& item);
    bool HasEnded(const Purchaseable& offer) const; // perhaps while the player thought about it
    void TellOfferHasEnded();                       // and show what there is instead
    bool Apply(const Transaction& transaction);
    CurrencyPack FindBestPack(ShopOfferType type, int32_t (IAPCatalogue::IAP::*getSize)() const, int32_t needed) const;

    engine::Asset<engine::Template> m_gachaPopup;
    engine::Asset<engine::Template> m_gachaSpinnerPopup;

    ShopOfferSource* m_offers = nullptr; // components of the same object
    StorePurchases* m_store = nullptr;
    CurrencyNotifier m_currencyNotifier;
    std::unique_ptr<PurchaseFlow> m_purchaseFlow;
    std::shared_ptr<Purchaseable> m_tournamentSkipCooldownPurchase;
    std::vector<InventoryItem> m_refundable;
};

} // namespace game
