// A card of the shop: one offer, shown by one or more panels.
#pragma once
#include "shop/ShopOfferPanel.h"

namespace game {

class ShopOfferPanelCore final : public engine::Component {
public:
    static void Describe(engine::Describer<ShopOfferPanelCore>& type);

    void SetOffer(std::shared_ptr<ShopOfferInstance> offer, const ShopOfferPanel::Marks& marks);
    const std::shared_ptr<ShopOfferInstance>& GetOffer() const { return m_offer; }
    // The panel of the whole offer comes first.
    std::vector<ShopOfferPanel*> GetOfferPanels() const { return GetObject().GetComponentsInChildren<ShopOfferPanel>(true); }
    // The button that names the price; none when the card has no such.
    engine::Button* GetOfferBuyButton() const;

    // Begins the purchase that suits the offer.
    void OnClickPurchase();

private:
    std::shared_ptr<ShopOfferInstance> m_offer;
};

} // namespace game
