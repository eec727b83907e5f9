// The opening of a level: a panel shows what it asks for and in how many moves, then hands them to the top of the screen.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "match3/play/LevelOffers.h"

namespace engine {
class Animator;
class CanvasGroup;
} // namespace engine

namespace game {

class BoosterChoicePopup;
class ObjectivePanel;

// Heights are 0 at the parent's middle and 1 at the top panel.
class ObjectivePanelAnimation final : public LevelIntro {
public:
    static void Describe(engine::Describer<ObjectivePanelAnimation>& type);
    void WhenCreated() override;
    engine::Routine Run(engine::Ref<BoardManager> level) override;

    static constexpr std::string_view COMPLETED_MESSAGE = "ObjectivePanelAnimation_Completed";

private:
    engine::Routine RunWithoutPlates(engine::Ref<BoardManager> level);
    engine::Routine Preview(engine::Ref<BoardManager> level);
    engine::Routine Animate(engine::AnimationCurve curve, float duration);
    engine::Routine Fade(engine::Ref<engine::CanvasGroup> group, float start, float end, float duration);
    engine::Routine MoveApart();
    void ShowPreview(float part);
    engine::Routine MoveHome(engine::Ref<engine::RectTransform> plate, engine::Vector2 home);
    engine::Routine Vanish();
    static bool OffersBoosters();
    engine::Routine ShowDanceBucketUnlockAndEnableInput(engine::Ref<BoardManager> level);
    float GetTopHeight() const;

    engine::Ref<engine::SceneObject> m_previewContent; // holds the plates meanwhile
    engine::Ref<engine::SceneObject> m_topPanel;       // where they live during play
    engine::Ref<engine::RectTransform> m_objectiveHolder;
    engine::Ref<engine::RectTransform> m_remainingMoves;
    engine::Ref<engine::CanvasGroup> m_scoreBar;
    engine::Ref<ObjectivePanel> m_objectivePanel;
    engine::Ref<engine::Animator> m_objectiveTextAnimator; // gets "Pulse"
    engine::Ref<BoosterChoicePopup> m_boosterChoicePopup;  // may be missing
    engine::AnimationCurve m_appearCurve, m_flyUpCurve, m_vanishCurve;
    float m_appearDuration = 1;
    float m_textPulseDuration = 1;
    float m_objectiveAppearDuration = 1;
    float m_remainingMovesAppearDuration = 1;
    float m_preFlyUpDelay = 1;
    float m_flyUpDuration = 1;
    float m_preVanishDelay = 0.5f;
    float m_vanishDuration = 1;
    float m_scoreBarFadeDuration = 0.5f;
    bool m_waitsForPlayer = false; // who may still read the loading screen

    float m_previewWidth = 0;
    float m_previewScale = 1;
    size_t m_topPanelIndex = 0; // behind the card
};

} // namespace game
