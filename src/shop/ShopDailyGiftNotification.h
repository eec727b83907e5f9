// The mark on the menu's shop button: today's gift waits there.
#pragma once
#include "engine/core/Component.h"
#include "shop/ShopOfferInstance.h"

namespace game {

class ShopDailyGiftNotification final : public engine::Component {
public:
    static void Describe(engine::Describer<ShopDailyGiftNotification>& type);
    void WhenCreated() override;
    void WhenStarted() override;
    void WhenDestroyed() override;

    // Tutorials hide it.
    void InFtue(bool isInFtue);
    // For the hub: the player has come to the shop.
    void ShopEnter();

private:
    void OnNewShopOffers(const ShopOffers& offers, int serial);
    void OnLevelReached();
    void SetNotification();

    engine::Ref<engine::SceneObject> m_marker;
    int m_levelToShow = 0; // for who has never been in the shop
    bool m_available = false;
    bool m_isAfterSpecifiedLevel = false;
    bool m_isAlreadyVisitedShop = false;
    bool m_isInFtue = false;
};

} // namespace game
