// One counter of the top bar: coins, diamonds or stars. It counts to what the player has, and waits while coins are on their way.
#pragma once
#include "engine/core/Component.h"
#include "player/CurrencyType.h"

namespace engine {
class RectTransform;
}

namespace game {

class CurrencyRenderer : public engine::Component {
public:
    static void Describe(engine::Describer<CurrencyRenderer>& type);

    // The counter in use; none when there is none.
    static CurrencyRenderer* GetRenderer(CurrencyType type);
    // Where flying coins land. A hidden counter comes out for them if so wished.
    static engine::RectTransform* GetFlyerTarget(CurrencyType type, bool forceActive);
    // While it is held a counter stays at what it shows.
    static void HoldAtCurrent(CurrencyType type, bool hold);
    static bool HeldAtCurrent(CurrencyType type);
    // The counter goes to that value first.
    static void SetPeakValue(CurrencyType type, int32_t peak);

    // False: it goes once it has stood still for a second.
    virtual void SetVisible(bool visible);

private:
    CurrencyType m_currencyType = CurrencyType::Coins;
    engine::Ref<engine::RectTransform> m_flyerTarget;
};

} // namespace game
