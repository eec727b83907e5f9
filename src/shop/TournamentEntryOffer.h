// What the offer to dance again at once asks of the tournaments.
#pragma once
#include "framework/Service.h"
#include "match3/levels/BoardGenerator.h"
#include "shop/InGameRecommendationData.h"

#include <cstdint>

namespace game {

// By itself nobody has fallen behind, and there is nothing to enter.
class TournamentEntryOffer : public Service<TournamentEntryOffer> {
public:
    // Whether the player has fallen behind as far as the entry says, and the last offer is long enough ago.
    virtual bool IsDue(const InGameRecommendationData::TournamentRecommendationData& /*data*/, int64_t /*lastShown*/) {
        return false;
    }
    // Shows the advert, then the level begins.
    virtual void EnterForAdvert(const Match3Bonus& /*bonus*/) {}
};

} // namespace game
