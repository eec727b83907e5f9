#include "rewards/daily/DailyRewardsManager.h"

namespace game {

void DailyRewardsManager::Describe(engine::Describer<DailyRewardsManager>& type) {
    type.Base<Component>();
}

bool DailyRewardsManager::TryShowDailyRewardsPopup() {
    return false;
}
bool DailyRewardsManager::TryShowSeasonalRewardsPopup() {
    return false;
}
engine::Routine DailyRewardsManager::ShowRewardsOfTheDay() {
    co_return;
}

std::optional<UnlockInfo> DailyRewardsManager::GetUnlockInfo(const CatalogueItem&) const {
    return {};
}

} // namespace game
