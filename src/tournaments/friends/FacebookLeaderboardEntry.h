// Somebody on the table of a level: a friend, the player, or one of the game's own dancers, who have no id.
#pragma once
#include "engine/core/Asset.h"
#include "engine/display/Sprite.h"
#include "player/LeaderboardEntry.h"

namespace game {

struct FacebookLeaderboardEntry : LeaderboardEntry {
    bool IsPlayer = false; // who plays here: before the backend knows her she has no id either
    engine::Asset<engine::Sprite> Picture;
    bool FetchedMetadata = false; // the backend has told the friend's clothes, or has none
};

} // namespace game
