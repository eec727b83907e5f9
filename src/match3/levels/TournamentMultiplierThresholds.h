// How many tiles multiply the score of a tournament level, and by what.
#pragma once
#include "match3/levels/BoardDatabase.h"
#include "match3/rules/Match3Settings.h"

#include <optional>
#include <vector>

namespace game {

struct TournamentMultiplierThresholds {
    // Large boards and many moves ask for more. None when the parameters give no multipliers.
    static std::optional<TournamentMultiplierThresholds> Calculate(const TournamentMultiplierThresholdParams& params,
                                                                   const BoardDatabase::Layout& layout, int moves);

    std::vector<int> Thresholds; // objective tiles collected
    std::vector<float> Multipliers;
    int NumTiles = 0;
    int NumEdges = 0; // between a tile and none
};

} // namespace game
