/*
 * Feeds a number counter with the player's balance every frame and hides it when it isn't needed.
 * Counters with a flyer target enter a list shared per currency when they are enabled, and the
 * static calls look there for the one to act on. The hold and flyer flags live in that shared
 * state as well, so a counter enabled in the midst of a flight takes the hold over. A flight asks
 * for GetFlyerTarget first, which may bring a hidden counter out, and sets the flags afterwards.
 */
#include "shop/CurrencyRenderer.h"

#include "engine/core/Clock.h"
#include "framework/CoroutineUtils.h"
#include "framework/InstantMessageSystem.h"
#include "menu/MenuController.h"
#include "menu/TopBarController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AudioHandler.h"
#include "shop/ShopScreen.h"
#include "ui/PopupManager.h"

#include <array>

namespace game {

using engine::Bind;

namespace {

// What all counters of a currency share. It outlives them: coins may be on their way from one scene to the next.
struct Shared {
    std::vector<engine::Ref<CurrencyRenderer>> counters; // those that were enabled last come first
    bool isHeld = false;
    bool hasFlyers = false;
};
Shared& Get(CurrencyType type) {
    // Indexed by the enum's value, which must therefore stay below 6.
    static std::array<Shared, 6> shared;
    return shared[size_t(type)];
}

} // namespace

void CurrencyRenderer::Describe(engine::Describer<CurrencyRenderer>& type) {
    type.Base<SmartHideable>()
        .Field<&CurrencyRenderer::m_currencyType>("m_currencyType")
        .Field<&CurrencyRenderer::m_flyerTarget>("m_flyerTarget")
        .Field<&CurrencyRenderer::m_counterRenderer>("m_counterRenderer")
        .Field<&CurrencyRenderer::m_hideIfZero>("m_hideIfZero")
        .Action("OnPlusButtonPressed", &CurrencyRenderer::OnPlusButtonPressed);
}

void CurrencyRenderer::WhenEnabled() {
    if (!m_counterRenderer)
        m_counterRenderer = GetComponent<CounterRenderer>();
    Shared& shared = Get(m_currencyType);
    // A held counter keeps the number it has; a free one jumps to the balance instead of counting
    // up to it from an old number.
    m_counterRenderer->HoldAtCurrent = shared.isHeld;
    if (!shared.isHeld)
        ForceToTarget();
    if (m_flyerTarget) {
        // Drops counters that are gone and its own earlier entry, so enabling it again moves it to
        // the front without a duplicate.
        std::erase_if(shared.counters, [this](const auto& other) { return !other || other == this; });
        shared.counters.insert(shared.counters.begin(), this);
    }
    // An inactive object gets no EachFrame, so the inventory's message has to wake it. While it
    // comes out for flyers the balance may still be 0, and hiding would take away their target.
    if (m_hideIfZero && GetTargetValue() == 0 && !m_enablingToFly) {
        GetObject().SetActive(false);
        InstantMessageSystem::AddListener(Inventory::INVENTORY_CHANGED, Bind<&CurrencyRenderer::UpdateHideIfZero>(this));
    }
}

void CurrencyRenderer::WhenDestroyed() {
    // Here and not on disabling, because it listens while it is inactive.
    InstantMessageSystem::RemoveListener(Inventory::INVENTORY_CHANGED, Bind<&CurrencyRenderer::UpdateHideIfZero>(this));
}

bool CurrencyRenderer::UpdateHideIfZero() {
    if (GetTargetValue() == 0)
        return false;
    InstantMessageSystem::RemoveListener(Inventory::INVENTORY_CHANGED, Bind<&CurrencyRenderer::UpdateHideIfZero>(this));
    GetObject().SetActive(true);
    return false; // others may care too
}

void CurrencyRenderer::ForceToTarget() {
    m_counterRenderer->TargetValue = GetTargetValue();
    m_counterRenderer->InitText();
}

void CurrencyRenderer::EachFrame() {
    m_counterRenderer->TargetValue = GetTargetValue();
    const double now = engine::Clock::GetGameTime();
    // Flyers count as movement, so the second of rest starts only when they are done and the
    // number has arrived: still since 10.0, it goes in the first frame after 11.0.
    if (!m_counterRenderer->AtTargetValue() || Get(m_currencyType).hasFlyers) {
        m_lastChange = now;
    } else if (m_autoHide && now > m_lastChange + 1) {
        m_autoHide = false;
        GetObject().SetActive(false);
    }
}

int32_t CurrencyRenderer::GetTargetValue() const {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return 0;
    switch (m_currencyType) {
    case CurrencyType::Coins:
        return profile->GetSoftCurrency();
    case CurrencyType::Diamonds:
        return profile->GetHardCurrency();
    case CurrencyType::Stars:
        return profile->GetStars();
    default:
        return 0;
    }
}

void CurrencyRenderer::SetVisible(bool visible) {
    // Hiding only arms the timer in EachFrame; showing acts at once and disarms it.
    m_autoHide = !visible;
    if (visible)
        GetObject().SetActive(true);
}

CurrencyRenderer* CurrencyRenderer::GetRenderer(CurrencyType type) {
    CurrencyRenderer* first = nullptr;
    for (const engine::Ref<CurrencyRenderer>& counter : Get(type).counters) {
        if (counter && counter->GetObject().IsActiveInHierarchy())
            return counter.Get();
        // A reference to a destroyed counter gives null, so the next one gets its turn as the
        // fallback.
        if (!first)
            first = counter.Get();
    }
    return first;
}

void CurrencyRenderer::HoldAtCurrent(CurrencyType type, bool hold) {
    Get(type).isHeld = hold;
    if (const CurrencyRenderer* const counter = GetRenderer(type))
        counter->m_counterRenderer->HoldAtCurrent = hold;
}
bool CurrencyRenderer::HeldAtCurrent(CurrencyType type) {
    return Get(type).isHeld;
}
void CurrencyRenderer::SetPeakValue(CurrencyType type, int32_t peak) {
    if (const CurrencyRenderer* const counter = GetRenderer(type))
        counter->m_counterRenderer->SetPeakValue(peak);
}
void CurrencyRenderer::SetFlyerActive(CurrencyType type, bool isActive) {
    Get(type).hasFlyers = isActive;
}

bool CurrencyRenderer::IsArriving(CurrencyType type) {
    const CurrencyRenderer* const counter = GetRenderer(type);
    // A hidden counter doesn't update its number and could seem to be counting forever, so its
    // number isn't asked.
    return counter && (Get(type).isHeld || Get(type).hasFlyers ||
                       (counter->GetObject().IsActiveInHierarchy() && !counter->m_counterRenderer->AtTargetValue()));
}

engine::RectTransform* CurrencyRenderer::GetFlyerTarget(CurrencyType type, bool forceActive) {
    CurrencyRenderer* const counter = GetRenderer(type);
    if (!counter)
        return nullptr;
    if (forceActive && !counter->GetObject().IsActiveInHierarchy())
        counter->ComeOutForFlyers();
    return counter->m_flyerTarget.Get();
}

void CurrencyRenderer::ComeOutForFlyers() {
    TopBarController* const bar = TopBarController::Instance();
    if (!bar || !bar->GetObject().IsActiveInHierarchy())
        return;
    if (PopupManager* const popups = PopupManager::Instance())
        popups->SetPopupNeedsCurrency(true);
    // SetVisible enables the object, and without this flag WhenEnabled would switch it off again
    // at a balance of 0.
    m_enablingToFly = true;
    SetVisible(true);
    m_enablingToFly = false;
    if (!m_hideIfZero)
        SetVisible(false); // once it stands still again
    // FlyToRenderer measures the target's place right after this, so the layout has to be settled
    // by now.
    bar->ForceRightLayoutRebuild();
}

void CurrencyRenderer::OnPlusButtonPressed() {
    MenuController* const menu = MenuController::Instance();
    if (!menu || PopupManager::IsAnyOpen())
        return; // the popup's own button offers what is missing
    AudioHandler::Play("ui_BRX_button_generic");
    menu->LerpToScreen(int(MenuScreenType::Shop), m_currencyType);
    // Runs on another object, so it doesn't depend on this counter staying active.
    OffNodeCoroutine::Instance()->StartRoutine(ScrollShop());
}

// Twice: the page comes in as it will be, and what it only found out on its way finds its place.
engine::Routine CurrencyRenderer::ScrollShop() {
    // Read before the first wait, after which nothing touches this counter any more. Whatever
    // isn't coins, stars too, leads to the diamonds.
    const ShopOfferType wanted = m_currencyType == CurrencyType::Coins ? ShopOfferType::Coins : ShopOfferType::Diamonds;
    const auto scroll = [wanted] {
        if (ShopScreen* const shop = ShopScreen::Instance())
            shop->ScrollToSection(wanted);
    };
    scroll();
    while (MenuController::Instance() && MenuController::Instance()->IsLerping())
        co_yield engine::NextFrame();
    scroll();
}

} // namespace game
