// What the wardrobe asks of the shop.
#pragma once
#include "framework/Service.h"
#include "player/Cost.h"
#include "player/PurchaseResult.h"
#include "player/TransactionEnvironment.h"

#include <memory>

namespace game {

struct ShopOfferInstance;

// A thing to wear that has another price today.
struct WardrobeDeal {
    std::string itemID;
    Cost now;
    Cost before;
    int32_t discount = 0;                     // in percent
    std::shared_ptr<ShopOfferInstance> offer; // by which the shop knows it
};

// By itself it has no deals and sells nothing.
class WardrobeShop : public Service<WardrobeShop> {
public:
    using Deals = std::vector<WardrobeDeal>;
    using NewDeals = engine::Delegate<const Deals&>;

    // Gets the deals whenever the shop has new offers.
    virtual void AddDealsListener(const NewDeals& /*listener*/) {}
    virtual void RemoveDealsListener(const NewDeals& /*listener*/) {}
    virtual void PurchaseDeal(const WardrobeDeal& /*deal*/, TransactionEnvironment /*environment*/,
                              const PurchaseCallback& whenDone) {
        whenDone(PurchaseResult::Cancelled);
    }
    // By their ids, with deals that go along.
    virtual void PurchaseItems(const std::vector<std::string>& /*itemIDs*/, const Deals& /*deals*/,
                               TransactionEnvironment /*environment*/, const PurchaseCallback& whenDone) {
        whenDone(PurchaseResult::Cancelled);
    }
};

} // namespace game
