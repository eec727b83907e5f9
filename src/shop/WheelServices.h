// What the shop asks of the prize wheels.
#pragma once
#include "framework/Service.h"

namespace engine {
class SceneObject;
} // namespace engine

namespace game {

struct ShopOfferInstance;
struct Transaction;

// By itself no wheel is known.
class WheelServices : public Service<WheelServices> {
public:
    // Shows the wheel of an offer below that object. None when nobody knows it.
    virtual engine::SceneObject* Show(const ShopOfferInstance& /*offer*/, engine::SceneObject& /*parent*/) { return nullptr; }
    // Decides where the wheel stops, and adds the prize to the transaction. False when nobody knows it.
    virtual bool Spin(const ShopOfferInstance& /*offer*/, Transaction& /*transaction*/) { return false; }
};

} // namespace game
