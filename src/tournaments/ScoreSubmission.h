// Brings the score of a cup's level to the backend. It goes on while the level makes room for the menu, and always tells the
// cup's page how it ended.
#pragma once
#include "backend/Leaderboard.h"
#include "engine/core/Routine.h"
#include "player/TournamentSaves.h"
#include "player/Transaction.h"

#include <memory>

namespace game {

struct ScoreSubmission {
    std::shared_ptr<const Leaderboard> cup;
    LeaderboardEntry entry;
    rest::TournamentScoreEvent event;      // how the score came about
    TournamentAnalytics spending;          // of the level
    std::vector<InventoryItem> refundable; // given back if the score can't count

    static void Begin(ScoreSubmission submission);
    // Another player has come: what has been sent counts, but he isn't told.
    static void Abandon();
    // Keeps the player waiting for a while if the answer is slow. Then the cup's page waits, and the menu can be used.
    static void ShowSpinner();
    static inline bool IsSpinnerShown = false;

private:
    static engine::Routine Run(ScoreSubmission submission);
    static inline engine::RoutineHandle ms_running;
};

} // namespace game
