// Coins that spring out of a prize box, hover around what they are worth, and leave for good. Only for the eye: what they are
// worth flies to its counter by itself.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

#include <vector>

namespace game {

// All places and distances are those of the coins' own parent.
class GachaCoinSwarm final : public engine::Component {
public:
    static void Describe(engine::Describer<GachaCoinSwarm>& type);

    // Those out of a card scatter in all directions.
    void StartCoins(int count, bool fromCard, bool vanishQuickly);
    // Until then they go on hovering, however old they are.
    void AllowVanish();
    void Dispose();

    void EachFixedStep() override;
    void WhenDisabled() override { Dispose(); }

private:
    struct Coin {
        engine::Ref<engine::SceneObject> m_sprite;
        engine::Vector3 m_basePos{0};
        engine::Vector3 m_nextPos{0};
        engine::Vector3 m_vel{0};
        float m_moveTime = 0;
        float m_age = 0;
        bool m_allowVanish = false;
    };

    Coin MakeCoin(bool vanishQuickly) const;
    void Scatter(Coin& coin, engine::Vector3& start, int index, float angleStep) const;
    void Step(Coin& coin) const;
    void ChooseNextPlace(Coin& coin) const;
    engine::Routine Ring(int count);

    engine::Ref<engine::SceneObject> m_coinOriginal;
    float m_swarmSpread = 0.4f;
    float m_swarmRandDist = 0.25f;
    engine::Vector3 m_startPos{0, 0, 0};
    engine::Vector3 m_startPos2{0, 0, 0}; // of those out of a card
    engine::Vector3 m_swarmPos{0, 0, 0};
    engine::Vector3 m_endPos{0, 0, 0};
    float m_accMagnitude = 12; // how hard they are drawn to their places
    float m_damping = 3;       // a second
    float m_life = 1.5f;       // seconds

    std::vector<Coin> m_coins;
};

} // namespace game
