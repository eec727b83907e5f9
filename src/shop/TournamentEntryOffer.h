// What the offer to dance again at once asks of the tournaments.
#pragma once
#include "framework/Service.h"
#include "shop/InGameRecommendationData.h"

#include <cstdint>

namespace game {

// By itself nobody has fallen behind, and there is nothing to enter.
class TournamentEntryOffer : public Service<TournamentEntryOffer> {
public:
    // For the level that follows; 0 for none.
    struct Bonus {
        int32_t extraMoves = 0;
        int32_t randomBoosters = 0;
        float scoreMultiplier = 0;
    };
    // Whether the player has fallen behind as far as the entry says, and the last offer is long enough ago.
    virtual bool IsDue(const InGameRecommendationData::TournamentRecommendationData& /*data*/, int64_t /*lastShown*/) {
        return false;
    }
    // Shows the advert, then the level begins.
    virtual void EnterForAdvert(const Bonus& /*bonus*/) {}
};

} // namespace game
