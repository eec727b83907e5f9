// Shares the screen of a level between the board and the dancers: while the board slides out at the bottom, the dancers get all
// of it. It also tells them what happens, and they answer with their moves.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/core/Component.h"
#include "match3/play/BoardManager.h"

#include <array>
#include <vector>

namespace engine {
class CanvasGroup;
} // namespace engine

namespace game {

class AnimControlMain;
class Match3Objective;
class ObjectiveRenderer;
class StageCamera;
class Tile;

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
        LerpToSpecial,         // the board makes room for a dance
        SpecialMove,           // the couple dances, and everything waits for it
        LerpToMatch3,          // back to play
        Complete,              // the board stays where it is
        ScriptedLerpIn,        // to Complete
        ScriptedLerpOut,       // to Complete
        ScriptedLerpInToMatch3,
    };
    LerpState GetLerpState() const { return m_lerpState; }
    // The opening is over.
    bool ObjectivePanelAnimationCompleted() const { return m_openingCompleted; }
    // Before the results the couple dances over the whole screen: a step for each goal, and so many more. 0: no such dance.
    void SetExtraMovesToFinalDance(int moves) { m_extraMoves = moves; }

private:
    void Listen(bool on);
    bool SceneStarts();
    void LevelStarts();
    void LevelEnds(bool won);
    void OfferIsShown(bool inTournament);
    void PlayGoesOn(int moves, bool forAdvert);
    bool OpeningEnds();
    bool SlideIn();
    bool SlideInToPlay();
    bool SlideOut();
    bool ChangeCharacters();
    void TileRemoved(Tile& tile, bool scoring);
    void ObjectiveCompleted(const Match3Objective* objective);
    void AnswerMatches();
    void ResultsBegin(BoardManager::ShowResultsHandler showResults);
    bool Celebrate();
    void DanceOnWholeScreen();
    void HoldForDance();
    void BombsAreReady(BoardManager::DetonateBombsHandler detonate);
    engine::Routine FistBump();
    bool MaySetOffBombs(float danced) const;
    void BonusEnds(int stars);
    void ShowResults(int stars);
    void SetLerpState(LerpState state);
    void DanceIsOver();
    // True once it is there.
    bool SlideTowards(float value);
    void Slide(float value);

    engine::Ref<engine::RectTransform> m_boardTransform;
    engine::Ref<StageCamera> m_camera;
    engine::Ref<engine::CanvasGroup> m_hud; // is seen with the board
    engine::Ref<AnimControlMain> m_animScript;
    engine::AnimationCurve m_boardAppearCurve; // how far it is away, by the value below
    engine::AnimationCurve m_boardVanishCurve; // the same when it makes room for a dance
    bool m_boardOffScreenStartOfRetry = true;

    LerpState m_lerpState = LerpState::Match3;
    float m_lerpStateTime = 0; // since it was entered
    float m_lerpValue = 0;     // 0: the board is in its place, 1: off the screen
    float m_boardOriginalY = 0;
    bool m_openingCompleted = false;
    std::array<int, 12> m_removedThisFrame{}; // by colour
    BoardManager::DetonateBombsHandler m_detonateBombsHandler;
    bool m_isCelebrating = false; // until their fists meet

    // The dance for the goals
    int m_pendingObjectives = 0; // not danced yet
    int m_extraMoves = 0;
    float m_timeToHoldFullScreen = 0;
    bool m_finalBoardMovement = false; // after it the board stays away
    std::vector<engine::Ref<ObjectiveRenderer>> m_justCompletedObjectives;
    BoardManager::ShowResultsHandler m_showResultsHandler; // waits for the end of the dance
};

} // namespace game
