// The colours of new tiles.
#pragma once
#include "match3/rules/Board.h"

namespace game {

struct MatchFunctions {
    // Draws one of the level's colours that completes no line of three and no 2x2 square: with tiles that are PreSpawn, or with
    // all.
    static TileColour ChooseColour(const Board& board, int x, int y, bool testExisting);
};

} // namespace game
