/*
 * Shows or hides a marker object from four flags. The mark is on only when no tutorial runs, an
 * untaken daily gift is on offer, and the player has either been in the shop or passed the set
 * level. Each event changes its own flag and then calls SetNotification, which works out the whole
 * condition again, so the events may come in any order.
 */
#include "shop/ShopDailyGiftNotification.h"

#include "framework/GeneralHelpers.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "shop/AfterLevelHelper.h"
#include "shop/ShopManager.h"

#include <algorithm>

namespace game {

using engine::Bind;

void ShopDailyGiftNotification::Describe(engine::Describer<ShopDailyGiftNotification>& type) {
    type.Base<Component>()
        .Field<&ShopDailyGiftNotification::m_marker>("m_marker")
        .Field<&ShopDailyGiftNotification::m_levelToShow>("m_levelToShow")
        .Action("InFtue", &ShopDailyGiftNotification::InFtue)
        .Action("ShopEnter", &ShopDailyGiftNotification::ShopEnter);
}

void ShopDailyGiftNotification::WhenCreated() {
    AfterLevelHelper::RegisterOnPassedLevel(m_levelToShow, Bind<&ShopDailyGiftNotification::OnLevelReached>(this));
}

void ShopDailyGiftNotification::WhenStarted() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // Without a profile the player counts as one who has never been in the shop, so only the level
    // can bring up the mark.
    m_isAlreadyVisitedShop = profile && profile->DidVisitShop;
    SetNotification();
    if (ShopManager* const shop = ShopManager::Instance())
        shop->AddShopOffersListener(Bind<&ShopDailyGiftNotification::OnNewShopOffers>(this));
}

void ShopDailyGiftNotification::WhenDestroyed() {
    AfterLevelHelper::UnregisterOnPassedDay(m_levelToShow, Bind<&ShopDailyGiftNotification::OnLevelReached>(this));
    if (ShopManager* const shop = ShopManager::Instance())
        shop->RemoveShopOffersListener(Bind<&ShopDailyGiftNotification::OnNewShopOffers>(this));
}

void ShopDailyGiftNotification::OnNewShopOffers(const ShopOffers& offers, int) {
    const auto gift =
        std::ranges::find_if(offers, [](const auto& offer) { return offer->IsDailyGift() && !offer->DisableTimer; });
    // The list is judged anew each time: with no matching gift, or one whose PurchaseCount is
    // already 1, the mark goes away.
    m_available = gift != offers.end() && (*gift)->PurchaseCount == 0;
    SetNotification();
}

void ShopDailyGiftNotification::OnLevelReached() {
    m_isAfterSpecifiedLevel = true;
    SetNotification();
}

void ShopDailyGiftNotification::InFtue(bool isInFtue) {
    m_isInFtue = isInFtue;
    SetNotification();
}

void ShopDailyGiftNotification::SetNotification() {
    GeneralHelpers::Enable(m_marker.Get(), !m_isInFtue && m_available && (m_isAlreadyVisitedShop || m_isAfterSpecifiedLevel));
}

void ShopDailyGiftNotification::ShopEnter() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    m_isAlreadyVisitedShop = true;
    // The exchange returns the old value, so the profile is saved only on the first visit.
    if (!profile || std::exchange(profile->DidVisitShop, true))
        return;
    PlayerManager::SavePlayerProfile();
}

} // namespace game
