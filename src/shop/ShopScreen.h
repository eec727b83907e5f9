// The page of the hub that shows what the shop offers.
#pragma once
#include "framework/Singleton.h"
#include "shop/ShopOfferInstance.h"

namespace game {

class ShopOfferPanelCore;

class ShopScreen final : public SceneSingleton<ShopScreen> {
public:
    static void Describe(engine::Describer<ShopScreen>& type);

    // The card of the offer with that id; none when it has no card.
    ShopOfferPanelCore* GetShopOfferPanel(std::string_view offerID) const;
    // Both choose the tab and bring what is asked for into view.
    void ScrollShopOffer(const ShopOfferPanelCore& panel);
    void ScrollToSection(ShopOfferType type);
    // Whether the cards are still finding their places.
    bool IsLayingOut() const { return m_isLayingOut; }

private:
    bool m_isLayingOut = false;
};

} // namespace game
