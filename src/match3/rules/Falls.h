// The falling of tiles, with portals, exits, balloons and spawners.
#pragma once
#include "match3/rules/Board.h"

namespace game {

class Falls {
public:
    explicit Falls(Board& board);

    // Runs until nothing moves any more. False when nothing did. New tiles are NotYetColoured.
    bool Run(int moveCount);

private:
    // One bit a cell.
    struct Row {
        uint32_t empty = 0;
        uint32_t canFall = 0;
        uint32_t linked = 0; // parts of big pieces
        uint32_t balloons = 0;
        uint32_t eatables = 0; // for exits: where there were any
        uint32_t spawners = 0;
        uint32_t processed = 0; // parts of big pieces that moved in this pass
        uint32_t filling = 0;   // empty cells that a straight fall will fill: nothing slides into them
    };
    Row& At(int y) { return m_rows[y + 1]; } // with an empty rim

    bool FallPass();
    void ScanForBalloons();
    void RaiseBalloon(Tile& balloon);
    bool LargeFallCheck(int x, int y);
    bool DiagonalFalls(int y, bool fromRight);
    bool PortalPass();
    void LeaveBoard(Tile& tile);
    bool NormalSpawnPass(int moveCount);

    static void AddToRow(Row& row, uint32_t bit, const Tile& tile);
    void ReadCell(int x, int y);
    // Exchanges a tile with an empty cell.
    void FallSwapWithBlank(int x, int y, int blankX, int blankY);
    void FallSwapLinkWithBlank(Tile& member, int dx, int dy);
    void WaitForMissedIterations(Tile& tile);
    bool IsExit(int x, int y) const;

    Board& m_board;
    Row m_rows[Board::kMaxSize + 2];
    int m_fallIteration = 0;
    bool m_hasPassages = false; // portals that lead to other cells
    bool m_hasEatables = false; // tiles that exits take
};

} // namespace game
