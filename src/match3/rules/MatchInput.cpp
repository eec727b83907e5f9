/*
 * Turns a swipe or a tap into a change of the board, once the current input limit lets it through.
 * The limit and its two cells are shared static state that the swap, diagonal and tap paths
 * consult, while SwapCheck and DiagonalCheck ignore it and ask only MatchRules. Swaps go to the
 * board itself; diagonal lines and second taps are handed to MatchBombs. What a tap does depends
 * on earlier taps, through the TapSelected status kept on the tiles.
 */
#include "match3/rules/MatchInput.h"

#include "engine/core/Hash.h"
#include "match3/rules/LevelServices.h"
#include "match3/rules/MatchBombs.h"

namespace game {

using enum TileProperty;
using enum TileStatuses;

namespace {

constexpr uint32_t kMoveValid = engine::HashName("ui_BRX_match3_move_valid");
constexpr uint32_t kMoveInvalid = engine::HashName("ui_BRX_match3_move_invalid");
constexpr uint32_t kMoveDiagonal = engine::HashName("ui_BRX_match3_diagonal");

// Whether a cell lies on, or close to, a diagonal through another.
bool IsNearDiagonal(TileCoord cell, int x, int y) {
    // The division is of integers, so 3 across and 2 down still passes (3 / 2 is 1), while 2
    // across and 3 down does not (2 / 3 is 0). With dy 0 only the cell itself passes, which also
    // avoids dividing by zero.
    const int dx = cell.X - x, dy = cell.Y - y;
    return dy == 0 ? dx == 0 : std::abs(dx / dy) == 1;
}

bool IsSwipeAllowed(int x1, int y1, int x2, int y2) {
    if (MatchInput::m_inputLimit == MatchInput::Match3InputLimit::None)
        return true;
    if (MatchInput::m_inputLimit != MatchInput::Match3InputLimit::DiagonalOnly)
        return false;
    // Both allowed cells must pass against both ends of the swipe. The event is raised only under
    // this limit, not when input is unlimited.
    for (const TileCoord cell : {MatchInput::m_startCoordinate, MatchInput::m_endCoordinate})
        if (!IsNearDiagonal(cell, x1, y1) || !IsNearDiagonal(cell, x2, y2))
            return false;
    MatchInput::OnDiagonalEvent.Raise();
    return true;
}

bool IsTapAllowed(const Board& board, const Tile& piece) {
    if (MatchInput::m_inputLimit == MatchInput::Match3InputLimit::None)
        return true;
    Tile* const allowed = board.Tiles().SafeGet(MatchInput::m_startCoordinate.X, MatchInput::m_startCoordinate.Y);
    return MatchInput::m_inputLimit == MatchInput::Match3InputLimit::TapOnly && allowed &&
           &allowed->GetMasterOfLinkedTiles() == &piece;
}

} // namespace

bool MatchInput::SwapCheck(Board& board, int x1, int y1, int x2, int y2) {
    return MatchRules::CanSwapTiles(board, x1, y1, x2, y2) != SwapType::None;
}

bool MatchInput::DiagonalCheck(const Board& board, int x1, int y1, int x2, int y2) {
    return MatchRules::DiagonalSwipeCheck(board, x1, y1, x2, y2);
}

bool MatchInput::SameSwap(TileCoord e1, TileCoord e2, int x1, int y1, int x2, int y2) {
    const TileCoord c1{x1, y1}, c2{x2, y2};
    return (e1 == c1 && e2 == c2) || (e1 == c2 && e2 == c1);
}

SwapType MatchInput::SwapTiles(Board& board, int x1, int y1, int x2, int y2) {
    const bool isAllowed =
        m_inputLimit == Match3InputLimit::None ||
        (m_inputLimit == Match3InputLimit::SwapOnly && SameSwap(m_startCoordinate, m_endCoordinate, x1, y1, x2, y2));
    if (!isAllowed)
        return SwapType::None;
    const SwapType result = MatchRules::CanSwapTiles(board, x1, y1, x2, y2);
    Tile* const tile1 = board.Tiles().SafeGet(x1, y1);
    Tile* const tile2 = board.Tiles().SafeGet(x2, y2);
    // Any result but None means that CanSwapTiles found both tiles, so they can be dereferenced
    // here; further down either may be null.
    if (result != SwapType::None) {
        OnSwapEvent.Raise(x1, y1, x2, y2);
        board.SwapTiles(*tile1, *tile2);
        LevelServices::Get().PlaySound(kMoveValid);
        return result;
    }
    if (tile1)
        tile1->CantMove(x2, y2, true);
    if (tile2)
        tile2->CantMove(x1, y1, false);
    LevelServices::Get().PlaySound(kMoveInvalid);
    return SwapType::None;
}

bool MatchInput::DiagonalTiles(Board& board, int x1, int y1, int x2, int y2) {
    // Only the signs count: a swipe from (2, 5) to (4, 3) gives dx 1 and dy -1.
    const int dx = (x2 > x1) - (x2 < x1), dy = (y2 > y1) - (y2 < y1);
    const Tile* const first = board.Tiles().SafeGet(x1, y1);
    if (!dx || !dy || !first || first->HasProperty(NoDiagonalMove) || !IsSwipeAllowed(x1, y1, x2, y2))
        return false;
    const auto belongsToLine = [first](const Tile* tile) {
        return tile && !tile->HasProperty(NoDiagonalMove) && MatchRules::MatchDiagonally(*first, *tile);
    };
    // Walks back against the swipe, so that the trigger starts at the end of the line even when
    // the swipe began in its middle. The board's edge ends the walk as a null tile.
    while (belongsToLine(board.Tiles().SafeGet(x1 - dx, y1 - dy))) {
        x1 -= dx;
        y1 -= dy;
    }
    LevelServices::Get().PlaySound(kMoveValid);
    LevelServices::Get().PlaySound(kMoveDiagonal);
    MatchBombs::DiagonalTrigger(board, x1, y1, dx, dy);
    return true;
}

ClickTileResult MatchInput::ClickTile(Board& board, int x, int y) {
    Tile* const tapped = board.Tiles().SafeGet(x, y);
    if (!tapped)
        return ClickTileResult::Nothing;
    Tile& piece = tapped->GetMasterOfLinkedTiles();
    if (!IsTapAllowed(board, piece))
        return ClickTileResult::Nothing;
    if (!piece.TapWillDoSomething())
        return CancelTapSelectedTiles(board) ? ClickTileResult::TileEvents : ClickTileResult::Nothing;
    if (piece.HasStatus(TapSelected)) {
        OnDoubleTapEvent.Raise();
        // The outcome comes from the master piece, but the place is the cell that was tapped.
        MatchBombs::TriggerTapBomb(board, piece.Properties()->m_clickOutcome, x, y);
        return ClickTileResult::TileEventsAndMoveConsumed;
    }
    // Any other selection is dropped first, so that one piece at a time stays selected.
    CancelTapSelectedTiles(board);
    piece.TapSelect(true);
    return ClickTileResult::TileEvents;
}

bool MatchInput::CancelTapSelectedTiles(Board& board) {
    bool any = false;
    for (Tile* const tile : board.Tiles())
        if (tile->HasStatus(TapSelected)) {
            tile->TapSelect(false);
            any = true;
        }
    return any;
}

} // namespace game
