/*
 * Lets the shop show a wheel or spin one without the popup; an offer whose wheel can't be made or
 * loaded gives null or false.
 */
#include "rewards/wheel/PrizeWheels.h"

#include "rewards/wheel/GachaSpinner.h"

namespace game {

engine::SceneObject* PrizeWheels::Show(const ShopOfferInstance& offer, engine::SceneObject& parent) {
    GachaSpinner* const wheel = GachaSpinner::Create(offer, parent);
    return wheel ? &wheel->GetObject() : nullptr;
}

bool PrizeWheels::Spin(const ShopOfferInstance& offer, Transaction& transaction) {
    const auto wheel = GachaSpinnerDefinition::Load(offer);
    return wheel && wheel->Spin(offer, transaction);
}

} // namespace game
