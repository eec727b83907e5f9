// Boosters that turn chosen tiles into others, and the choice of tiles itself, which fish use too.
#pragma once
#include "match3/rules/Board.h"
#include "match3/rules/DressBoosterData.h"

#include <vector>

namespace game {

struct MatchBoosters {
    // Fires a booster once. The index is the place of an ordered booster in its abilities; its holder keeps it. True when bombs
    // wait to be detonated once the firing has been shown.
    static bool ProcessBooster(Board& board, const DressBoosterData& booster, int& orderedIndex);
    static bool DetonateBoosterBombs(Board& board);

    // The tiles that an ability may choose from, more than it fires at if there are. The list lasts until the next call.
    static std::vector<Tile*>& GatherTiles(Board& board, const DressBoosterAbility& ability, const Tile* exclude);
    // Draws a tile and takes it out of the list.
    static Tile& TakeRandom(std::vector<Tile*>& tiles);
    // Whether the tile may be converted: only plain ones may. Without an ability, a colour or a target everything else will do.
    static bool TileSuitsAbility(const Board& board, const Tile& tile, const DressBoosterAbility* ability,
                                 TileColour replaceColour);
};

} // namespace game
