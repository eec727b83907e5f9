// The prize wheel: a spin for free, for an advert, for coins and diamonds or for real money.
#pragma once
#include "player/PurchaseResult.h"
#include "ui/Popup.h"

namespace game {

struct ShopOfferInstance;

class GachaSpinnerPopup final : public Popup {
public:
    static void Describe(engine::Describer<GachaSpinnerPopup>& type);

    // Before it is shown. The callback comes once: when the player has taken his reward, or when he leaves without a spin.
    void Setup(const ShopOfferInstance& offer, const PurchaseCallback& whenDone);
};

} // namespace game
