// What lives ask of shop, popups, adverts and dance ranks.
#pragma once
#include "framework/Service.h"
#include "player/PurchaseResult.h"
#include "player/TransactionEnvironment.h"

namespace game {

// The offers that have to do with lives.
enum class LifePurchaseType { RefillLife, RapidRecharge, InfiniteLives };

struct LifePurchase {
    using Result = PurchaseResult;

    LifePurchaseType type;
    TransactionEnvironment environment;
    int cost;            // in coins
    bool isForAdvert;    // the player pays by watching one
    int64_t seconds = 0; // that rapid recharge and infinite lives last
};

// By itself every offer is declined at once, no advert is ready and no popup is shown.
class LifeServices : public Service<LifeServices> {
public:
    virtual bool IsAdvertReady(LifePurchaseType /*type*/) { return false; }
    // Opens the offer, and ends the one before. The shop applies its transaction before it calls back. True while the player is
    // being asked.
    virtual bool PurchaseAction(const LifePurchase& /*purchase*/, const PurchaseCallback& whenDone) {
        whenDone(LifePurchase::Result::Cancelled);
        return false;
    }
    // Tells the player when the next life comes, that all are there, or that none are needed: the life manager knows.
    virtual void ShowStatusPopup() {}
    // What is offered is there already: its popup closes, and the purchase is cancelled.
    virtual void CallOffPurchase() {}
    // The player tapped the counter: for sound and analytics.
    virtual void CounterTapped() {}
    virtual int GetDanceRank() { return 0; }
    // Coins that were bought along with lives are still on their way, or are being counted.
    virtual bool AreCoinsArriving() { return false; }
};

} // namespace game
