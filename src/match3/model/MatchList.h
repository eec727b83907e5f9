// Finds the matches on a board, turns them into new pieces and harms what lies around them.
#pragma once
#include "match3/model/Board.h"
#include "match3/model/MergeResults.h"
#include "match3/model/SeededRandom.h"

namespace game {

struct MatchList {
    // Steps since the player's move: later ones score more.
    static inline int CascadeCount = 0;
    // The matches being handled were made by the player's swap itself.
    static inline bool PlayerSwappedMatchList = false;
};

} // namespace game
