/*
 * Decides whether a move would do something on a board, without making it. Matcher holds the test
 * of which tiles go with a piece, and the line and square checks ask it about a piece that need
 * not stand in the cell yet. CanSwapTiles simulates the swap and runs those checks for both
 * pieces; AnyMoveAvailable tries swaps, taps and diagonal swipes cell by cell until one works. The
 * last two functions turn a pair of cells into a direction and a direction back into the
 * neighbouring cell.
 */
#include "match3/model/MatchRules.h"

#include "match3/model/BoardProperties.h"
#include "match3/model/MatchList.h"

namespace game {

using enum TileProperty;
using enum TileStatuses;

namespace {

// Which tiles go together with a piece.
class Matcher {
public:
    // Keeps references to the tiles and to the kind, so a Matcher must not outlive the call that
    // supplied them.
    Matcher(const Board& board, TileColour colour, const TileProperties& kind) :
        m_tiles(board.Tiles()), m_colour(colour), m_kind(kind), m_isWildcard(kind.m_tileType == TileType::Wildcard) {}

    // Whether the tiles of both cells match the piece and, for a wildcard, each other.
    bool Matches(int x1, int y1, int x2, int y2) const {
        // Callers probe up to two cells away, so near an edge the coordinates leave the board; a
        // null tile there simply means no match.
        const Tile* const a = m_tiles.SafeGet(x1, y1);
        if (!a || !Fits(*a))
            return false;
        const Tile* const b = m_tiles.SafeGet(x2, y2);
        // A wildcard piece fits tiles of any colour, so its two partners must also agree: red and
        // blue fail, red and red pass, red and a second wildcard pass. For a coloured piece both
        // already have its colour or are wildcards.
        return b && Fits(*b) && (!m_isWildcard || IsWildcard(*a) || IsWildcard(*b) || a->Colour() == b->Colour());
    }

private:
    static bool IsWildcard(const Tile& tile) { return tile.Type() == TileType::Wildcard; }
    bool Fits(const Tile& tile) const {
        if (tile.Colour() != m_colour && !m_isWildcard && !IsWildcard(tile))
            return false;
        if (!tile.IsMatch3Able())
            return false;
        // The same-type rule works from both sides: a piece that has it takes only its own type,
        // and a piece without it refuses tiles that have it.
        return m_kind.HasProperty(OnlyMatchWithSameType) ? tile.Type() == m_kind.m_tileType
                                                         : !tile.HasProperty(OnlyMatchWithSameType);
    }

    const Array2D<Tile*>& m_tiles;
    const TileColour m_colour;
    const TileProperties& m_kind;
    const bool m_isWildcard;
};

} // namespace

bool MatchRules::MakesMatch3(const Board& board, int x, int y, TileColour colour, const TileProperties& kind) {
    const Matcher matcher(board, colour, kind);
    // The piece can be at either end or in the middle of the three. For x = 3 the row pairs are 2
    // and 1, 2 and 4, 4 and 5. The cell x, y itself is not read.
    return matcher.Matches(x - 1, y, x - 2, y) || matcher.Matches(x - 1, y, x + 1, y) || matcher.Matches(x + 1, y, x + 2, y) ||
           matcher.Matches(x, y - 1, x, y - 2) || matcher.Matches(x, y - 1, x, y + 1) || matcher.Matches(x, y + 1, x, y + 2);
}

bool MatchRules::MakesSquare(const Board& board, int x, int y, TileColour colour, const TileProperties& kind) {
    const Matcher matcher(board, colour, kind);
    // dx, dy pick one of the four squares that contain x, y. For (3, 3) and corner(-1, -1) the
    // diagonal cell (2, 2) is paired with (3, 2) and then with (2, 3), which covers all three
    // other cells.
    const auto corner = [&](int dx, int dy) {
        return matcher.Matches(x + dx, y + dy, x, y + dy) && matcher.Matches(x + dx, y + dy, x + dx, y);
    };
    return corner(-1, -1) || corner(1, -1) || corner(1, 1) || corner(-1, 1);
}

SwapType MatchRules::CanSwapTiles(Board& board, int x1, int y1, int x2, int y2) {
    Tile* const t1 = board.Tiles().SafeGet(x1, y1);
    Tile* const t2 = board.Tiles().SafeGet(x2, y2);
    if (!t1 || !t2 || !t1->HasProperty(Swappable) || !t2->HasProperty(Swappable) ||
        ((t1->HasAnyStatus(StatusBits(HeldInPlace, MatchPrevented)) ||
          t2->HasAnyStatus(StatusBits(HeldInPlace, MatchPrevented)))))
        return SwapType::None;

    const TileProperties& kind1 = *t1->Properties();
    const TileProperties& kind2 = *t2->Properties();
    const MergeResults& mergeResults = BoardProperties::MergeResults;
    // Asked before the Match3able test, which would turn away a pair that merges although neither
    // piece can form a line.
    if (mergeResults.GetMergeResults(kind1.m_tileType, kind2.m_tileType))
        return SwapType::BombCombo;
    if (!kind1.HasProperty(Match3able) && !kind2.HasProperty(Match3able))
        return SwapType::None;

    // Colours are read before the simulated swap so that each stays with its own piece. The swap
    // must be in force during the checks: a piece moving from x = 2 to x = 3 looks back at cell 2
    // and must not find itself there.
    const TileColour colour1 = t1->Colour(), colour2 = t2->Colour();
    const SimulatedSwap swap(*t1, *t2);
    if (MakesMatch3(board, x2, y2, colour1, kind1) || MakesMatch3(board, x1, y1, colour2, kind2))
        return SwapType::CreatesMatch;
    if (!mergeResults.IsBox2Allowed())
        return SwapType::None;
    // Boxes make no squares. The piece that counts here is the one that comes to the other cell.
    const bool makesSquare = (kind2.m_tileType != TileType::Box && MakesSquare(board, x2, y2, colour1, kind1)) ||
                             (kind1.m_tileType != TileType::Box && MakesSquare(board, x1, y1, colour2, kind2));
    return makesSquare ? SwapType::CreatesMatch : SwapType::None;
}

bool MatchRules::DiagonalSwipeCheck(const Board& board, int x1, int y1, int x2, int y2) {
    if (!BoardProperties::AllowDiagonalMatches || x1 == x2 || y1 == y2)
        return false;
    // Only the direction of the swipe counts, not its length: from (1, 1) to (4, 3) gives a step
    // of (1, 1).
    const int dx = x2 > x1 ? 1 : -1, dy = y2 > y1 ? 1 : -1;
    const Tile* const first = board.Tiles().SafeGet(x1, y1);
    if (!first || !first->Properties() || first->HasProperty(NoDiagonalMove))
        return false;
    const auto fits = [&](int steps) {
        const Tile* const tile = board.Tiles().SafeGet(x1 + steps * dx, y1 + steps * dy);
        if (!tile || !tile->HasProperty(Swappable) || !tile->IsMatch3Able() || tile->Colour() != first->Colour() ||
            tile->HasProperty(NoDiagonalMove))
            return false;
        return first->HasProperty(OnlyMatchWithSameType) ? tile->Type() == first->Type()
                                                         : !tile->HasProperty(OnlyMatchWithSameType);
    };
    // fits(0) puts the first piece through the same tests. The swipe may start at the end or in
    // the middle of the diagonal: from (2, 2) to (3, 3) the third piece is at (4, 4) or (1, 1).
    return fits(0) && fits(1) && (fits(2) || fits(-1));
}

bool MatchRules::AnyMoveAvailable(Board& board) {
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

// y grows downwards, so a smaller y2 means up. Two equal cells give Right.
InputMoveType MatchRules::GetMoveType(int x1, int y1, int x2, int y2) {
    using enum InputMoveType;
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
    // The flags count as 0 or 1: LeftUp from (3, 3) gives 3 + 0 - 1 for both coordinates, so (2,
    // 2).
    return {x1 + right - left, y1 + down - up};
}

} // namespace game
