// What the features ask of the shop before it is there.
#pragma once
#include "framework/Service.h"
#include "player/Cost.h"
#include "services/ActionPurchase.h"

#include <string_view>

namespace game {

struct DiaryReward;
struct Transaction;

// By itself nothing is for sale, and nobody keeps accounts.
class PurchaseServices : public Service<PurchaseServices> {
public:
    // Asks in a popup, takes the price and gives what was bought. False when nothing could be asked.
    virtual bool PurchaseAction(const ActionPurchase& /*purchase*/) { return false; }
    // Asks for the price of a reward. Who claims it, once the player has agreed, also takes the price. False when nobody asks.
    virtual bool PurchaseDiaryReward(const DiaryReward& /*reward*/, const engine::Delegate<const Cost&>& /*claim*/) {
        return false;
    }
    // In the moment in which a transaction is applied: lets the coins and diamonds that it brings fly to their counters.
    virtual void TransactionNotifier(const Transaction& /*transaction*/) {}
    // A tournament's level has cost that much more. It is given back when the score can't be counted.
    virtual void AddRefundable(std::string_view /*itemID*/, int /*amount*/) {}
};

} // namespace game
