// The shop: everything that the player buys, wherever in the game, goes through here.
#pragma once
#include "engine/core/Maths.h"
#include "framework/Singleton.h"
#include "player/Transaction.h"
#include "shop/ActionPurchase.h"
#include "shop/IAPEvent.h"
#include "shop/Purchaseable.h"

#include <optional>

namespace game {

struct DiaryReward;
struct GachaSummaryItem;
class Popup;
class SimplePopup;

class ShopManager final : public SceneSingleton<ShopManager> {
public:
    static void Describe(engine::Describer<ShopManager>& type);

    // ---- Offers. They are asked for when the first listener comes.
    // Gets the offers in the order in which they are shown, and a number that tells one list from the next.
    using NewShopOffers = engine::Delegate<const ShopOffers&, int>;
    void AddShopOffersListener(const NewShopOffers& listener);
    void RemoveShopOffersListener(const NewShopOffers& listener) { m_onNewShopOffers.Remove(listener); }
    const ShopOffers& GetOffers() const { return m_shopOffers; }
    // None when it is not on offer.
    std::shared_ptr<ShopOfferInstance> GetOffer(std::string_view offerInstanceID) const;
    // Brings the list up to date and tells the listeners.
    engine::Routine RefreshShopOffers();
    bool ShopRefreshing() const { return m_refreshingOffers; }
    // Whether the player has not looked at it yet.
    bool IsOfferNew(const ShopOfferInstance& offer) const;
    // For what was bought elsewhere: counts it and asks for fresh offers. Without an id it does nothing.
    void CheckDailyDealPurchase(std::string_view offerInstanceID);

    // Whole minutes; the gift gives -1 once it is there.
    int DailyDealTimer() const;
    int DailyGiftTimer() const;
    int GetTimeBetweenDailyGifts() const { return m_timeBetweenDailyGifts; } // in seconds
    // Asks for the permission to tell when the next daily gift is there, if that is still open.
    void CheckAndShowNotificationPermissionPopup();

    // ---- Purchases for coins and diamonds. Results arrive through the callbacks.
    // Asks in a popup, takes the price and gives what was bought. None when nothing could be asked.
    SimplePopup* PurchaseAction(const ActionPurchase& purchase);
    // For who gives the goods himself: asks nothing while the player has enough, and takes no price.
    static std::shared_ptr<Purchaseable> CreateActionPurchaseable(ActionPurchaseType type, int cost, CurrencyType currency,
                                                                  TransactionEnvironment environment);
    void TryPurchase(std::shared_ptr<Purchaseable> purchase, Popup* popup, const PurchaseCallback& whenDone, bool keepPopupOpen);
    // Things to wear, by their ids in the catalogue, with offers that go along.
    void PurchaseShopItems(const std::vector<std::string>& itemIDs, TransactionEnvironment environment,
                           const PurchaseCallback& whenDone, const ShopOffers& dailyOffers = {});
    // An offer that costs no real money. The callback comes before the goods.
    void PurchaseInventoryShopOffer(const ShopOfferInstance& offer, TransactionEnvironment environment,
                                    const PurchaseCallback& whenDone = {});
    SimplePopup* PurchaseCoins(int coinsGained, int diamondsSpent, TransactionEnvironment environment, std::string transactionID,
                               std::string offerInstanceID);
    // Calls back only when it was bought: who claims the reward also takes its price.
    void PurchaseDiaryReward(const DiaryReward& reward, const engine::Delegate<const Purchaseable&>& claim);
    void PurchaseTournamentSkipCooldown(CurrencyType currency, int cost, const PurchaseCallback& whenDone);
    // The cooldown is over while the offer to skip it is open: from now on it is free.
    void TournamentCooldownExpiredHack();
    // For purchases made elsewhere: remembers what to recommend before the next level.
    void RegisterWardrobeItemBought(const Transaction& transaction);

    // ---- Boxes and wheels
    // From the popup that shows the box, or with a popup of its own. The box opens by itself.
    void PurchaseGacha(const Cost& cost, std::string gachaID, std::string offerInstanceID, Popup* fromPopup = nullptr);
    void DailyGiftGacha(bool forAdvert, std::string gachaID, std::string offerInstanceID);
    void OpenGachaPurchasePopup(const ShopOfferInstance& offer);
    Popup* OpenGachaPreview(std::string_view title, const std::vector<GachaSummaryItem>& items, std::string_view gachaID);
    void OpenGachaSpinnerPurchasePopup(const ShopOfferInstance& offer);
    // Only the price of a spin: the wheel gives the rest.
    void PurchaseSpinner(const ShopOfferInstance& offer, const PurchaseCallback& whenDone);

    // ---- Purchases for real money
    // Ends when the purchase has ended, whichever way.
    engine::Routine PurchaseItem(std::shared_ptr<IAPEvent> purchase);
    void CompleteDelayedTransaction(const std::string& productID, const Transaction& transaction);

    // ---- What a tournament's level has cost so far. It is given back when the score can't be counted.
    void AddRefundable(std::string_view itemID, int amount);
    void ResetRefundable() { m_refundable.clear(); }
    const std::vector<InventoryItem>& GetRefundable() const { return m_refundable; }
    // Coins and diamonds that went for a booster.
    static engine::Event<int, int>& TournamentCurrencySpent();

    // ---- Coins and diamonds on their way to their counters
    // For every transaction, before it is applied: what it brings flies in, from the middle of the screen or from that place in
    // it.
    void TransactionNotifier(const Transaction& transaction, std::optional<engine::Vector3> source = {});
    void FlyCurrency(int coins, int diamonds, std::optional<engine::Vector3> source = {});
    bool CurrencyFliersDelayed() const { return m_delayCurrencyFliers; }

private:
    ShopOffers m_shopOffers;
    engine::Event<const ShopOffers&, int> m_onNewShopOffers;
    bool m_refreshingOffers = false;
    int m_timeBetweenDailyGifts = 0;
    std::vector<InventoryItem> m_refundable;
    bool m_delayCurrencyFliers = false;
};

} // namespace game
