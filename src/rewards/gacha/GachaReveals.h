// What comes out of a prize box beside cards: coins that fly to their counter, and outfits that somebody wears.
#pragma once
#include "engine/core/Component.h"
#include "rewards/gacha/GachaItem.h"

namespace engine {
class Animator;
class ParticleSystem;
class Text;
} // namespace engine

namespace game {

class GachaCoinSwarm;
class GachaFlow;

// There is one, which is shown again and again.
class GachaItemCurrency final : public engine::Component, public GachaItem {
public:
    static void Describe(engine::Describer<GachaItemCurrency>& type);

    // The coins start at that place in the world. Those of a duplicate have no banner: the card was there. The swarm goes with
    // them, if there is one.
    void Setup(GachaFlow& flow, int count, bool fromDuplicate, engine::Vector3 source, GachaCoinSwarm* swarm);
    // An advert was watched while they are seen: as many come once more.
    void DoubleReward();
    // For the animation: "vanish" has ended.
    void AnimationFinished();

    engine::Routine Box_Show() override;
    engine::Routine Box_Hide() override;

private:
    void FlyCoins() const;
    engine::Routine Vanish();

    engine::Ref<engine::SceneObject> m_bannerObject;
    engine::Ref<engine::Text> m_countObject;
    float m_duration = 1.6f;
    float m_duplicateDuration = 1.2f;
    float m_vanishDuration = 2; // at least
    engine::Ref<engine::Animator> m_animator;

    engine::Ref<GachaFlow> m_flow;
    int m_count = 0;
    bool m_fromDuplicate = false;
    bool m_finished = false;
    engine::Vector3 m_source{0, 0, 0};
    engine::Ref<GachaCoinSwarm> m_swarm;
};

class GachaItemOutfit final : public engine::Component, public GachaItem {
public:
    static void Describe(engine::Describer<GachaItemOutfit>& type);

    void Setup(GachaFlow& flow, std::string outfit);

    void Box_PreShow() override;
    engine::Routine Box_Show() override;
    engine::Routine Box_Hide() override;

private:
    float m_duration = 2.6f;
    float m_audioDelay = 0.3f;
    float m_hideDuration = 0.4f;
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::ParticleSystem> m_particles;

    engine::Ref<GachaFlow> m_flow;
    std::string m_outfit;
};

// Says that the player had a reward already. It comes when its object is switched on, and goes by itself.
class GachaDuplicateBanner final : public engine::Component {
public:
    static void Describe(engine::Describer<GachaDuplicateBanner>& type);
    void WhenEnabled() override;

    void AnimationFinished() { m_finished = true; }

private:
    engine::Routine ShowAndLeave();

    engine::Ref<engine::Animator> m_animator;
    float m_holdTime = 1;
    bool m_finished = false;
};

} // namespace game
