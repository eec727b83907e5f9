// The end of a cup's level: more moves, or a last dance while the score is on its way to the backend; then the pieces fly into
// the score, and the menu opens on the table.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "player/DanceType.h"
#include "player/PurchaseResult.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {
class Animator;
class CanvasGroup;
class RectTransform;
class Text;
} // namespace engine

namespace game {

class AnimControlDanceSequence;
class Choreography;
class FlyerManager;
class IExtraMovesInfo;
class LevelOffers;
class PlayAudio;
class Popup;
class HardwareBackButton;
class TournamentObjectiveSetRenderer;
struct Leaderboard;
struct TournamentAnalytics;
struct TournamentObjective;
struct TournamentScore;

class TournamentMatch3Results final : public engine::Component {
public:
    static inline engine::Event<int64_t> OnScoreSubmitted; // the backend has taken the score
    static inline engine::Event<> OnTournamentEnter;       // the player has joined a tournament
    static inline engine::Event<> OnFinishedTournament;    // the level is over

    static void Describe(engine::Describer<TournamentMatch3Results>& type);
    void WhenDestroyed() override;

    // The level that has run out of moves. All of it belongs to the level's scene.
    struct Level {
        engine::Ref<TournamentObjectiveSetRenderer> objectives;
        std::shared_ptr<const Leaderboard> leaderboard;
        DanceType dance = DanceType::Any;
        const IExtraMovesInfo* extraMoves = nullptr;
        engine::Ref<LevelOffers> offers;
        PurchaseCallback movesBought;
        const TournamentAnalytics* analytics = nullptr;
    };
    void ShowResults(Level level);

private:
    void MoreMovesBought(PurchaseResult result);
    void CancelledMovePurchase();
    void FinishMatch();
    void KeepScore() const;
    TournamentScore MakeScore() const;

    void ShowChoreography();
    Choreography& GenerateProceduralChoreography(int steps, const AnimControlDanceSequence& dancers);
    static void AddChoreography(Choreography& to, const Choreography* from);
    bool InputBlockerTapped();
    bool OnFinishedChoreography();
    engine::Routine ShowScore();
    void ShowCollected();

    engine::Routine ResultsCoroutine();
    engine::Routine FlyPieces(TournamentObjective& objective);
    engine::Routine FlyFactor(int index);
    void PiecesArrive(int64_t points);
    void FactorArrives();
    void Multiply(float factor, std::string_view sound);
    void SetScore(int64_t score);
    engine::Routine ReallyReturnToFrontend();

    engine::Ref<Popup> m_popup;
    engine::Ref<engine::Text> m_scoreText;
    engine::Ref<engine::Animator> m_scoreScalePulser;
    engine::Ref<FlyerManager> m_objectiveFlyer;
    engine::Ref<FlyerManager> m_multiplierFlyer;
    engine::Ref<PlayAudio> m_choreographyAudio;                  // the music of the last dance
    engine::Ref<HardwareBackButton> m_backKey;                   // the level's: from the last dance on it can't be paused
    std::vector<engine::Ref<engine::SceneObject>> m_partsOfPlay; // moves, the way to the pause: they don't come back
    engine::Ref<engine::CanvasGroup> m_counters;                 // of what was collected: it flies from there
    engine::Ref<engine::RectTransform> m_scoreBarPlace;
    int m_amountPerFlyer = 5;
    float m_delayPerFlyer = 0.1f; // seconds

    Level m_level;
    engine::Ref<Choreography> m_choreography;
    int64_t m_score = 0; // as it is shown
    int m_inTheAir = 0;
    bool m_soundLoops = false;
};

} // namespace game
