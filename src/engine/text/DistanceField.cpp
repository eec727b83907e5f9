/*
 * Finds the distance from each texel's centre to the nearest line, and its side from the winding
 * number, and stores both as one byte. For each line AddDistances lowers the distances nearby and
 * AddCrossings notes where rows cross it; DrawDistanceField then sums the crossings from left to
 * right. The grid is shared by all calls to save allocations, so two calls must not overlap.
 */
#include "engine/text/DistanceField.h"

#include <vector>

namespace engine {

namespace {

// 0.17 * 64 = 10.88 texels. Texels farther than this from a line needn't be visited, since they
// keep the starting distance.
constexpr float kReach = DistanceField::kOutside * DistanceField::kTexelsPerEm;

struct Grid {
    int width, height;
    std::vector<float> distances; // squared, of texel centres
    std::vector<int8_t> turns;    // by how much the winding number changes from the texel to the left
};

void AddDistances(Grid& grid, const OutlineLine& line) {
    const int left = std::max(0, int(std::min(line.from.x, line.to.x) - kReach));
    const int right = std::min(grid.width, int(std::max(line.from.x, line.to.x) + kReach) + 1);
    const int bottom = std::max(0, int(std::min(line.from.y, line.to.y) - kReach));
    const int top = std::min(grid.height, int(std::max(line.from.y, line.to.y) + kReach) + 1);
    const Vector2 along = line.to - line.from;
    const float length = along.x * along.x + along.y * along.y;
    // A line without length gets 0, which makes it a point at its start instead of a division by
    // zero.
    const float scale = length > 0 ? 1 / length : 0;
    for (int y = bottom; y < top; ++y) {
        float* row = &grid.distances[size_t(y) * size_t(grid.width)];
        const float dy = float(y) + 0.5f - line.from.y;
        for (int x = left; x < right; ++x) {
            const float dx = float(x) + 0.5f - line.from.x;
            // The nearest place on the line, 0 at its start and 1 at its end.
            const float t = std::min(std::max((dx * along.x + dy * along.y) * scale, 0.f), 1.f);
            const float restX = dx - along.x * t;
            const float restY = dy - along.y * t;
            row[x] = std::min(row[x], restX * restX + restY * restY);
        }
    }
}

void AddCrossings(Grid& grid, const OutlineLine& line) {
    if (line.from.y == line.to.y)
        return;
    const bool rises = line.to.y > line.from.y;
    const Vector2 low = rises ? line.from : line.to;
    const Vector2 high = rises ? line.to : line.from;
    // Takes rows whose centre lies from low.y up to but not including high.y, so a corner shared
    // by two lines counts once. From 1.5 to 3.5 these are rows 1 and 2; a line going on from 3.5
    // starts with row 3.
    const int bottom = std::max(0, int(std::ceil(low.y - 0.5f)));
    const int top = std::min(grid.height, int(std::ceil(high.y - 0.5f)));
    const float slope = (high.x - low.x) / (high.y - low.y);
    for (int y = bottom; y < top; ++y) {
        const float crossing = low.x + (float(y) + 0.5f - low.y) * slope;
        // The first texel whose centre isn't left of the crossing: 2.7 gives texel 3. Crossings
        // left of the picture count at column 0, those right of it change nothing.
        const int x = std::max(0, int(std::ceil(crossing - 0.5f)));
        if (x < grid.width)
            grid.turns[size_t(y) * size_t(grid.width) + size_t(x)] += rises ? 1 : -1;
    }
}

} // namespace

void DrawDistanceField(std::span<const OutlineLine> outline, int width, int height, uint8_t* pixels, int pixelsPerRow) {
    static Grid grid;
    const size_t count = size_t(width) * size_t(height);
    grid.width = width;
    grid.height = height;
    grid.distances.assign(count, kReach * kReach);
    grid.turns.assign(count, 0);
    for (const OutlineLine& line : outline) {
        AddDistances(grid, line);
        AddCrossings(grid, line);
    }
    for (int y = 0; y < height; ++y) {
        int winding = 0;
        for (int x = 0; x < width; ++x) {
            const size_t i = size_t(y) * size_t(width) + size_t(x);
            winding += grid.turns[i];
            const float distance = std::sqrt(grid.distances[i]) / DistanceField::kTexelsPerEm;
            pixels[size_t(y) * size_t(pixelsPerRow) + size_t(x)] =
                uint8_t(DistanceField::GetValue(winding ? -distance : distance) * 255 + 0.5f);
        }
    }
}

} // namespace engine
