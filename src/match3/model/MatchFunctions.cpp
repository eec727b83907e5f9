/*
 * Picks a colour for a cell that doesn't complete a line of three or a 2x2 square with its
 * neighbours. It starts from the level's colours, strikes each one that would make a match, and
 * draws from the rest with the shared Randomiser, so the order of calls affects what a seed
 * produces.
 */
#include "match3/model/MatchFunctions.h"

#include "match3/model/BoardProperties.h"

namespace game {

namespace {

// The colours that are still allowed, in the order of the level's.
class AllowedColours {
public:
    explicit AllowedColours(const ColourDistribution& distribution) {
        for (const ColourDistributionElement& slot : distribution.m_colours)
            if (m_count < std::size(m_colours))
                m_colours[m_count++] = slot.m_colour;
    }
    // A colour that is no longer there is ignored, so several patterns may strike the same one.
    void Strike(TileColour colour) {
        TileColour* const end = m_colours + m_count;
        TileColour* const found = std::find(m_colours, end, colour);
        if (found == end)
            return;
        std::copy(found + 1, end, found);
        --m_count;
    }
    // The span points into this object and mustn't outlive it.
    std::span<const TileColour> Get() const { return {m_colours, m_count}; }

private:
    TileColour m_colours[12];
    size_t m_count = 0;
};

} // namespace

TileColour MatchFunctions::ChooseColour(const Board& board, int x, int y, bool testExisting) {
    // Neighbours that don't count have a colour that equals none.
    struct Neighbour {
        const Tile* tile;
        bool counts;
        bool HasColourOf(const Neighbour& other) const { return counts && tile->Colour() == other.tile->Colour(); }
    };
    const auto at = [&](int dx, int dy) -> Neighbour {
        const Tile* tile = board.Tiles().SafeGet(x + dx, y + dy);
        // Without testExisting, only tiles with the PreSpawn status count.
        return {tile, tile && (testExisting || tile->HasStatus(TileStatuses::PreSpawn))};
    };
    const Neighbour left = at(-1, 0), right = at(1, 0), above = at(0, -1), below = at(0, 1);
    AllowedColours allowed(BoardProperties::ColourDistribution);

    const auto strikeLines = [&](const Neighbour& before, const Neighbour& beforeThat, const Neighbour& after,
                                 const Neighbour& afterThat) {
        // Checking counts first also guarantees that the tile exists before its colour is read.
        // Red above with red two above, or with red below, strikes red.
        if (before.counts && (beforeThat.HasColourOf(before) || after.HasColourOf(before)))
            allowed.Strike(before.tile->Colour());
        if (after.tile && afterThat.HasColourOf(after)) // the tile between need not count
            allowed.Strike(after.tile->Colour());
    };
    strikeLines(above, at(0, -2), below, at(0, 2));
    strikeLines(left, at(-2, 0), right, at(2, 0));

    // The cell would be the fourth corner: the side, the one above or below, and the diagonal
    // between them must all count and share a colour.
    const auto strikeSquare = [&](const Neighbour& side, const Neighbour& upOrDown, int dx, int dy) {
        if (side.counts && upOrDown.HasColourOf(side) && at(dx, dy).HasColourOf(side))
            allowed.Strike(side.tile->Colour());
    };
    strikeSquare(left, above, -1, -1);
    strikeSquare(right, above, 1, -1);
    strikeSquare(left, below, -1, 1);
    strikeSquare(right, below, 1, 1);

    // With few colours in the level, everything may have been struck and the list be empty.
    return BoardProperties::ColourDistribution.RandomColour(allowed.Get(), BoardProperties::Randomiser);
}

} // namespace game
