// Spreaders: after each move in which none was destroyed, they take over one tile beside them.
#pragma once
#include "match3/rules/Board.h"

namespace game {

struct SpreaderTiles {
    // Once for each board; they only spread in levels that have them as a threat.
    static void Setup(Board& board, bool isThreat);
    static void Shutdown();
    // On the first rest after a move that counted.
    static TickThreatOutcome TickThreat(Board& board);
    // Each frame: now and then a bubble rises from one of them.
    static void Update(const Board& board, float seconds);
};

} // namespace game
