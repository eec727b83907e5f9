#include "rewards/wheel/GachaSpinner.h"

namespace game {

void GachaSpinner::Describe(engine::Describer<GachaSpinner>& type) {
    type.Base<Component>();
}

GachaSpinner* GachaSpinner::Create(const ShopOfferInstance&, engine::SceneObject&) {
    return nullptr;
}

} // namespace game
