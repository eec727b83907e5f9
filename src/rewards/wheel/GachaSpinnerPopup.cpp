#include "rewards/wheel/GachaSpinnerPopup.h"

namespace game {

void GachaSpinnerPopup::Describe(engine::Describer<GachaSpinnerPopup>& type) {
    type.Base<Popup>();
}

void GachaSpinnerPopup::Setup(const ShopOfferInstance&, const PurchaseCallback& whenDone) {
    whenDone(PurchaseResult::Cancelled);
}

} // namespace game
