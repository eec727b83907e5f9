// A card of the shop: one offer, shown by one or more panels.
#pragma once
#include "engine/core/Component.h"
#include "shop/ShopOfferInstance.h"

namespace engine {
class Button;
}

namespace game {

class ShopOfferPanelCore final : public engine::Component {
public:
    static void Describe(engine::Describer<ShopOfferPanelCore>& type);

    const std::shared_ptr<ShopOfferInstance>& GetOffer() const { return m_offer; }
    // The button that names the price; none when the card has no such.
    engine::Button* GetOfferBuyButton() const { return nullptr; }

private:
    std::shared_ptr<ShopOfferInstance> m_offer;
};

} // namespace game
