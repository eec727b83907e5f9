// Flies rewards to where they go: a button, the lives, the counters of coins and diamonds.
#pragma once
#include "framework/Singleton.h"
#include "player/CurrencyType.h"
#include "ui/UIObjectMover.h"

#include <vector>

namespace game {

class RewardAnimationHelper final : public SceneSingleton<RewardAnimationHelper> {
public:
    static void Describe(engine::Describer<RewardAnimationHelper>& type);
    void WhenDisabled() override;

    // Those that are given together leave one after the other. The object is destroyed when it has arrived.
    void UIItemFly(engine::SceneObject& object, engine::Vector3 target, UIObjectMover::Audio audio);
    // Coins and diamonds only.
    void FlyCurrency(CurrencyType type, int amount, engine::Vector3 from);
    // A copy of the picture flies to where the player will find the thing: clothes to the wardrobe, hearts to their counter, what
    // helps in levels to the button for them. Coins and diamonds leave it by themselves.
    void FlyHome(std::string_view itemID, int amount, engine::SceneObject& picture);

private:
    engine::Routine RunFlights();
    bool MoveFlights(double time);

    float m_claimAnimDuration = 0.6f;
    float m_delayBetweenEachFly = 0.12f;
    engine::AnimationCurve m_claimAnimCurve;
    engine::AnimationCurve m_claimScaleCurve;

    std::vector<UIObjectMover> m_movers; // one without an object is done
    bool m_isMoving = false;
};

} // namespace game
