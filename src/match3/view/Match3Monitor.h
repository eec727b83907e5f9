// Shares the screen of a level between the board and the dancers: while the board slides out at the bottom, the dancers get all
// of it.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/core/Component.h"

#include <string_view>
#include <vector>

namespace engine {
class Animator;
class CanvasGroup;
} // namespace engine

namespace game {

class StageCamera;

class Match3Monitor final : public engine::Component {
public:
    static void Describe(engine::Describer<Match3Monitor>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;
    void EachFrame() override;

    enum class LerpState : uint8_t {
        OpeningBoardOffScreen, // the scene has just begun
        LevelStart,            // waits for the opening of the level
        Match3,                // play
        Complete,              // the board stays where it is
        ScriptedLerpIn,        // to Complete
        ScriptedLerpOut,       // to Complete
        ScriptedLerpInToMatch3,
    };
    LerpState GetLerpState() const { return m_lerpState; }
    // The opening is over.
    bool ObjectivePanelAnimationCompleted() const { return m_openingCompleted; }

private:
    void Listen(bool on);
    bool SceneStarts();
    void LevelStarts();
    void LevelEnds(bool won);
    void MovesRunOut();
    void OfferIsShown(bool inTournament);
    void PlayGoesOn(int moves, bool forAdvert);
    bool OpeningEnds();
    bool SlideIn();
    bool SlideInToPlay();
    bool SlideOut();
    bool Celebrate();
    void Dance(std::string_view state);
    void Slide(float value);

    engine::Ref<engine::RectTransform> m_boardTransform;
    engine::Ref<StageCamera> m_camera;
    engine::Ref<engine::CanvasGroup> m_hud; // is seen with the board
    std::vector<engine::Ref<engine::Animator>> m_dancers;
    engine::AnimationCurve m_boardAppearCurve; // how far it is away, by that value
    float m_slideTime = 1;
    bool m_boardOffScreenStartOfRetry = true;

    LerpState m_lerpState = LerpState::Match3;
    float m_lerpValue = 0; // 0: the board is in its place, 1: off the screen
    float m_boardOriginalY = 0;
    bool m_openingCompleted = false;
};

} // namespace game
