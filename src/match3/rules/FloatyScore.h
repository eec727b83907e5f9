// The points that tiles give: a look-up in the settings' table.
#pragma once
#include "match3/rules/TileType.h"

namespace game {

enum class FloatyScoreReason { SingleTile, ThreeTileMatch, FourTileMatch, FiveTileMatch, PopperCascade, SpawnTile };

struct FloatyScore {
    // 0 when the table says nothing. Steps past the end of an entry take its last score.
    static int GetScore(FloatyScoreReason reason, TileType type, int cascadeStep);
};

} // namespace game

namespace engine {
template <>
struct EnumerationNames<game::FloatyScoreReason> {
    static constexpr EnumerationValue values[] = {{"SingleTile", 0},    {"ThreeTileMatch", 1}, {"FourTileMatch", 2},
                                                  {"FiveTileMatch", 3}, {"PopperCascade", 4},  {"SpawnTile", 5}};
};
} // namespace engine
