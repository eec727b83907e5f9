#include "match3/play/LifeRegeneration.h"

#include <gtest/gtest.h>

namespace {

TEST(LifeRegeneration, CountsTheTimeAway) {
    constexpr int64_t start = 10'000, rate = 600;
    struct Rapid {
        int64_t begin = 0, end = 0; // seconds after the start
        bool isShifted = false;
    };
    struct Case {
        int64_t away;
        int64_t missing;
        Rapid rapid;
        int64_t lives, seconds;
    };
    const Case cases[] = {
        {599, 5, {}, 0, 0},
        {600, 5, {}, 1, 600},
        {2100, 2, {}, 2, 1800}, // 3.5 lives, and there is room for two
        {2100, 0, {}, 0, 1800},
        {-700, 5, {}, 0, 0}, // the clock was set back
        // Rapid recharge still runs: all the time counts twice.
        {1000, 5, {100, 5000}, 3, 900},
        // It ended while the player was away. 1000 rapid seconds give 3 lives and leave 200 normal seconds of the next one.
        {1000, 9, {-100, 1000, true}, 3, 800},
        {2200, 9, {-100, 1000, true}, 5, 2000},
        // Nothing was shifted: it ended before the start.
        {2200, 9, {-5000, -100}, 3, 1800},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(&each - cases);
        game::LifeModificationData data;
        if (each.rapid.end != 0) {
            data.RapidRechargeActivationTime = start + each.rapid.begin;
            data.RapidRechargeEndTime = start + each.rapid.end;
            data.ModifiedLifeRegenerationStartTime = each.rapid.isShifted;
        }
        const game::LifeRegeneration result =
            game::LifeRegeneration::Calculate(start, start + each.away, rate, each.missing, data);
        EXPECT_EQ(result.lives, each.lives);
        EXPECT_EQ(result.seconds, each.seconds);
        EXPECT_FALSE(data.ModifiedLifeRegenerationStartTime);
    }
}

} // namespace
