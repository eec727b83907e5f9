// What offers of more moves ask of the shop and of the adverts.
#pragma once
#include "framework/Service.h"
#include "player/PurchaseResult.h"

namespace game {

// By itself it sells to those who have the coins, tells the others, and has no adverts.
class MoveOfferServices : public Service<MoveOfferServices> {
public:
    // Asks whatever is to be asked before that many coins are spent. The offer itself takes them when the answer is a success.
    virtual void Purchase(int coins, const PurchaseCallback& whenDone);
    virtual bool IsAdvertReady() { return false; }
    virtual void ShowAdvert(const PurchaseCallback& whenDone) { whenDone(PurchaseResult::Cancelled); }
};

} // namespace game
