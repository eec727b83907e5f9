// What a turn of the prize wheel gives and takes. The popup only shows it.
#pragma once
#include "engine/core/Routine.h"
#include "player/Transaction.h"
#include "rewards/wheel/GachaSpinnerDefinition.h"
#include "shop/ShopOfferInstance.h"

namespace game {

struct SpinRequest {
    std::string source; // as the backend calls it
    TransactionEnvironment environment = TransactionEnvironment::Unknown;
    bool hasPrice = false; // in coins or diamonds: that of the offer
};

// Where the wheel will stop, and its prize: the backend decides, or chance where there is none. None in the result after a
// failure, which the player has been told of.
engine::Routine RequestSpin(ShopOfferInstance offer, GachaSpinnerDefinition wheel, SpinRequest request,
                            std::shared_ptr<std::optional<Transaction>> result);

// The player gets the prize, and the transaction the name under which it was booked. For a spin that was bought in the store, its
// product. False when his things don't allow it.
bool GiveSpin(Transaction& spin, const std::string& iapProduct);
// The same prize once more, for an advert.
bool GiveSpinAgain(const Transaction& spin);
// Another try takes the first prize back, and gives back what it cost.
void TakeSpinBack(const Transaction& spin);

} // namespace game
