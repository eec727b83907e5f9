#include "rewards/RewardsTypes.h"

namespace game {

void RegisterRewardsTypes() {}

} // namespace game
