// Lays a generated level on the board.
#pragma once
#include "match3/levels/BoardGenerator.h"

namespace game {

struct BoardSetup {
    // Begins an attempt at a level that was generated: sets its rules and chance, and fills the board, which must be empty, so
    // that a move exists. The seed decides the whole play. False, and the reason in the log, when the layout allows no move.
    static bool StartLevel(Board& board, const BoardGenerator& generator, int boardSeed);

    // Plain tiles that a booster may take the place of.
    static std::vector<Tile*> SelectRandomTilesToReceiveBoosters(Board& board);
};

} // namespace game
