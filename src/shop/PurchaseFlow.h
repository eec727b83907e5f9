// The road on which everything is sold for coins and diamonds, or given for an advert: it looks at the balance, asks, and tells
// how it ended. The price is taken by who asked for the purchase.
#pragma once
#include "engine/core/Object.h"
#include "player/PurchaseResult.h"
#include "services/AdPlacementType.h"
#include "shop/Purchaseable.h"

namespace game {

class Popup;
class PurchaseDialogsHandler;
class SimplePopup;

// One purchase at a time: a new one calls off the one before.
class PurchaseFlow final : public engine::Object {
public:
    using Result = PurchaseResult;

    PurchaseFlow(PurchaseDialogsHandler& dialogs, const engine::Delegate<bool>& delayCurrencyFliers) :
        m_dialogs(dialogs), m_delayCurrencyFliers(delayCurrencyFliers) {}

    // Asks in a popup. As long as that is open the item may change its price. None, and the purchase is called off, when there
    // can be no popup.
    SimplePopup* Begin(std::shared_ptr<Purchaseable> item, const PurchaseCallback& whenDone,
                       AdPlacementType advert = AdPlacementType::None, const engine::Delegate<Popup*>& interruptClose = {});

    // Decides at once. The popup that led here, if any, closes: at the latest when the purchase succeeds.
    struct Source {
        Popup* popup = nullptr;
        bool staysOpen = false; // while the player gets the coins that are missing
        bool mayConvertDiamonds = false;
    };
    void BeginNoPopup(std::shared_ptr<Purchaseable> item, const PurchaseCallback& whenDone, const Source& source);

    // There is no reason for it any more. An advert that is being watched still counts.
    void CallOff();

    // Asks for part of the price in diamonds instead.
    void AdjustPurchaseStack(int32_t coinsToRemove, int32_t diamondsToAdd);

private:
    struct Purchase {
        std::shared_ptr<Purchaseable> item;
        PurchaseCallback whenDone;
        AdPlacementType advert = AdPlacementType::None;
        engine::Delegate<Popup*> interruptClose; // takes the first popup of a purchase that succeeded
        bool keepsPopupOpen = false;
        bool mayConvertDiamonds = false;
        int32_t coinsRemoved = 0;
        int32_t diamondsAdded = 0;
        engine::Ref<Popup> popup{}; // that asks the player now
    };

    void Start(Purchase purchase);
    void TryPurchase(Popup* popup);
    void BuyPressed(Popup& popup) { TryPurchase(&popup); }
    void TryAgain() { TryPurchase(nullptr); }
    void GetMissingCoins(Popup* popup, int32_t coins);
    void AbortPurchase(Popup* popup);
    void ClosedByPlayer(Popup& popup) { AbortPurchase(&popup); }
    void FinishPurchase(Result result);
    void ConvertDiamonds(const Purchase& purchase);

    void WatchAd();
    void AdvertWatched();
    void AdvertFailed();

    PurchaseDialogsHandler& m_dialogs;
    engine::Delegate<bool> m_delayCurrencyFliers; // true: what is earned flies only after the purchase
    std::shared_ptr<Purchase> m_purchase;         // none: nothing is being bought
};

} // namespace game
