// What the player may do on a board, and the shuffle when nothing is left to do.
#pragma once
#include "match3/rules/Board.h"

namespace game {

enum class SwapType { None, CreatesMatch, BombCombo };

// From the first cell of a move to the second.
enum class InputMoveType { Left, Right, Up, Down, LeftUp, RightUp, LeftDown, RightDown, Tap };

// Two tiles that have each other's kind and colour as long as this lives: how a swap is tried out.
class SimulatedSwap {
public:
    SimulatedSwap(Tile& tile1, Tile& tile2) : m_tile1(tile1), m_tile2(tile2) { m_tile1.ExchangeKind(m_tile2); }
    ~SimulatedSwap() { m_tile1.ExchangeKind(m_tile2); }
    SimulatedSwap(const SimulatedSwap&) = delete;
    SimulatedSwap& operator=(const SimulatedSwap&) = delete;

private:
    Tile& m_tile1;
    Tile& m_tile2;
};

// A row of tiles that match a piece, counted from it: two each way at most.
struct LineScanResult {
    int ahead = 0;
    int behind = 0;
    int GetLength() const { return 1 + ahead + behind; }
};

struct MatchRules {
    // Whether neighbours may be swapped, and what it leads to. The board changes for the time of the test.
    static SwapType CanSwapTiles(Board& board, int x1, int y1, int x2, int y2);
    // Whether a piece completes a line of three, or a 2x2 square, where it stands.
    static bool MakesMatch3(const Board& board, const Tile& piece);
    static bool MakesSquare(const Board& board, const Tile& piece);
    // The line that it stands in. The direction, none of the diagonal ones, says where ahead is.
    static LineScanResult ScanLine(const Board& board, const Tile& piece, InputMoveType direction);
    static bool DiagonalSwipeCheck(const Board& board, int x1, int y1, int x2, int y2);
    // Whether a tile belongs to the diagonal line of another one.
    static bool MatchDiagonally(const Tile& first, const Tile& tile);
    // Whether one move from that cell is possible: a swap with a neighbour, a diagonal swipe or a tap.
    static bool CheckMove(Board& board, int x, int y, InputMoveType move);
    static bool AnyMoveAvailable(Board& board);

    // Moves the tiles until no match lies ready and a move exists. False when that doesn't come about: they lie where they were.
    static bool ShuffleBoard(Board& board);

    static InputMoveType GetMoveType(int x1, int y1, int x2, int y2);
    static TileCoord GetX2Y2(int x1, int y1, InputMoveType type);
};

} // namespace game
