// After a level, back in the menu, one offer may show itself.
#pragma once
#include "framework/Singleton.h"

namespace game {

class InGameRecommendationManager final : public SceneSingleton<InGameRecommendationManager> {
public:
    static void Describe(engine::Describer<InGameRecommendationManager>& type);

    // Each shows one offer at most, and none unless such a level has ended since the last time.
    void TryShowAfterCampaignRecommendation();
    void TryShowAfterTournamentRecommendation();
};

} // namespace game
