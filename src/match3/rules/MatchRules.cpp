/*
 * Decides which moves a board allows: swaps that make a line, a square or a bomb combination,
 * diagonal swipes, and taps. Matcher looks around one piece, and the swap check runs it on both
 * pieces while a simulated swap is in place. CheckMove turns a direction into a target cell and
 * picks the fitting test; AnyMoveAvailable runs the same tests over the board until one succeeds.
 * The input limit of MatchInput plays no part here.
 */
#include "match3/rules/MatchRules.h"

#include "match3/rules/BoardProperties.h"

namespace game {

using enum TileProperty;
using enum TileStatuses;

namespace {

// Looks for tiles around a piece that go together with it.
class Matcher {
public:
    // m_cell points at the piece's own slot in a board stored row by row, so neighbours are
    // reached by offset: on a board 8 wide, one right and one up is -7.
    Matcher(const Board& board, const Tile& piece) :
        m_width(board.Width()), m_height(board.Height()), m_x(piece.X()), m_y(piece.Y()), m_cell(&board.Tiles().Get(m_x, m_y)),
        m_piece(piece), m_isWildcard(piece.IsWildcard()) {}

    // The tile at that distance when it matches, else none.
    template <int Dx, int Dy>
    const Tile* At() const {
        // Without this test, an offset past the end of a row would land in the next row.
        if ((Dx < 0 && m_x < -Dx) || (Dx > 0 && m_x + Dx >= m_width) || (Dy < 0 && m_y < -Dy) || (Dy > 0 && m_y + Dy >= m_height))
            return nullptr;
        const Tile* const tile = m_cell[Dx + Dy * m_width];
        const bool hasColour = tile->Colour() == m_piece.Colour() || m_isWildcard || tile->IsWildcard();
        return hasColour && tile->IsMatch3Able() && m_piece.Properties()->Matches(*tile->Properties()) ? tile : nullptr;
    }
    // A wildcard does not make two different colours match.
    bool Match(const Tile* a, const Tile* b) const {
        // At has already checked both tiles against the piece, so only a wildcard piece needs the
        // comparison: between red and blue it gives false. Null counts as no match, so callers can
        // pass missing neighbours straight in.
        return a && b && (!m_isWildcard || a->IsWildcard() || b->IsWildcard() || a->Colour() == b->Colour());
    }
    // Whether the piece stands in a line of three, across or down.
    template <int Dx, int Dy>
    bool MakesLine() const {
        const Tile* const before = At<-Dx, -Dy>();
        const Tile* const after = At<Dx, Dy>();
        // The piece may be the middle, the last or the first of the three.
        return Match(before, after) || (before && Match(before, At<-2 * Dx, -2 * Dy>())) ||
               (after && Match(after, At<2 * Dx, 2 * Dy>()));
    }
    template <int Dx, int Dy>
    LineScanResult ScanLine() const {
        // The two numbers returned count matching tiles ahead and behind, without the piece itself
        // and at most two each way.
        const Tile* const ahead = At<Dx, Dy>();
        const Tile* const behind = At<-Dx, -Dy>();
        const bool goesOnAhead = ahead && Match(ahead, At<2 * Dx, 2 * Dy>());
        // Both sides belong to one line: one tile ahead and two behind give {1, 2}.
        if (Match(ahead, behind))
            return {1 + goesOnAhead, 1 + Match(ahead, At<-2 * Dx, -2 * Dy>())};
        // From here the sides do not join: one is missing, or a wildcard stands between two
        // colours. One side alone is counted.
        if (goesOnAhead)
            return {2, 0};
        if (behind && Match(behind, At<-2 * Dx, -2 * Dy>()))
            return {0, 2};
        // No line, but a single neighbour is still reported, with ahead preferred: {1, 0}, {0, 1}
        // or {0, 0}.
        return {ahead != nullptr, !ahead && behind};
    }
    // Whether it completes a 2x2 square with the tiles on these sides of it.
    template <int Dx, int Dy>
    bool MakesSquare() const {
        const Tile* const side = At<Dx, 0>();
        const Tile* const upOrDown = side ? At<0, Dy>() : nullptr;
        const Tile* const corner = upOrDown ? At<Dx, Dy>() : nullptr;
        return Match(corner, side) && Match(corner, upOrDown);
    }

private:
    const int m_width, m_height, m_x, m_y;
    Tile* const* const m_cell;
    const Tile& m_piece;
    const bool m_isWildcard;
};

} // namespace

bool MatchRules::MakesMatch3(const Board& board, const Tile& piece) {
    const Matcher matcher(board, piece);
    return matcher.MakesLine<1, 0>() || matcher.MakesLine<0, 1>();
}

bool MatchRules::MakesSquare(const Board& board, const Tile& piece) {
    const Matcher matcher(board, piece);
    return matcher.MakesSquare<-1, -1>() || matcher.MakesSquare<1, -1>() || matcher.MakesSquare<1, 1>() ||
           matcher.MakesSquare<-1, 1>();
}

LineScanResult MatchRules::ScanLine(const Board& board, const Tile& piece, InputMoveType direction) {
    const Matcher matcher(board, piece);
    switch (direction) {
    case InputMoveType::Right:
        return matcher.ScanLine<1, 0>();
    case InputMoveType::Left:
        return matcher.ScanLine<-1, 0>();
    case InputMoveType::Down:
        return matcher.ScanLine<0, 1>();
    case InputMoveType::Up:
        return matcher.ScanLine<0, -1>();
    default:
        return {};
    }
}

SwapType MatchRules::CanSwapTiles(Board& board, int x1, int y1, int x2, int y2) {
    Tile* const t1 = board.Tiles().SafeGet(x1, y1);
    Tile* const t2 = board.Tiles().SafeGet(x2, y2);
    if (!t1 || !t2 || !t1->HasProperty(Swappable) || !t2->HasProperty(Swappable) ||
        ((t1->HasAnyStatus(StatusBits(HeldInPlace, MatchPrevented)) ||
          t2->HasAnyStatus(StatusBits(HeldInPlace, MatchPrevented)))))
        return SwapType::None;

    const MergeResults& mergeResults = BoardProperties::MergeResults;
    // A pair with a merge result needs no line, so this comes before the Match3able test.
    if (mergeResults.GetMergeResults(t1->Type(), t2->Type()))
        return SwapType::BombCombo;
    if (!t1->HasProperty(Match3able) && !t2->HasProperty(Match3able))
        return SwapType::None;

    // The checks below see the board as it would be after the swap. Either piece can complete a
    // match, so both are tried.
    const SimulatedSwap swap(*t1, *t2);
    if (MakesMatch3(board, *t2) || MakesMatch3(board, *t1))
        return SwapType::CreatesMatch;
    // Boxes make no squares. The piece that counts here is the one that comes to the other cell.
    const bool makesSquare = mergeResults.IsBox2Allowed() && ((t1->Type() != TileType::Box && MakesSquare(board, *t2)) ||
                                                              (t2->Type() != TileType::Box && MakesSquare(board, *t1)));
    return makesSquare ? SwapType::CreatesMatch : SwapType::None;
}

bool MatchRules::DiagonalSwipeCheck(const Board& board, int x1, int y1, int x2, int y2) {
    if (!BoardProperties::AllowDiagonalMatches || x1 == x2 || y1 == y2)
        return false;
    const int dx = x2 > x1 ? 1 : -1, dy = y2 > y1 ? 1 : -1;
    const Tile* const first = board.Tiles().SafeGet(x1, y1);
    if (!first)
        return false;
    const auto fits = [&](int steps) {
        const Tile* const tile = board.Tiles().SafeGet(x1 + steps * dx, y1 + steps * dy);
        return tile && tile->HasProperty(Swappable) && !tile->HasProperty(NoDiagonalMove) && MatchDiagonally(*first, *tile);
    };
    // A swipe from (2, 2) to (3, 3) needs both of those tiles and either (4, 4) or (1, 1), so it
    // may begin at the end or in the middle of a line.
    return fits(0) && fits(1) && (fits(2) || fits(-1));
}

bool MatchRules::MatchDiagonally(const Tile& first, const Tile& tile) {
    // Colours must be equal here; unlike in Matcher, a wildcard gets no special treatment.
    return first.Properties() && tile.IsMatch3Able() && tile.Colour() == first.Colour() &&
           tile.Properties()->Matches(*first.Properties());
}

bool MatchRules::CheckMove(Board& board, int x, int y, InputMoveType move) {
    if (move == InputMoveType::Tap)
        return board.Tiles().Get(x, y)->TapWillDoSomething();
    const TileCoord to = GetX2Y2(x, y, move);
    return to.X == x || to.Y == y ? CanSwapTiles(board, x, y, to.X, to.Y) != SwapType::None
                                  : DiagonalSwipeCheck(board, x, y, to.X, to.Y);
}

bool MatchRules::AnyMoveAvailable(Board& board) {
    // At the last column and row the neighbour lies off the board, and CanSwapTiles answers None
    // for it.
    for (int y = 0; y < board.Height(); ++y)
        for (int x = 0; x < board.Width(); ++x) {
            // A swap is the same from both of its cells.
            if (CanSwapTiles(board, x, y, x + 1, y) != SwapType::None || CanSwapTiles(board, x, y, x, y + 1) != SwapType::None)
                return true;
            if (board.Tiles().Get(x, y)->TapWillDoSomething())
                return true;
            if (!BoardProperties::AllowDiagonalMatches)
                continue;
            for (const int dy : {-1, 1})
                if (DiagonalSwipeCheck(board, x, y, x - 1, y + dy) || DiagonalSwipeCheck(board, x, y, x + 1, y + dy))
                    return true;
        }
    return false;
}

InputMoveType MatchRules::GetMoveType(int x1, int y1, int x2, int y2) {
    using enum InputMoveType;
    // y grows downwards and only the direction counts, not the distance: (3, 3) to (5, 1) is
    // RightUp. Two equal cells give Right.
    if (y1 == y2)
        return x2 >= x1 ? Right : Left;
    if (y2 < y1)
        return x2 < x1 ? LeftUp : x2 == x1 ? Up : RightUp;
    return x2 < x1 ? LeftDown : x2 == x1 ? Down : RightDown;
}

TileCoord MatchRules::GetX2Y2(int x1, int y1, InputMoveType type) {
    using enum InputMoveType;
    const bool left = type == Left || type == LeftUp || type == LeftDown,
               right = type == Right || type == RightUp || type == RightDown;
    const bool up = type == Up || type == LeftUp || type == RightUp, down = type == Down || type == LeftDown || type == RightDown;
    // Each flag counts as 0 or 1, so the result is one step away: RightUp from (3, 3) gives (4,
    // 2). A tap gives the same cell back.
    return {x1 + right - left, y1 + down - up};
}

} // namespace game
