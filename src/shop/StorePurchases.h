// The shop's side of the store: what was paid for arrives, and arrives once.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "shop/IAPEvent.h"
#include "shop/Store.h"

namespace game {

class SimplePopupCreator;

// The receipt of each purchase becomes one of the player's things, in the same transaction as the goods. So a purchase that the
// store hands out again, on this phone or on another one, is known.
class StorePurchases final : public engine::Component {
public:
    static void Describe(engine::Describer<StorePurchases>& type);
    void WhenStarted() override;

    // The store has begun to sell: offers for real money may be shown.
    engine::Event<> StoreReady;
    engine::Event<const IAPEvent&> Bought; // after the goods were given
    std::optional<StoreProduct> LookupIAPProduct(std::string_view productID) const;

    // Ends when the purchase has ended, whichever way. Purchases come one after the other.
    engine::Routine PurchaseItem(std::shared_ptr<IAPEvent> purchase);
    void CompleteDelayedTransaction(const std::string& productID, const Transaction& transaction);
    // For whoever can't show them any more: they come as if nobody had wanted to.
    void GiveDelayedGoods(const std::string& productID);

    // Ends when the player has closed it. Nothing is shown for what the player has called off himself.
    engine::Routine ShowErrorPopup(PurchaseFailureReason reason);

private:
    enum class State { Starting, Ready, Unavailable };

    void Initialised(bool hasStore);
    void Purchased(const StorePurchase& purchase);
    void Failed(const std::string& productID, PurchaseFailureReason reason);

    engine::Routine Deliver(StorePurchase purchase);
    void Give(const StorePurchase& purchase, std::shared_ptr<IAPEvent> request);
    void ShowBusy(bool isBusy);
    void ThankPlayer(const Transaction& goods);
    void End(const std::shared_ptr<IAPEvent>& request);
    engine::Routine ConfirmOnceSaved(StorePurchase purchase);
    engine::Routine EndFailed(std::shared_ptr<IAPEvent> request, PurchaseFailureReason reason);
    engine::Routine WaitForPopup(SimplePopupCreator popup);

    State m_state = State::Starting;
    std::shared_ptr<IAPEvent> m_purchasing; // until it has ended
    bool m_isBusy = false;
    std::vector<StorePurchase> m_unclaimed; // paid for; whoever asked gives the goods later
};

} // namespace game
