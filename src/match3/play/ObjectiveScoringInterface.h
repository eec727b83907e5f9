// The campaign around a level: lives, offers to go on, results, and the record of how it went.
#pragma once
#include "match3/play/ScoringInterface.h"

namespace game {

class LevelIntro;
class LevelOffers;
class Match3ObjectiveSet;
class Match3Results;

// How a level went, for reports and offers.
struct ObjectiveScoringResults {
    int m_movesRemaining = 0;
    engine::Ref<Match3ObjectiveSet> m_objectiveSet;
    float m_secondsSpent = 0;
};

class ObjectiveScoringInterface final : public ScoringInterface {
public:
    static void Describe(engine::Describer<ObjectiveScoringInterface>& type);
    void WhenDestroyed() override;

    // The results, and whether the level was won. A win is reported after the bonus phase.
    static inline engine::Event<const ObjectiveScoringResults&, bool> OnObjectiveScoringResults;

    void DisableObjects() override;
    void Initialise(BoardManager& level) override;
    void FirstMoveMade() override;
    void HideResults() override;
    void ShowResults(PurchaseCallback continuePlaying) override;
    void FailReturnToMenu() override;
    const IExtraMovesInfo* GetExtraMovesInfo() const override;
    bool ShowExtraMoves(PurchaseCallback success, engine::Delegate<> failure, engine::Delegate<> restart) override;
    void LevelFailure(engine::Delegate<> failure, engine::Delegate<> restart) override;
    void DisableUI() override;
    int GetFilledStars() const override;

    // Who leaves or begins anew before the first move gets back what the attempt was paid with.
    void GiveBackUnplayed();

    // Who leaves now has lost a life.
    bool CostsLife() const { return m_costsLife; }

    engine::Ref<Match3ObjectiveSet> GetObjectiveSet() const { return m_match3ObjectiveSet; }

private:
    static constexpr int kAllStars = 3;

    void ReduceLivesFlow();
    void Retry();
    bool OnRestartMessage();
    void KeepWin() const;
    void ResultsBothPassAndFail(bool success);
    void EndingAnalytics();
    bool OnSuperQuibTimeEnded();
    bool OnRewardSequenceComplete();
    void OfferMovesForStars();
    void MovesBoughtToGainStars(PurchaseResult result);
    void CanceledStarGain();

    engine::Ref<Match3ObjectiveSet> m_match3ObjectiveSet;
    engine::Ref<engine::SceneObject> m_objectivePanel;
    engine::Ref<LevelIntro> m_objectivePanelAnimation;
    engine::Ref<LevelOffers> m_extraMovesManager;

    engine::Ref<BoardManager> m_level;
    engine::Ref<Match3Results> m_results;
    engine::RoutineHandle m_intro;
    engine::Delegate<> m_outOfMovesFailure;
    engine::Delegate<> m_restartBoard;
    PurchaseCallback m_onContinuePlaying;
    double m_levelStartTime = 0;
    int m_movesRemaining = 0;
    bool m_success = false;
    bool m_isPlayPaid = false;         // by who began the level anew
    bool m_costsLife = false;          // from the first move until a win
    bool m_boughtPlayForStars = false; // after a win with fewer than all stars
};

} // namespace game
