// The number behind a challenge: what the player has done of that kind, ever.
#pragma once
#include "rewards/challenges/ChallengeDefinitions.h"
#include "rewards/challenges/OwnedItems.h"

#include <optional>

namespace game {

class PlayerProfile;

// A challenge of the day whose progress the tracker counts from the moment on in which it is set.
bool CountsByItself(const Challenge& challenge);
// None for what nobody counts, be it the kind, or a tile, a colour and so on that doesn't exist.
std::optional<int64_t> GetChallengeStatistic(const Challenge& challenge, const PlayerProfile& profile, const OwnedItems& owned);

} // namespace game
