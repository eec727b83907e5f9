#include "shop/InGameRecommendationManager.h"

namespace game {

void InGameRecommendationManager::Describe(engine::Describer<InGameRecommendationManager>& type) {
    type.Base<Component>();
}

void InGameRecommendationManager::TryShowAfterCampaignRecommendation() {}
void InGameRecommendationManager::TryShowAfterTournamentRecommendation() {}

} // namespace game
