// The rules of a tutorial's level: it costs nothing and offers nothing, and a win leads through the last dance straight to the
// menu.
#pragma once
#include "match3/play/ObjectiveScoringInterface.h"
#include "services/LoadingScreenController.h"

namespace game {

class FtueScoringInterface final : public ScoringInterface {
public:
    static void Describe(engine::Describer<FtueScoringInterface>& type);
    void WhenDestroyed() override;

    // As for ObjectiveScoringInterface; a tutorial's level counts no moves that are left: -1.
    static inline engine::Event<const ObjectiveScoringResults&, bool> OnFtueObjectiveScoringResults;

    engine::Event<> OnDanceSequenceComplete; // the couple rests after the level
    engine::Event<> OnFinishState;           // behind the curtain, before the menu loads

    // For the level that runs, before it is played by these rules.
    void Initialise();

    void DisableObjects() override {}
    void Initialise(BoardManager& /*level*/) override {}
    void FirstMoveMade() override {}
    void HideResults() override {}
    void ShowResults(PurchaseCallback continuePlaying) override;
    void FailReturnToMenu() override {}
    const IExtraMovesInfo* GetExtraMovesInfo() const override { return nullptr; }
    bool ShowExtraMoves(PurchaseCallback, engine::Delegate<>, engine::Delegate<>) override { return false; }
    void LevelFailure(engine::Delegate<> failure, engine::Delegate<> restart) override;
    void DisableUI() override {}
    int GetFilledStars() const override { return 0; }

private:
    engine::Routine SnapCharacters();
    engine::Routine EndDreamSequence();

    engine::Ref<LoadingScreenController> m_loadingScreen; // on the way to the menu; none: the usual one
    engine::Ref<Match3ObjectiveSet> m_match3ObjectiveSet;
    double m_levelStartTime = 0;
    bool m_isListening = false;
};

} // namespace game
