// Counts what happens in a level and tells analytics at its start and its end.
#pragma once
#include "framework/InstantMessageSystem.h"
#include "framework/Singleton.h"
#include "match3/play/ObjectiveScoringInterface.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "match3/rules/Board.h"
#include "match3/rules/MatchBombs.h"
#include "match3/rules/MatchList.h"
#include "player/TransactionEnvironment.h"
#include "services/AnalyticEvent.h"

#include <map>

namespace game {

// Listens from its start until it is destroyed, over any number of levels. The counters belong to
// one level at a time, as LevelStart replaces them as a whole.
class Match3AnalyticMonitor final : public SceneSingleton<Match3AnalyticMonitor> {
public:
    static void Describe(engine::Describer<Match3AnalyticMonitor>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;

    // "Campaign", "Replay" or "Tournament".
    static std::string GameModeFromTransactionEnvironment(TransactionEnvironment environment);

private:
    // What players did in this level.
    struct Counters {
        // Holds only types that occurred; readers go through GetCount, which takes a missing one
        // as 0.
        std::map<TileType, int> m_tileTypesCreated;
        // Fed from two sides, by BoostersChosen before the level and by BoosterTriggered when one
        // is used.
        std::map<OffBoardBoosterType, int> m_boosters;
        int m_bombCombos = 0;
        int m_diagonalMatches = 0;
        int m_matchesMade = 0;
        int m_noMovesShuffles = 0;
        // Sum of all falls of the balance during the level; rises are left out.
        int m_hardSpend = 0;
        int m_softSpend = 0;
        // The balance as last seen, not an amount spent. InventoryChanged compares with it and
        // moves it on.
        int m_hardMonitorValue = 0;
        int m_softMonitorValue = 0;
        int m_extraMovesBought = 0;
        std::array<int, 5> m_bucketActivations{};
        // Empty until LevelResult has come, which the closing event uses to tell missing results
        // from real zeros.
        std::optional<ObjectiveScoringResults> m_results;
    };

    // True connects all handlers, false disconnects them with the same bindings.
    void Listen(bool listens);
    void LevelStart();
    void LevelEnd();
    void SendEndAnalytic(bool success);
    void LevelResult(const ObjectiveScoringResults& results, bool success);
    void NoMovesShuffle() { ++m_counters.m_noMovesShuffles; }
    // Adds the number of moves, not of purchases: accepting 5 twice gives 10.
    void ExtraMovesAccepted(int moves, bool /*forAdvert*/) { m_counters.m_extraMovesBought += moves; }
    void MatchesMade(const std::vector<MatchList::TemplateMatch>& matches) { m_counters.m_matchesMade += int(matches.size()); }
    void BombCombo(ComboOutcome outcome, Tile& tile1, Tile& tile2);
    void DiagonalMatch() { ++m_counters.m_diagonalMatches; }
    void BoosterTriggered(OffBoardBoosterType type) { ++m_counters.m_boosters[type]; }
    void Spawned(Tile& tile, const TileSpawningInfo& info);
    bool BucketActivated(const InstantMessageSystem::Parameters* parameters);
    bool BoostersChosen(const InstantMessageSystem::Parameters* parameters);
    bool InventoryChanged();

    void AddCommon(AnalyticEvent& event) const;
    void AddStart(AnalyticEvent& event) const;
    void AddEnd(AnalyticEvent& event, bool success) const;
    void AddDetails(AnalyticEvent& event) const;

    Counters m_counters;
    // The chapter of the story, or "Tournament" in cups.
    std::string m_chapterID;
    int m_boardIndexWithinChapter = 0; // from 1; 0 in cups
    std::string m_tournamentID;        // of cups only
    std::string m_tournamentDanceStarRankID;
};

} // namespace game
