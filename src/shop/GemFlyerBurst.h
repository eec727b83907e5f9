// Coins or diamonds that spring out where they were earned and fly to their counter. The counter waits for the first of them.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/core/RectTransform.h"
#include "ui/CurrencyBar.h"

#include <vector>

namespace game {

class GemFlyerBurst final : public CurrencyFlyer {
public:
    using CoinsArriveHandler = engine::Delegate<int>;

    static void Describe(engine::Describer<GemFlyerBurst>& type);
    void WhenStarted() override;
    void EachFrame() override;
    void WhenDisabled() override { Dispose(); }

    CurrencyType GetCurrency() const override { return m_currencyType; }
    bool IsFlying() const override { return !m_particles.empty(); }
    // To the currency's counter; nothing flies when there is none. A burst that is still flying ends.
    void FlyToRenderer(int amount, engine::Vector3 from) override;
    void FlyToRenderer(int amount) override;
    // Between two places, past all counters. The handler hears of the amount when the first one lands.
    void FlyToTarget(int amount, const engine::RectTransform& from, const engine::RectTransform& to,
                     const CoinsArriveHandler& whenArrived);

private:
    struct Particle {
        engine::Ref<engine::SceneObject> object;
        engine::Vector3 offset{0}; // where the burst takes it, from the start
        float delay = 0;
    };

    void Spawn(engine::Vector3 start, engine::Vector3 end, int count);
    void ChooseCounts(int count);
    void AddParticle(int index, float radius, float firstAngle);
    void Burst();
    void Travel();
    // False once it has landed.
    bool Move(const Particle& particle, float t);
    void Ring();
    void ArrivedAtRenderer();
    void Release();
    void Dispose();

    CurrencyType m_currencyType = CurrencyType::Coins;
    engine::Ref<engine::RectTransform> m_source;       // where they start unless somebody says it
    engine::Ref<engine::SceneObject> m_particleObject; // the original of all that fly
    float m_burstTime = 0.3f;                          // seconds
    float m_burstRadius = 240;
    float m_burstRadiusRandomness = 0.25f; // as parts of the distance and of the way to the next one
    float m_burstAngleRandomness = 0.3f;
    bool m_forceSingleBurstOnly = false;
    float m_flyTime = 0.55f;
    float m_totalDelaySpread = 0.25f;
    engine::AnimationCurve m_burstProgressCurve;
    engine::AnimationCurve m_travelProgressCurve;
    engine::AnimationCurve m_midOffsetCurve; // what it adds to the offset on the way: -1 takes it back
    int m_maxParticlesPerBurst = 0;          // 0: one burst of all
    float m_startScale = 1;
    float m_midScale = 1;
    float m_endScale = 1;

    int m_amount = 0;
    int m_burstCount = 0;
    int m_countPerBurst = 0;
    int m_currentBurst = 0;
    float m_totalBurstTime = 0;
    float m_currentTime = 0;
    engine::Vector3 m_startPosition{0};
    engine::Vector3 m_endPosition{0};
    std::vector<Particle> m_particles;
    bool m_holdingCurrency = false;
    bool m_arriveTriggered = false;
    double m_nextRing = 0; // in game time
    CoinsArriveHandler m_whenArrived;
};

} // namespace game
