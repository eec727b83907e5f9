#include "engine/display/FramePace.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {

// On a display that shows each frame at its next refresh, and makes the game wait until then.
TEST(FramePace, EachFrameStaysForTheSameNumberOfRefreshes) {
    constexpr struct {
        int displayRate, frameRate, refreshes;
    } kCases[] = {{60, 60, 1},  {50, 60, 1},  {75, 60, 1},  {90, 60, 1}, {120, 60, 2}, {144, 60, 2},
                  {165, 60, 3}, {240, 60, 4}, {60, 30, 2}, {90, 30, 3}, {120, 30, 4}, {144, 30, 5}};
    for (const auto& each : kCases) {
        SCOPED_TRACE(std::to_string(each.frameRate) + " on " + std::to_string(each.displayRate) + " Hz");
        const engine::FramePace pace{.frameRate = each.frameRate, .displayRate = each.displayRate};
        const double shortest = std::chrono::duration<double>(pace.GetShortestTime()).count() * each.displayRate;
        int shown = 0; // at which refresh
        for (int frame = 0; frame < 100; ++frame) {
            const double work = 0.1 + 0.3 * (frame % 3); // in refreshes, as all times here
            const double handedOver = shown + std::max(work, shortest);
            const int next = int(std::ceil(handedOver));
            ASSERT_EQ(next - shown, each.refreshes);
            shown = next;
        }
    }
}

} // namespace
