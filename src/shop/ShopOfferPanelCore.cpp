/*
 * Hands one offer to the panels found under the card and keeps it for the purchase, which goes to
 * the ShopManager; without a manager or an offer a click does nothing.
 */
#include "shop/ShopOfferPanelCore.h"

#include "shop/ShopManager.h"

namespace game {

void ShopOfferPanelCore::Describe(engine::Describer<ShopOfferPanelCore>& type) {
    type.Base<Component>();
}

void ShopOfferPanelCore::SetOffer(std::shared_ptr<ShopOfferInstance> offer, const ShopOfferPanel::Marks& marks) {
    m_offer = std::move(offer);
    // m_offer is copied here, not moved, so the card and its panels share one instance.
    for (ShopOfferPanel* const panel : GetOfferPanels())
        panel->SetOffer(m_offer, marks);
}

engine::Button* ShopOfferPanelCore::GetOfferBuyButton() const {
    const std::vector<ShopOfferPanel*> panels = GetOfferPanels();
    return panels.empty() ? nullptr : panels[0]->GetOfferBuyButton();
}

void ShopOfferPanelCore::OnClickPurchase() {
    if (ShopManager* const shop = ShopManager::Instance(); shop && m_offer)
        shop->PurchaseOffer(m_offer);
}

} // namespace game
