// The opening of a prize box: it waits for a tap, bursts open, and one reward after the other comes out.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/data/Template.h"
#include "rewards/gacha/GachaCard.h"
#include "rewards/gacha/RewardSprites.h"
#include "ui/GachaAssetsManager.h"

#include <map>
#include <vector>

namespace engine {
class Animator;
class Button;
} // namespace engine

namespace game {

class CharacterCustomisation;
class GachaAnimEvents;
class GachaCoinSwarm;
class GachaDuplicateBanner;
class GachaItemCurrency;

class GachaFlow final : public engine::Component {
public:
    using BoxType = GachaAssetsManager::BoxType;

    // How cards get from the box to their places.
    struct CardFlight {
        static void Describe(engine::Describer<CardFlight>& type);

        float m_duration = 0.45f;
        float m_slamAudioTime = 0.32f;
        engine::AnimationCurve m_completionCurve;
        engine::AnimationCurve m_scaleCurve;
    };

    static void Describe(engine::Describer<GachaFlow>& type);
    void WhenCreated() override;

    // Begins an opening. The screen is shown already.
    void SetupGacha(const std::vector<GachaCard::Item>& items, bool canWatchAd, BoxType boxType);
    // A tap anywhere: opens the box, then brings all that is left, then leaves.
    void TapToSkip();
    void CloseButtonPressed();
    // An advert was watched: the cards show twice as much.
    void DoubleRewards();

    // For the reveals.
    const CardFlight& GetCardFlight() const { return m_cardFlight; }
    const RewardSprites& GetRewardSprites() const { return m_rewardSprites; }
    // The player has tapped for the rest.
    bool IsHurried() const { return m_isHurried; }
    // For as long as something is to be looked at. A glance is enough for who wants the rest.
    engine::Routine WaitForSecondsOrTap(float seconds);
    void DuplicateBanner();
    // The card bursts, and its coins fly to their counter.
    engine::Routine ExplodeIntoCurrency(engine::Ref<engine::SceneObject> card, GachaCard::Item item);
    engine::Routine Enable3DOutfit(std::string itemID);
    void Configure3DOutfit(const std::string& itemID);
    void Hide3DOutfit();

private:
    using BoxObjects = std::map<BoxType, engine::Ref<engine::SceneObject>>;

    static engine::SceneObject* ShowOnly(const BoxObjects& objects, BoxType type);
    static BoxType GetEffectType(const std::vector<GachaCard::Item>& items, BoxType boxType);
    void ClearCards();
    void ResetGacha();
    void ResetTimers();
    void AddReveals(const std::vector<GachaCard::Item>& items);
    GachaCard& AddCard(const GachaCard::Item& item);
    void SetCardPositions(const std::vector<engine::Ref<GachaCard>>& cards);
    bool CanShowOutfit(const std::string& itemID) const;

    engine::Routine RevealItems(bool canWatchAd);
    bool PointAtBox() const;
    engine::Routine WaitForOpening();
    engine::Routine ThrowCards(size_t first);
    engine::Routine Close();
    engine::Routine ShowDoubledCards();

    float m_openTimeDelay = 0; // between the effect and the box's motion; below 0 the box moves first
    float m_cardInitialDelay = 0.9f;
    float m_cardIntervalDelay = 0.35f;
    float m_duplicateExplodeDelay = 0.5f;
    float m_animationSpeedUpScale = 2;
    float m_fingerPointerDelay = 4; // 0: never
    float m_leaveTime = 0.25f;
    engine::Ref<engine::Animator> m_leaveAnimator; // takes the screen away
    engine::Ref<engine::SceneObject> m_gachaBox;   // where everything comes from
    BoxObjects m_gachaChests;
    BoxObjects m_gachaDressVfx;
    BoxObjects m_gachaChestVfx;
    engine::Asset<engine::Template> m_cardTemplate;
    engine::Asset<engine::Template> m_gachaItemOutfit;
    CardFlight m_cardFlight;
    engine::Ref<engine::SceneObject> m_doneButton;
    engine::Ref<engine::SceneObject> m_watchAdButton;
    engine::Ref<engine::Button> m_continueButton;
    engine::Ref<GachaCoinSwarm> m_coinsRoot;
    engine::Ref<GachaItemCurrency> m_coinsItem;
    engine::Ref<GachaDuplicateBanner> m_dupeBanner;
    engine::Ref<engine::SceneObject> m_dupeCoinsAppearObject;
    engine::Ref<engine::SceneObject> m_dressRoot;
    engine::Ref<CharacterCustomisation> m_dressCustomiser;
    engine::Ref<engine::RectTransform> m_fingerPointerTarget;
    engine::Ref<engine::SceneObject> m_gachaPopup;
    RewardSprites m_rewardSprites;

    engine::Ref<GachaAnimEvents> m_boxAnimation;
    engine::Ref<engine::Animator> m_effectAnimator;
    std::vector<engine::Ref<GachaCard>> m_gachaCards; // in the grid; they double
    std::vector<engine::Ref<GachaItem>> m_gachaItems; // in the order in which they come
    std::vector<engine::Ref<engine::SceneObject>> m_tempObjects;
    engine::Ref<GachaItem> m_itemToHide;
    float m_initialCardIntervalDelay = 0;
    float m_waitTime = 0;
    bool m_boxOpen = false;
    bool m_skippable = true;
    bool m_isHurried = false;
    bool m_isClosing = false;
    std::string m_current3DOutfit;
};

// On a box: what its motions switch on, and how fast they are.
class GachaAnimEvents final : public engine::Component {
public:
    static void Describe(engine::Describer<GachaAnimEvents>& type);

    engine::Animator* GetAnimator() const;
    void EnableVFX(int index);
    void SetAnimationSpeed(float speed);
    void ResetAnimationSpeed() { SetAnimationSpeed(1); }

private:
    std::vector<engine::Ref<engine::SceneObject>> m_vfx;
};

// Hides what lies around the box while one is opened.
class GachaDisableFrontEnd final : public engine::Component {
public:
    static constexpr std::string_view START_KEY = "GachaSequenceHideCharacters";
    static constexpr std::string_view END_KEY = "GachaSequenceShowCharacters";

    static void Describe(engine::Describer<GachaDisableFrontEnd>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;

private:
    bool Hide() { return Show(false); }
    bool ShowAgain() { return Show(true); }
    bool Show(bool show);

    std::vector<engine::Ref<engine::SceneObject>> m_disableObjects;
};

} // namespace game
