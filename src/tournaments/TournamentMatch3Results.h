// The end of a tournament's level.
#pragma once
#include "engine/core/Event.h"

#include <cstdint>

namespace game {

struct TournamentMatch3Results {
    static inline engine::Event<int64_t> OnScoreSubmitted; // the backend has taken the score
    static inline engine::Event<> OnTournamentEnter;       // the player has joined a tournament
    static inline engine::Event<> OnFinishedTournament;    // the level is over
};

} // namespace game
