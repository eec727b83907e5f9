// One counter of the top bar: coins, diamonds or stars. It counts to what the player has, and waits while coins are on their way.
#pragma once
#include "engine/core/RectTransform.h"
#include "player/CurrencyType.h"
#include "shop/CounterRenderer.h"
#include "ui/SmartHideable.h"

namespace game {

class CurrencyRenderer final : public SmartHideable {
public:
    static void Describe(engine::Describer<CurrencyRenderer>& type);
    void WhenEnabled() override;
    void EachFrame() override;
    void WhenDestroyed() override;

    // The counter in use; none when there is none.
    static CurrencyRenderer* GetRenderer(CurrencyType type);
    // Where flying coins land; none without a counter. A hidden one comes out for them if so wished.
    static engine::RectTransform* GetFlyerTarget(CurrencyType type, bool forceActive);
    // While it is held a counter stays at what it shows.
    static void HoldAtCurrent(CurrencyType type, bool hold);
    static bool HeldAtCurrent(CurrencyType type);
    // The counter goes to that value first.
    static void SetPeakValue(CurrencyType type, int32_t peak);
    // While something flies there, a counter that wants to hide stays.
    static void SetFlyerActive(CurrencyType type, bool isActive);
    // While some of it is on its way or is being counted.
    static bool IsArriving(CurrencyType type);

    // What the player has of it.
    int32_t GetTargetValue() const;
    // False: it goes once it has stood still for a second.
    void SetVisible(bool visible) override;
    // To where there is more of it.
    void OnPlusButtonPressed();

private:
    void ForceToTarget();
    void ComeOutForFlyers();
    bool UpdateHideIfZero();
    engine::Routine ScrollShop();

    CurrencyType m_currencyType = CurrencyType::Coins;
    engine::Ref<engine::RectTransform> m_flyerTarget; // without one nothing flies here
    engine::Ref<CounterRenderer> m_counterRenderer;
    bool m_hideIfZero = false;
    bool m_autoHide = false;
    double m_lastChange = 0;
    bool m_enablingToFly = false;
};

} // namespace game
