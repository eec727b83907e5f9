// Rates moves by what they would do, for players that are programs.
#pragma once
#include "match3/rules/Board.h"

#include <span>
#include <vector>

namespace game {

namespace BotHelpers {

enum class MoveType { None, Drag, Diagonal, Click };

struct MovementTiles {
    TileCoord StartTile = {};
    TileCoord EndTile = {}; // where a drag ends
    BotHelpers::MoveType MoveType = BotHelpers::MoveType::None;
};

} // namespace BotHelpers

class PostBoardAnalyzer {
public:
    explicit PostBoardAnalyzer(const Board& board) : m_board(board) {}

    // The taps that do something, the lowest row first. Swaps are not listed.
    std::vector<BotHelpers::MovementTiles> GetAllPossibleMoves() const;
    // Higher is better, 0 means nothing. What the first tile does counts twice if its colour is asked for.
    int GetDragOutcome(TileCoord start, TileCoord end, std::span<const TileColour> objectiveColours) const;
    int GetDiagonalOutcome(TileCoord start, TileCoord end) const;

private:
    int CheckForSquare(const Tile& tile, TileCoord newCell) const;
    int GetTileChangeOutcome(const Tile& tile, TileCoord newCell) const;
    int ScanStraightLine(const Tile& tile, TileCoord newCell, int stepX, int stepY) const;
    bool MatchesColour(const Tile& tile, int x, int y) const;
    bool BackerAboveUncover(int x, int y) const;

    const Board& m_board;
};

} // namespace game
