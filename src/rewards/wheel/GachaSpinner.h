// The prize wheel itself, without a popup around it.
#pragma once
#include "engine/canvas/Image.h"
#include "rewards/gacha/RewardSprites.h"
#include "rewards/wheel/GachaSpinnerDefinition.h"

namespace engine {
class Animator;
class Text;
} // namespace engine

namespace game {

// One prize of the wheel: two halves of a disc, its picture and how much it is.
class SpinnerSegment final : public engine::Component {
public:
    // The disc that it is cut out of.
    struct Look {
        engine::Asset<engine::Sprite> sprite;
        int quadrant = 0; // where the picture's cut begins: 0 top, 1 right, 2 bottom, 3 left
    };
    static void Describe(engine::Describer<SpinnerSegment>& type);

    // In degrees around the wheel.
    void Setup(float angle, float spread, const Look& look, const engine::Asset<engine::Sprite>& reward,
               const std::string& amount);
    // The won prize gets better before the player's eyes.
    void Upgrade(const Look& look, const std::string& amount);

private:
    void SetLook(engine::Image* left, engine::Image* right, const Look& look) const;

    engine::Ref<engine::Image> m_backgroundL;
    engine::Ref<engine::Image> m_backgroundR;
    engine::Ref<engine::Image> m_upgradeBackgroundL;
    engine::Ref<engine::Image> m_upgradeBackgroundR;
    engine::Ref<engine::SceneObject> m_rewardParent;
    engine::Ref<engine::Image> m_reward;
    engine::Ref<engine::Text> m_rewardAmount;
    engine::Ref<engine::Text> m_upgradeRewardAmount;
    engine::Ref<engine::Animator> m_animator;
    float m_angle = 0;
    float m_spread = 0;
};

class GachaSpinner final : public engine::Component {
public:
    enum class LightsAnimation { ThreeLights, OneLight, Flashing };
    // What the segments of a level look like, in turn.
    struct SegmentUpgrade {
        std::vector<engine::Asset<engine::Sprite>> m_sprite;
        std::vector<int> m_quadrant;

        static void Describe(engine::Describer<SegmentUpgrade>& type);
    };
    static void Describe(engine::Describer<GachaSpinner>& type);

    // The wheel of an offer, below that object. None when its file can't be read.
    static GachaSpinner* Create(const ShopOfferInstance& offer, engine::SceneObject& parent);
    static GachaSpinner* Create(const ShopOfferInstance& offer, const GachaSpinnerDefinition& definition,
                                engine::SceneObject& parent);

    engine::Asset<engine::Sprite> GetRewardSprite(const GachaSpinnerSegment& segment) const;
    const RewardSprites& GetRewardSprites() const { return m_rewardSprites; }
    void SetLightsAnimation(LightsAnimation lights);
    void SetAngle(float degrees);

    // Whether winning that segment makes it better. PerformUpgrade then shows it.
    bool SetupUpgrade(const ShopOfferInstance& offer, const GachaSpinnerDefinition& definition, size_t segment);
    void PerformUpgrade();

private:
    void Setup(const ShopOfferInstance& offer, const GachaSpinnerDefinition& definition);
    SpinnerSegment::Look GetLook(size_t level, size_t segment) const;

    engine::Ref<engine::SceneObject> m_referenceSeparatingBar;
    engine::Ref<SpinnerSegment> m_referenceSpinnerSegment;
    engine::Ref<engine::SceneObject> m_spinningTransform;
    engine::Ref<engine::Animator> m_flashingLights;
    engine::Ref<engine::SceneObject> m_pointer;
    std::vector<SegmentUpgrade> m_segmentUpgrades;
    RewardSprites m_rewardSprites;

    std::vector<engine::Ref<SpinnerSegment>> m_spinnerSegments;
    engine::Ref<SpinnerSegment> m_segmentToUpgrade;
    SpinnerSegment::Look m_newSegmentLook;
    std::string m_newSegmentAmount;
};

} // namespace game
