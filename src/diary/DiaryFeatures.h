// What the diary asks of the features that come after it.
#pragma once
#include "engine/core/Event.h"
#include "framework/Service.h"

#include <cstdint>

namespace game {

// By itself there are none.
class DiaryFeatures : public Service<DiaryFeatures> {
public:
    // What may show itself to a player who comes to the menu, in this order.
    enum class News : uint8_t { DailyReward, SeasonalReward, Offer, Cup };
    virtual void TryShow(News /*news*/) {}

    // Things to wear and the like. The event tells that their number, or what else makes the player known, may have changed.
    virtual int GetNumberOfAllOwnedItems() { return 0; }
    static inline engine::Event<> FameChanged;
};

} // namespace game
