// The request to buy something with real money.
#pragma once
#include "player/Transaction.h"

#include "engine/core/Delegate.h"

namespace game {

// Shared by who asks and by the shop, which fills in how it ended.
struct IAPEvent {
    // For whoever shows the goods himself: gets the product and what it gives. ShopManager::CompleteDelayedTransaction ends such
    // purchases. The player is thanked for all others.
    using Delay = engine::Delegate<const std::string&, const Transaction&>;

    std::string ProductID;           // by its name in the game
    std::string ShopOfferInstanceID; // the offer it belongs to, if any
    game::TransactionEnvironment TransactionEnvironment = game::TransactionEnvironment::Shop;
    engine::Delegate<const Transaction&> Notifier{}; // before the goods are given
    engine::Delegate<> SuccessCallback{};
    Delay DelayTransaction{};

    bool Success = false;
};

} // namespace game
