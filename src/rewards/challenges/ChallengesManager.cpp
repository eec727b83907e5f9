#include "rewards/challenges/ChallengesManager.h"

namespace game {

void ChallengesManager::Describe(engine::Describer<ChallengesManager>& type) {
    type.Base<Component>();
}

} // namespace game
