// Carries out what the player does on the board: swaps, diagonal swipes and taps.
#pragma once
#include "match3/rules/MatchRules.h"

namespace game {

enum class ClickTileResult { Nothing, TileEvents, TileEventsAndMoveConsumed };

struct MatchInput {
    // What a tutorial allows.
    enum class Match3InputLimit { None, SwapOnly, DiagonalOnly, TapOnly };
    static inline Match3InputLimit m_inputLimit = Match3InputLimit::None;
    // The cells of the one move that it allows.
    static inline TileCoord m_startCoordinate;
    static inline TileCoord m_endCoordinate;

    static inline engine::Event<int, int, int, int> OnSwapEvent; // x1, y1, x2, y2; before the swap
    static inline engine::Event<> OnDoubleTapEvent;
    static inline engine::Event<> OnDiagonalEvent;

    static bool SwapCheck(Board& board, int x1, int y1, int x2, int y2);
    static bool DiagonalCheck(const Board& board, int x1, int y1, int x2, int y2);

    // Swaps neighbours, or shows that they can't be.
    static SwapType SwapTiles(Board& board, int x1, int y1, int x2, int y2);
    // Removes the diagonal line that a swipe began on; DiagonalCheck has allowed it.
    static bool DiagonalTiles(Board& board, int x1, int y1, int x2, int y2);
    // The first tap selects a piece, the second sets it off.
    static ClickTileResult ClickTile(Board& board, int x, int y);
    // True when there was one.
    static bool CancelTapSelectedTiles(Board& board);

    // Whether a swap joins these two cells.
    static bool SameSwap(TileCoord e1, TileCoord e2, int x1, int y1, int x2, int y2);
};

} // namespace game

template <>
struct engine::EnumerationNames<game::MatchInput::Match3InputLimit> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"SwapOnly", 1}, {"DiagonalOnly", 2}, {"TapOnly", 3}};
};
