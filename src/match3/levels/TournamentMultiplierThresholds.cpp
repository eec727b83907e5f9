/*
 * Derives the score thresholds of a tournament level from the shape of its layout and its number
 * of moves. Tiles and their open sides are counted first, their ratio is scaled to the moves, and
 * each multiplier then gets its own rounded threshold.
 */
#include "match3/levels/TournamentMultiplierThresholds.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

// Cells outside the layout count as no tile, so tiles at its border have edges there.
bool IsTile(const BoardDatabase::Layout& layout, int x, int y) {
    if (x < 0 || y < 0 || x >= layout.Width() || y >= layout.Height())
        return false;
    const char cell = layout.Rows[size_t(y)][size_t(x)];
    return cell != '.' && cell != '/';
}

} // namespace

std::optional<TournamentMultiplierThresholds>
TournamentMultiplierThresholds::Calculate(const TournamentMultiplierThresholdParams& params, const BoardDatabase::Layout& layout,
                                          int moves) {
    if (params.TilesPower == 0 || params.EdgesPower == 0 || params.Scale == 0 || params.Multipliers.empty() ||
        params.ReferenceNumMoves == 0)
        return std::nullopt;
    TournamentMultiplierThresholds result;
    for (int y = 0; y < layout.Height(); ++y)
        for (int x = 0; x < layout.Width(); ++x) {
            if (!IsTile(layout, x, y))
                continue;
            ++result.NumTiles;
            // Each open side counts once for its tile: a tile alone has 4 edges, two side by side
            // have 6.
            result.NumEdges +=
                !IsTile(layout, x - 1, y) + !IsTile(layout, x + 1, y) + !IsTile(layout, x, y - 1) + !IsTile(layout, x, y + 1);
        }

    const float ratio = std::pow(float(result.NumTiles), params.TilesPower) / std::pow(float(result.NumEdges), params.EdgesPower);
    const float base = (ratio * params.Scale + params.Offset) / float(params.ReferenceNumMoves) * float(moves);
    const int step = std::max(params.Rounding, 1);
    int previous = 0;
    for (const TournamentMultiplierThresholdParams::Multiplier& multiplier : params.Multipliers) {
        // Rounded up to a multiple of the step: with a step of 5, 12 becomes 15. If the threshold
        // before was 15 too, this one moves on to 20. A first threshold of 0 becomes one step, as
        // previous starts at 0.
        int threshold = step * int(std::ceil(base * multiplier.ThresholdMultiplier / float(step)));
        if (threshold == previous)
            threshold += step;
        result.Thresholds.push_back(previous = threshold);
        result.Multipliers.push_back(multiplier.ScoreMultiplier);
    }
    return result;
}

} // namespace game
