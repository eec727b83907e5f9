// The prize wheel itself, without a popup around it.
#pragma once
#include "engine/core/Component.h"

namespace game {

struct ShopOfferInstance;

class GachaSpinner final : public engine::Component {
public:
    static void Describe(engine::Describer<GachaSpinner>& type);

    // The wheel of an offer, below that object. None when its file can't be read.
    static GachaSpinner* Create(const ShopOfferInstance& offer, engine::SceneObject& parent);
};

} // namespace game
