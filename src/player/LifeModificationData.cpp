/*
 * Lists the saved members with their names in the save, which don't follow a renamed C++ member.
 * ModifiedLifeRegenerationStartTime is a flag among times, despite its name.
 */
#include "player/LifeModificationData.h"

namespace game {

void LifeModificationData::Describe(engine::Describer<LifeModificationData>& type) {
    type.Field<&LifeModificationData::RapidRechargeActivationTime>("RapidRechargeActivationTime")
        .Field<&LifeModificationData::RapidRechargeEndTime>("RapidRechargeEndTime")
        .Field<&LifeModificationData::ModifiedLifeRegenerationStartTime>("ModifiedLifeRegenerationStartTime")
        .Field<&LifeModificationData::InfiniteLifeActivationTime>("InfiniteLifeActivationTime")
        .Field<&LifeModificationData::InfiniteLifeEndTime>("InfiniteLifeEndTime");
}

} // namespace game
