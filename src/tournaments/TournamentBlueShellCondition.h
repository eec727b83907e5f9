// When somebody has fallen so far behind in a cup that an offer may help.
#pragma once
#include "shop/RecommendationCondition.h"

namespace game {

// The parameters: the first place that gets the offer, and the score that the best must have reached; then the bonuses, as far as
// the data's flags name them: moves, factor, boosters.
class TournamentBlueShellCondition final : public RecommendationConditionBase {
public:
    void SetupParameters(const InGameRecommendationData::RecommendationData& data) override;
    bool CheckConditions(int64_t lastShown) const override;

private:
    int32_t m_leaderboardPosition = 0; // from 1
    int32_t m_scoreCondition = 0;
};

} // namespace game
