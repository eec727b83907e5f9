// Bombs: blasts with their chains, combinations of two bombs, taps and ticking bombs.
//
// A blast removes nothing by itself. It marks tiles PreRemoval with the moment of the hit, and the end of the step takes them
// away (MatchList::VanishTemplatedMatches). Only what it turns into other bombs changes at once.
#pragma once
#include "match3/rules/Board.h"

namespace game {

struct MatchBombs {
    // Two swapped pieces combine: the effect, the partner and the tile that was moved.
    static inline engine::Event<ComboOutcome, Tile&, Tile&> OnBombCombo;
    // A diagonal line was removed: its colour and length.
    static inline engine::Event<TileColour, int> OnDiagonalMatch;

    // A run of detonations: clear the list, add bombs, detonate. The bombs go off by their distance from the cell, then whatever
    // they set off; each once. False when there were none.
    static void ClearBombList();
    static void AddBomb(Tile& bomb); // once, however often it is hit
    static bool IsListed(const Tile& bomb);
    static bool DetonateBombList(Board& board, int x, int y);

    // The partner is at the player's cell and the tile that was moved at the swapped one: they have changed places already.
    static void TriggerBombCombo(Board& board, ComboOutcome outcome, int playerX, int playerY, int swapX, int swapY);
    static void TriggerTapBomb(Board& board, ComboOutcome outcome, int x, int y);
    // A booster is used on the piece, as if it were a tap of its own.
    static void TriggerOffboardBooster(Board& board, ComboOutcome outcome, int x, int y) { TriggerTapBomb(board, outcome, x, y); }
    // A ticking bomb takes the whole board with it.
    static void TriggerTickingBomb(Board& board, int x, int y);
    // Removes the diagonal line of one colour that begins at a cell.
    static bool DiagonalTrigger(Board& board, int startX, int startY, int dx, int dy);

    // Takes a piece of several layers to its last one, so that the next hit removes it.
    static void TakeToLastForm(Board& board, Tile& tile);
};

} // namespace game
