// The rules of a cup around a level: no goal to reach, only points until the moves run out.
#pragma once
#include "backend/Leaderboard.h"
#include "match3/play/ScoringInterface.h"
#include "player/TournamentSaves.h"
#include "tournaments/level/TournamentExtraMoves.h"

#include <memory>
#include <optional>

namespace game {

class LevelIntro;
class LevelOffers;
class TournamentObjectivePanel;
class TournamentObjectiveSetRenderer;

class TournamentScoringInterface final : public ScoringInterface {
public:
    static void Describe(engine::Describer<TournamentScoringInterface>& type);
    void WhenDestroyed() override { Listen(false); }

    // Which cup the next level is for, and the dance that the player has chosen. Set before the scene "Game" loads.
    static void SetTournamentInfo(std::shared_ptr<const Leaderboard> leaderboard, DanceType dance);
    static const std::shared_ptr<const Leaderboard>& GetLeaderboard() { return ms_leaderboard; }

    void DisableObjects() override;
    void Initialise(BoardManager& level) override;
    void FirstMoveMade() override {}
    void HideResults() override {}
    void ShowResults(PurchaseCallback /*continuePlaying*/) override {} // the end comes when the moves run out
    void FailReturnToMenu() override;
    const IExtraMovesInfo* GetExtraMovesInfo() const override;
    bool ShowExtraMoves(PurchaseCallback success, engine::Delegate<> failure, engine::Delegate<> restart) override;
    void LevelFailure(engine::Delegate<> failure, engine::Delegate<> restart) override;
    void DisableUI() override;
    int GetFilledStars() const override;
    bool IsTournament() const override { return true; }

    // Shared with the regular end of the level: the menu opens on the cup's page, in its own place.
    static void PrepareMenu();

private:
    void Listen(bool on);
    void ExtraMovesAccepted(int moves, bool forAdvert);
    void TournamentCurrencySpent(int coins, int diamonds);

    static inline std::shared_ptr<const Leaderboard> ms_leaderboard;
    static inline DanceType ms_danceType = DanceType::Any;
    static inline std::optional<TournamentExtraMoves> ms_extraMoves; // where the cup has terms of its own

    engine::Ref<TournamentObjectiveSetRenderer> m_ObjectiveRenderer;
    engine::Ref<TournamentObjectivePanel> m_objectivePanel;
    engine::Ref<LevelIntro> m_objectivePanelAnimation;
    engine::Ref<LevelOffers> m_extraMovesManager;

    TournamentAnalytics m_analytics; // of this level alone
    engine::RoutineHandle m_intro;
    bool m_initialised = false;
};

} // namespace game
