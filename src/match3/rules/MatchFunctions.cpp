#include "match3/rules/MatchFunctions.h"

#include "match3/rules/BoardProperties.h"

#include <array>
#include <bit>

namespace game {

namespace {

// The colours that a tile shares with others, as bits. A wildcard has them all while the board is laid out, so that nothing
// matches beside it from the start. Tiles that come later fall where they may.
uint32_t GetColours(const Tile& tile) {
    if (tile.Colour() == TileColourNone && tile.IsWildcard() && tile.HasStatus(TileStatuses::PreSpawn))
        return ~0u;
    return 1u << int(tile.Colour());
}

// Names the colours that would complete a line or a square there: by their bits, once for each line and square.
template <class Strike>
void ForEachReadyMatch(const Board& board, int x, int y, bool testExisting, Strike&& strike) {
    // Neighbours as bits of their colours. One that doesn't count is 0, and so it has no colour in common with any other.
    const auto at = [&](int dx, int dy) -> uint32_t {
        const Tile* const tile = board.Tiles().SafeGet(x + dx, y + dy);
        return tile && (testExisting || tile->HasStatus(TileStatuses::PreSpawn)) ? GetColours(*tile) : 0;
    };
    // The tile between the new one and one further on need not count itself.
    const auto next = [&](int dx, int dy) -> uint32_t {
        const Tile* const tile = board.Tiles().SafeGet(x + dx, y + dy);
        return tile ? GetColours(*tile) : 0;
    };
    const uint32_t left = at(-1, 0), right = at(1, 0), above = at(0, -1), below = at(0, 1);
    strike(above & (below | at(0, -2)));
    strike(left & (right | at(-2, 0)));
    strike(next(0, 1) & at(0, 2));
    strike(next(1, 0) & at(2, 0));
    if (const uint32_t corner = left & above)
        strike(corner & at(-1, -1));
    if (const uint32_t corner = right & above)
        strike(corner & at(1, -1));
    if (const uint32_t corner = left & below)
        strike(corner & at(-1, 1));
    if (const uint32_t corner = right & below)
        strike(corner & at(1, 1));
}

// Levels from elsewhere may name a colour several times: it goes when it was struck that often.
uint32_t GetLeftOfSeveral(const Board& board, int x, int y, bool testExisting) {
    std::array<int, 32> left{};
    for (const ColourDistributionElement& slot : BoardProperties::ColourDistribution.m_colours)
        ++left[size_t(slot.m_colour)];
    ForEachReadyMatch(board, x, y, testExisting, [&](uint32_t ready) {
        for (size_t i = 0; i < left.size(); ++i)
            left[i] -= int(ready >> i & 1);
    });
    uint32_t bits = 0;
    for (size_t i = 0; i < left.size(); ++i)
        bits |= uint32_t(left[i] > 0) << i;
    return bits;
}

} // namespace

TileColour MatchFunctions::ChooseColour(const Board& board, int x, int y, bool testExisting) {
    const ColourDistribution& colours = BoardProperties::ColourDistribution;
    const uint32_t all = colours.GetColourBits();
    uint32_t struck = 0;
    ForEachReadyMatch(board, x, y, testExisting, [&](uint32_t ready) { struck |= ready; });
    uint32_t left = all & ~struck;
    if (size_t(std::popcount(all)) != colours.m_colours.size())
        left = GetLeftOfSeveral(board, x, y, testExisting);
    return colours.RandomColour(BoardProperties::Randomiser, left ? left : all);
}

} // namespace game
