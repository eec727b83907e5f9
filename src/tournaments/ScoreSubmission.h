// Brings the score of a cup's level to the backend. The profile keeps it until it counts, or until the player has got back what
// he spent on it: line, level and game may end before.
#pragma once
#include "engine/core/Routine.h"
#include "player/TournamentSaves.h"

#include <memory>

namespace game {

struct GetTournamentStatusOutput;

struct ScoreSubmission {
    // Goes on while the level makes room for the menu, and always tells the cup's page how it ended.
    static void Begin(TournamentScore score);
    // From then until the page knows.
    static bool SubmittingScore() { return ms_running.IsRunning(); }
    // Another player has come: what has been sent counts, but he isn't told.
    static void Abandon() { ms_running.Stop(); }
    // The backend hasn't answered yet. Until then there is no other level.
    static bool IsWaiting();
    // After each answer about how the cup stands: a score that still waits goes again, and counts once however often it arrives.
    // The answer to that takes the place of this one.
    static engine::Routine Settle(std::shared_ptr<GetTournamentStatusOutput> status);
    // Keeps the player waiting for a while if the answer is slow. Then the cup's page waits, and the menu can be used.
    static void ShowSpinner();

private:
    static engine::Routine Run();
    static engine::Routine Send(std::shared_ptr<GetTournamentStatusOutput> reply);
    static inline engine::RoutineHandle ms_running;
};

} // namespace game
