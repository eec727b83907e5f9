// The prize wheels as the shop knows them.
#pragma once
#include "shop/WheelServices.h"

namespace game {

class PrizeWheels final : public WheelServices {
public:
    engine::SceneObject* Show(const ShopOfferInstance& offer, engine::SceneObject& parent) override;
    bool Spin(const ShopOfferInstance& offer, Transaction& transaction) override;
};

} // namespace game
