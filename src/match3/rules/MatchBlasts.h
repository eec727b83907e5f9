// The blasts of single bombs, for the rules that set them off.
#pragma once
#include "match3/rules/Board.h"

namespace game {

struct MatchBlasts {
    static void HorizontalLineBomb(Board& board, Tile& bomb);
    static void VerticalLineBomb(Board& board, Tile& bomb);
    // Takes the square of that many cells around the bomb.
    static void SquareBomb(Board& board, Tile& bomb, int size);
    // Hits a whole colour. With a bomb as clone, each hit tile turns into a copy of it first.
    static void ColourBomb(Board& board, Tile& bomb, const Tile* clone);
    // Fly to tiles all over the board: to their own kind first, or to what the objectives ask for.
    static void Big2x2Bomb(Board& board, Tile& bomb, int shots);
    static void Big2x2CloneBomb(Board& board, Tile& bomb, const Tile& clone, int shots);
    static void FishBomb(Board& board, Tile& bomb, const Tile* clone, int shots);

    // What all blasts are made of.

    // Marks a tile that is hit, and queues it when it is a bomb. True when a sweep ends there.
    static bool ProcessBombedTile(Board& board, Tile& tile, TileType bombType, float time, float causeStartTime);
    // Whether a blast takes carpet along from the cell of its bomb.
    static bool CarriesCarpet(const Board& board, const Tile& bomb);
    // Leaves carpet on a tile that is hit, or picks it up there.
    static void LineBombCarpetCheck(const Board& board, Tile& tile, bool& carpet);
    // What the hit on a tile does to those around it.
    static void BombedTileAdjacency(Board& board, Tile& tile);
    // What the bomb itself does to those around it.
    static void HarmAroundBomb(Board& board, const Tile& bomb);
    // Turns a tile into another piece, seen after the delay.
    static void Convert(Board& board, Tile& tile, TileType type, TileColour colour, float delay, bool scoring);
};

} // namespace game
