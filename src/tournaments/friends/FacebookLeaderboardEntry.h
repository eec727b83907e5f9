// Somebody on the table of a level: a friend, the player, or one of the game's own dancers, who have no id.
#pragma once
#include "player/LeaderboardEntry.h"

namespace game {

struct FacebookLeaderboardEntry : LeaderboardEntry {
    bool FetchedMetadata = false; // the backend has told the friend's clothes, or has none
};

} // namespace game
