// The number behind a challenge: what the player has done of that kind, ever.
#pragma once
#include "rewards/challenges/ChallengeDefinitions.h"
#include "rewards/challenges/OwnedItems.h"

namespace game {

class PlayerProfile;

// Zero for what can't be counted, or by kind of tile, colour and so on when there is no such.
int64_t GetChallengeStatistic(const Challenge& challenge, const PlayerProfile& profile, const OwnedItems& owned);

} // namespace game
