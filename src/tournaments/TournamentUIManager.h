// The screen of the tournament, and what the rest of the game asks about it.
#pragma once
#include "engine/core/Event.h"

namespace game {

struct TournamentUIManager {
    // Once the story goes on and the player's rank is high enough.
    static bool AreTournamentsUnlocked();
    // The player has left a tournament, with his place in it: 0 for the first, -1 when he was not in the list.
    static inline engine::Event<int> OnTournamentLeave;
};

} // namespace game
