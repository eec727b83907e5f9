// What popups need of the counters of coins and diamonds. Without a bar or a flyer they do without.
#pragma once
#include "engine/core/Component.h"
#include "player/CurrencyType.h"

namespace game {

// The counters at the top of the screen. The first one in the loaded scenes is used.
class CurrencyBar : public engine::Component {
public:
    static void Describe(engine::Describer<CurrencyBar>& type) { type.Base<Component>(); }

    virtual bool IsShown() const { return false; }
    // Shows it in front of the dimmer, or just in front of the scene when there is none. The call that comes back undoes it.
    virtual engine::Delegate<> MoveCurrencyAboveDimmer(engine::SceneObject* /*dimmer*/, bool /*justForFlyers*/) { return {}; }
};

// Coins or diamonds on their way to the bar. The first one in the loaded scenes is used.
class CurrencyFlyer : public engine::Component {
public:
    static void Describe(engine::Describer<CurrencyFlyer>& type) { type.Base<Component>(); }

    virtual CurrencyType GetCurrency() const { return CurrencyType::Coins; }
    virtual bool IsFlying() const { return false; }
    virtual void FlyToRenderer(int /*amount*/, engine::Vector3 /*from*/) {}
    // From where they come when nobody says anything else.
    virtual void FlyToRenderer(int /*amount*/) {}
};

} // namespace game
