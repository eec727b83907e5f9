// The platform's store, where real money is paid.
#pragma once
#include "engine/core/Delegate.h"
#include "framework/Service.h"
#include "player/InventoryServices.h"
#include "shop/IAPCatalogue.h"

namespace game {

// Something that was paid for. The store hands it out again at every start until the game confirms it.
struct StorePurchase {
    std::string productID;  // by its name in the game
    std::string receipt;    // the store's own number for it
    std::string document{}; // the same as the store has signed it, as JSON; not every store does

    bool operator==(const StorePurchase&) const = default;
};

enum class PurchaseFailureReason {
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    UserCancelled,
    PaymentDeclined,
    Unknown,
};

// All calls come on the main thread.
struct StoreListener {
    engine::Delegate<bool> initialised; // whether there is a store
    engine::Delegate<const StorePurchase&> purchased;
    engine::Delegate<const std::string&, PurchaseFailureReason> failed;
};

// By itself there is no store.
class Store : public Service<Store> {
public:
    // From now on the listener hears of everything; what was not confirmed comes first.
    virtual void Initialise(const StoreListener& listener, const IAPCatalogue& /*products*/) { listener.initialised(false); }
    // None for a product that the store doesn't sell.
    virtual std::optional<StoreProduct> FindProduct(std::string_view /*productID*/) const { return {}; }
    // Lets the player pay. Either "purchased" or "failed" answers, after a while or only at the next start.
    virtual void Buy(const std::string& /*productID*/) {}
    virtual void Confirm(const StorePurchase& /*purchase*/) {}
};

} // namespace game
