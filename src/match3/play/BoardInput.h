// What the player's fingers do on the board, in cells. The board's view raises the events and asks the questions while a finger
// moves; the level driver listens and answers.
#pragma once
#include "engine/core/Event.h"

namespace game {

struct BoardInput {
    static inline engine::Event<int, int> OnScaledClick;             // x, y
    static inline engine::Event<int, int> OnScaledDoubleClick;       // with nobody interested, it is one more click
    static inline engine::Event<int, int, int, int> OnScaledEndDrag; // from x, y to x, y

    // Whether the move from one cell to another would be allowed. Everything is while nobody answers.
    static inline engine::Query<bool, int, int, int, int> PotentialSwapCheck;
    static inline engine::Query<bool, int, int, int, int> PotentialDiagonalCheck;
    // Whether the cell is part of a piece of several cells: a second tap may then hit any of them.
    static inline engine::Query<bool, int, int> LinkedTileCheck;
};

} // namespace game
