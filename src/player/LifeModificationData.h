// Times in which lives come back faster or are not needed. All in Unix seconds, 0 for never.
#pragma once
#include "saves/SavedMembers.h"

namespace game {

struct LifeModificationData final : SavedMembers<LifeModificationData> {
    static void Describe(engine::Describer<LifeModificationData>& type);

    int64_t RapidRechargeActivationTime = 0;
    int64_t RapidRechargeEndTime = 0;
    bool ModifiedLifeRegenerationStartTime = false; // the start was shifted for the rapid recharge and not yet back
    int64_t InfiniteLifeActivationTime = 0;
    int64_t InfiniteLifeEndTime = 0;
};

} // namespace game
