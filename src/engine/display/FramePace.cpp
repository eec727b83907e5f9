#include "engine/display/FramePace.h"

#include <algorithm>

namespace engine {

std::chrono::nanoseconds FramePace::GetShortestTime() const {
    constexpr double kSlowest = 0.9; // of the wanted rate
    const double wanted = std::max(frameRate, 1);
    const double refreshes = displayRate > 0 ? displayRate : wanted;
    const int count = std::max(int(refreshes / (wanted * kSlowest)), 1);
    // In the middle of the last refresh, far from both its ends.
    const double time = count == 1 ? 0.75 : count - 0.5;
    return std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::duration<double>(time / refreshes));
}

} // namespace engine
