// Lays a generated level on the board.
#pragma once
#include "match3/model/BoardGenerator.h"

namespace game {

struct BoardSetup {
    // Begins an attempt at a level that was generated: sets its rules and chance, and lays it out. The seed decides the whole play.
    static bool StartLevel(Board& board, const BoardGenerator& generator, int boardSeed);

    // Resizes the board, places all pieces and colours the tiles until a move exists. The level's colours and merge rules must be
    // set, and BoardProperties::Randomiser seeded: the same seed gives the same board. False, and the reason in the log, when the
    // layout allows no move.
    static bool Populate(Board& board, const BoardGenerator& generator);

    // Plain tiles that a booster may take the place of.
    static std::vector<Tile*> SelectRandomTilesToReceiveBoosters(Board& board);
};

} // namespace game
