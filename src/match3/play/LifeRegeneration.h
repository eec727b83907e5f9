// How many lives come back while nobody looks.
#pragma once
#include "player/LifeModificationData.h"

namespace game {

struct LifeRegeneration {
    int64_t lives = 0;   // 0 or less: none
    int64_t seconds = 0; // by which the start of the regeneration moves on

    // From the start to now. The rate is in seconds a life; rapid recharge halves it. The data forgets a shift of the start that
    // is worked in here.
    static LifeRegeneration Calculate(int64_t start, int64_t now, int64_t rate, int64_t missingLives, LifeModificationData& data);
};

} // namespace game
