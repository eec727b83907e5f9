/*
 * Keeps the shortcut buttons and their marks in step with the daily challenges and the shop's
 * offers, and opens what lies behind them. Both sources report changes through listeners that are
 * added at the start and removed at the end. One test for a waiting gift decides both whether a
 * mark shows and whether the wheel opens directly.
 */
#include "rewards/HomeShortcuts.h"

#include "framework/GeneralHelpers.h"
#include "menu/MenuController.h"
#include "rewards/challenges/ChallengesManager.h"
#include "rewards/daily/DailyRewardsManager.h"
#include "shop/ShopManager.h"
#include "shop/ShopScreen.h"

#include <algorithm>

namespace game {

using engine::Bind;

namespace {

// None when there is no such present today.
std::shared_ptr<ShopOfferInstance> FindGift(const ShopOffers& offers, ShopPurchaseType type) {
    // Both types must match, so an offer of the same purchase type that is no daily gift is passed
    // over.
    const auto gift = std::ranges::find_if(offers, [&](const auto& offer) {
        return offer->PurchaseType() == type && offer->ClientInfo.OfferType == ShopOfferType::DailyGift;
    });
    return gift == offers.end() ? nullptr : *gift;
}

// Takes null as well, so callers can hand on what FindGift returns.
bool IsWaiting(const std::shared_ptr<ShopOfferInstance>& gift) {
    return gift && !gift->InCooldown && !gift->PurchaseLimitReached();
}

} // namespace

void HomeShortcuts::Describe(engine::Describer<HomeShortcuts>& type) {
    type.Base<Component>()
        .Field<&HomeShortcuts::m_challenges>("m_challenges")
        .Field<&HomeShortcuts::m_wheel>("m_wheel")
        .Field<&HomeShortcuts::m_wheelMark>("m_wheelMark")
        .Field<&HomeShortcuts::m_presentMark>("m_presentMark")
        .Action("OpenWheel", &HomeShortcuts::OpenWheel)
        .Action("OpenPresents", &HomeShortcuts::OpenPresents);
}

void HomeShortcuts::WhenStarted() {
    ChallengesManager::DailyChallengesChanged.Add(Bind<&HomeShortcuts::ShowChallenges>(this));
    ShowChallenges();
    // Empty offers hide the wheel and both marks. This stays ahead of adding the listener, or it
    // could blank offers already shown.
    ShowOffers({}, 0);
    if (ShopManager* const shop = ShopManager::Instance())
        shop->AddShopOffersListener(Bind<&HomeShortcuts::ShowOffers>(this));
}

void HomeShortcuts::WhenDestroyed() {
    // The bindings point to this object, so they have to go before it does.
    ChallengesManager::DailyChallengesChanged.Remove(Bind<&HomeShortcuts::ShowChallenges>(this));
    if (ShopManager* const shop = ShopManager::Instance())
        shop->RemoveShopOffersListener(Bind<&HomeShortcuts::ShowOffers>(this));
}

// A mark comes back by itself.
void HomeShortcuts::EachFrame() {
    if (ShopManager* const shop = ShopManager::Instance())
        shop->AutoRefresh();
}

void HomeShortcuts::ShowChallenges() {
    ChallengesManager* const manager = ChallengesManager::Instance();
    if (!manager || !m_challenges)
        return;
    const std::vector<ChallengeState> challenges = manager->GetDailyChallenges();
    // Of three complete challenges with one claimed, the mark shows 2. At 0 its parent object is
    // hidden.
    const auto ready = std::ranges::count_if(challenges, [](const auto& each) { return each.IsComplete() && !each.Claimed; });
    m_challenges->SetText(std::to_string(ready));
    GeneralHelpers::Enable(m_challenges->GetObject().GetParent(), ready > 0);
}

void HomeShortcuts::ShowOffers(const ShopOffers& offers, int /*serial*/) {
    const auto wheel = FindGift(offers, ShopPurchaseType::GachaSpinner);
    // The wheel stays visible while it cools down; only its mark goes.
    GeneralHelpers::Enable(m_wheel.Get(), wheel != nullptr);
    GeneralHelpers::Enable(m_wheelMark.Get(), IsWaiting(wheel));
    GeneralHelpers::Enable(m_presentMark.Get(), IsWaiting(FindGift(offers, ShopPurchaseType::Gacha)));
}

void HomeShortcuts::OpenWheel() {
    ShopManager* const shop = ShopManager::Instance();
    // Looked up anew at the press, as the offers shown last may be outdated. No shop, no wheel or
    // a wheel in cooldown all lead to OpenPresents.
    const auto wheel = shop ? FindGift(shop->GetOffers(), ShopPurchaseType::GachaSpinner) : nullptr;
    if (IsWaiting(wheel))
        shop->OpenGachaSpinnerPurchasePopup(*wheel);
    else
        OpenPresents();
}

void HomeShortcuts::OpenPresents() {
    MenuController* const menu = MenuController::Instance();
    if (!menu)
        return;
    if (const ShopManager* const shop = ShopManager::Instance(); shop && shop->IsOfflineShop())
        return DailyRewardsManager::ShowOfflineNotice(false); // the shop has none either
    menu->LerpToScreen(MenuScreenType::Shop);
    if (ShopScreen* const shop = menu->GetScreen<ShopScreen>(MenuScreenType::Shop))
        shop->ScrollToSection(ShopOfferType::DailyGift);
}

} // namespace game
