/*
 * Scores a move by reading the board as it stands, without carrying the move out. A drag's rating
 * adds a part for squares and special pieces to a part for straight lines, and both compare
 * colours around the cell that a tile would move to. The tile still stands on its old cell
 * meanwhile, so the scans have to leave that cell out.
 */
#include "match3/levels/PostBoardAnalyzer.h"

#include <algorithm>

namespace game {

namespace {

constexpr int kSquare = 8; // also for a special piece that is moved
constexpr int kBackerAboveUncover = 10;

// Once around a cell and on, so that three neighbours in a row are found wherever they begin.
constexpr TileCoord kAround[] = {{-1, 1},  {0, 1},  {1, 1},  {1, 0}, {1, -1}, {0, -1},
                                 {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1},  {1, 0}};

bool CheckIfSpecialTile(const Tile& tile) {
    return tile.IsAnyBomb() && tile.Type() != TileType::DoubleDetonationSquareBomb &&
           tile.Type() != TileType::DoubleDetonationSquareBomb2;
}

} // namespace

std::vector<BotHelpers::MovementTiles> PostBoardAnalyzer::GetAllPossibleMoves() const {
    std::vector<BotHelpers::MovementTiles> moves;
    for (int y = m_board.Height() - 1; y >= 0; --y)
        for (int x = 0; x < m_board.Width(); ++x)
            if (m_board.Tiles().Get(x, y)->TapWillDoSomething())
                moves.push_back({.StartTile = {x, y}, .MoveType = BotHelpers::MoveType::Click});
    return moves;
}

int PostBoardAnalyzer::GetDragOutcome(TileCoord start, TileCoord end, std::span<const TileColour> objectiveColours) const {
    const Tile* const first = m_board.Tiles().SafeGet(start.X, start.Y);
    const Tile* const second = m_board.Tiles().SafeGet(end.X, end.Y);
    if (!first || !second)
        return 0;
    const auto factorOf = [&](const Tile& tile) {
        return std::ranges::find(objectiveColours, tile.Colour()) != objectiveColours.end() ? 2 : 1;
    };
    // The first tile's square is looked for before the second's, and a moved special piece is
    // rated only when neither is found, so at most one of the three counts. An asked-for colour
    // makes the first tile's square 16; the second's stays at 8.
    int special = CheckForSquare(*first, end) * factorOf(*first);
    if (!special)
        special = CheckForSquare(*second, start);
    if (!special && (CheckIfSpecialTile(*first) || CheckIfSpecialTile(*second)))
        special = kSquare * factorOf(*first);
    // Lines come on top, weighted by their own tile's colour: without backers, a first tile of an
    // asked-for colour that joins two of its kind in a row adds 3 * 2 = 6.
    return special + GetTileChangeOutcome(*first, end) * factorOf(*first) +
           GetTileChangeOutcome(*second, start) * factorOf(*second);
}

int PostBoardAnalyzer::GetDiagonalOutcome(TileCoord start, TileCoord end) const {
    const Tile* const tile = m_board.Tiles().SafeGet(start.X, start.Y);
    if (!tile)
        return 0;
    // The difference is the stride of both scans, so an end further off than a neighbour would
    // skip the cells between. The 1 added at the end is the tile itself.
    const int x = end.X - start.X, y = end.Y - start.Y;
    return ScanStraightLine(*tile, start, x, y) + ScanStraightLine(*tile, start, -x, -y) + 1;
}

int PostBoardAnalyzer::CheckForSquare(const Tile& tile, TileCoord newCell) const {
    int run = 0;
    for (const TileCoord& step : kAround) {
        // One neighbour that doesn't match starts the count again, so the three must be
        // consecutive steps of kAround.
        run = MatchesColour(tile, newCell.X + step.X, newCell.Y + step.Y) ? run + 1 : 0;
        if (run == 3)
            return kSquare;
    }
    return 0;
}

int PostBoardAnalyzer::GetTileChangeOutcome(const Tile& tile, TileCoord newCell) const {
    const int across = ScanStraightLine(tile, newCell, 1, 0) + ScanStraightLine(tile, newCell, -1, 0);
    const int down = ScanStraightLine(tile, newCell, 0, 1) + ScanStraightLine(tile, newCell, 0, -1);
    // A direction counts from a sum of 2 on: two matching neighbours, or a single backer's bonus.
    const int lines = (across >= 2 ? across : 0) + (down >= 2 ? down : 0);
    if (!lines)
        return 0;
    return lines + 1 + (BackerAboveUncover(tile.X(), tile.Y()) ? kBackerAboveUncover : 0);
}

// The bonus of the first cell without the colour still counts.
int PostBoardAnalyzer::ScanStraightLine(const Tile& tile, TileCoord newCell, int stepX, int stepY) const {
    int sum = 0;
    for (int x = newCell.X + stepX, y = newCell.Y + stepY;; x += stepX, y += stepY) {
        // The tile will have left its old cell, so that cell ends the scan just as the board's
        // edge does.
        if (!m_board.Tiles().Contains(x, y) || (x == tile.X() && y == tile.Y()))
            return sum;
        const bool matches = MatchesColour(tile, x, y);
        // Two matches and then a bonus cell of another colour give 1 + 1 + 10 = 12.
        sum += matches + (BackerAboveUncover(x, y) ? kBackerAboveUncover : 0);
        if (!matches)
            return sum;
    }
}

bool PostBoardAnalyzer::MatchesColour(const Tile& tile, int x, int y) const {
    const Tile* const other = m_board.Tiles().SafeGet(x, y);
    // A tile without a colour matches nothing, not even another one without.
    return other && other != &tile && tile.Colour() != TileColourNone && other->Colour() == tile.Colour();
}

bool PostBoardAnalyzer::BackerAboveUncover(int x, int y) const {
    return m_board.BackgroundTiles().Get(x, y)->HasProperty(TileProperty::ForegroundMatchReducesHealth) &&
           m_board.IsAboveUncover(x, y);
}

} // namespace game
