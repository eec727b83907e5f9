// Shows one dance bucket below the board: the water rises as pieces fly in, and when it is full it turns round to its step and
// waits to be pressed.
#pragma once
#include "dance/DanceBucket.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/core/Event.h"

namespace engine {
class Animator;
class Text;
} // namespace engine

namespace game {

class BucketUsedBanner;
class DanceBucketTooltip;
class DanceBucketTooltipButton;
class ObjectFlyer;
struct DressBoosterData;

class DanceBucketRenderer final : public engine::Component {
public:
    static void Describe(engine::Describer<DanceBucketRenderer>& type);
    void WhenEnabled() override;
    void EachFrame() override;
    void EachFixedStep() override;
    void WhenDestroyed() override;

    engine::Event<> OnUse;

    // The booster and the flyer, which brings the pieces, may be missing.
    void Setup(const DanceBucket::StepSettings& settings, TileColour colour, const DressBoosterData* booster, int index,
               ObjectFlyer* flyer);
    void SetDanceMoveSprite(const engine::Asset<engine::Sprite>& sprite);
    void SetUsedBanner(BucketUsedBanner& banner);
    // Opens while a bucket that fills is held down.
    void SetTooltip(DanceBucketTooltip& tooltip);
    // What the booster looks like; none for none.
    static engine::Asset<engine::Sprite> FindBoosterSprite(const DressBoosterData* booster, TileColour colour);
    void Reset();
    void Lock();
    void Unlock();

    void BeginTileFlight(const TileRenderer& renderer, int count);
    // The counter runs up to the end.
    void Fill() { m_renderTargetValue = m_fullValue; }
    // Uses it if it shows its step and the board is at rest.
    void ButtonPressed();
    void Use();

    TileColour GetTileColour() const { return m_tileColour; }
    engine::Asset<engine::Sprite> GetDanceMoveSprite() const;
    engine::RectTransform* GetFlyerOrigin() const { return m_dummyFlyerImage ? &m_dummyFlyerImage->GetRect() : nullptr; }

    // For tutorials, which let them shine through the dimmed screen.
    engine::Ref<engine::Button> GetButton() const { return m_button; }
    engine::Ref<engine::Image> WaterMask() const { return m_waterMask; }
    // With the material of a cover's exceptions; none: below it again.
    void ShowThroughCover(const engine::Asset<engine::Material>& material);
    engine::Ref<engine::Image> BucketBackBackground() const { return m_bucketBackBackground; }
    engine::Ref<engine::Image> BucketBoosterPanel() const { return m_bucketBoosterPanel; }

private:
    struct Arrival {
        int count;
        uint32_t sound;
        bool operator==(const Arrival&) const = default;
    };

    void TintWith(const engine::Colour& tint);
    void OnBoardBecomesStable(bool stable) { m_boardStable = stable; }
    void TileFlightComplete(Arrival arrival);
    void SetCounter(int value);
    void Filled();
    void HideMove(std::string_view trigger);
    void SetWaterLevel(float level);
    void RefreshTooltip();
    void OpenTooltip();
    void CloseTooltip();
    int GetWave(double delay) const;
    void SetTrigger(std::string_view trigger);

    engine::Ref<engine::Image> m_bucketBackBackground;
    engine::Ref<engine::Image> m_bucketBoosterPanel;
    engine::Ref<engine::Image> m_waterMask;
    engine::Ref<engine::Image> m_tileImage; // where the pieces fly to
    engine::Ref<engine::Image> m_boosterImage;
    engine::Ref<engine::Image> m_danceMoveImage;
    engine::Ref<engine::Image> m_dummyFlyerImage; // where the booster flies from
    engine::Ref<engine::Image> m_water1;
    engine::Ref<engine::Image> m_water2;
    engine::Ref<engine::Image> m_waterStatic;
    engine::Ref<engine::Image> m_filledLightBurstTinted;
    engine::Ref<engine::RectTransform> m_waterTransform;
    engine::Ref<engine::RectTransform> m_fullTransform; // places of the water
    engine::Ref<engine::RectTransform> m_emptyTransform;
    engine::Ref<engine::SceneObject> m_filledLightBurstRoot;
    engine::Ref<engine::Text> m_counterText;
    engine::Ref<engine::Button> m_button;
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::Animator> m_animatorWaterLevel;
    engine::Ref<DanceBucketTooltipButton> m_danceBucketTooltipButton;
    engine::DesignerEvent<> m_tileArrivesEvent;
    engine::DesignerEvent<> m_filledEvent;
    engine::DesignerEvent<> m_usedEvent;
    float m_counterInterval = 0.1f; // seconds from one number to the next
    float m_waterLerpFill = 0.1f;   // parts of the way that the water makes in a fixed step
    float m_waterLerpEmpty = 0.2f;
    float m_mexicanWaveDelay = 0.25f; // from one full bucket to the next
    float m_mexicanWavePeriod = 4;    // seconds after which a full one shows its booster again

    const DanceBucket::StepSettings* m_stepSettings = nullptr;
    TileColour m_tileColour = TileColourNone;
    engine::Ref<ObjectFlyer> m_flyer;
    engine::Ref<BucketUsedBanner> m_usedBanner;
    engine::Ref<DanceBucketTooltip> m_tooltip;
    float m_currentWater = 0;
    int m_renderTargetValue = 0;
    int m_renderedValue = 0;
    int m_fullValue = 1;
    int m_filledIndex = 0;
    float m_timeSinceCountChange = 0;
    bool m_showingMove = false;
    bool m_boardStable = true;
    bool m_locked = false;
    int m_lastWaveIndex = 0;
    double m_waveOffset = 0; // in game time
};

} // namespace game
