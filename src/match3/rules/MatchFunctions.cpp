#include "match3/rules/MatchFunctions.h"

#include "match3/rules/BoardProperties.h"

namespace game {

TileColour MatchFunctions::ChooseColour(const Board& board, int x, int y, bool testExisting) {
    // Neighbours as bits of their colours. One that doesn't count is 0, and so it has no colour in common with any other.
    const auto at = [&](int dx, int dy) -> uint32_t {
        const Tile* const tile = board.Tiles().SafeGet(x + dx, y + dy);
        return tile && (testExisting || tile->HasStatus(TileStatuses::PreSpawn)) ? 1u << int(tile->Colour()) : 0;
    };
    // The tile between the new one and one further on need not count itself.
    const auto next = [&](int dx, int dy) -> uint32_t {
        const Tile* const tile = board.Tiles().SafeGet(x + dx, y + dy);
        return tile ? 1u << int(tile->Colour()) : 0;
    };
    const uint32_t left = at(-1, 0), right = at(1, 0), above = at(0, -1), below = at(0, 1);
    uint32_t struck = (above & below) | (left & right);
    struck |= above & at(0, -2);
    struck |= left & at(-2, 0);
    struck |= next(0, 1) & at(0, 2);
    struck |= next(1, 0) & at(2, 0);
    if (const uint32_t corner = left & above)
        struck |= corner & at(-1, -1);
    if (const uint32_t corner = right & above)
        struck |= corner & at(1, -1);
    if (const uint32_t corner = left & below)
        struck |= corner & at(-1, 1);
    if (const uint32_t corner = right & below)
        struck |= corner & at(1, 1);

    const ColourDistribution& colours = BoardProperties::ColourDistribution;
    const uint32_t all = colours.GetColourBits();
    return colours.RandomColour(BoardProperties::Randomiser, all & ~struck ? all & ~struck : all);
}

} // namespace game
