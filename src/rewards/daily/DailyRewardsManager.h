// The calendars: once a day the player finds a present, and another one while a festival is on.
#pragma once
#include "fashion/UnlockInfo.h"
#include "framework/Singleton.h"

namespace game {

class DailyRewardsManager final : public SceneSingleton<DailyRewardsManager> {
public:
    static void Describe(engine::Describer<DailyRewardsManager>& type);

    // For the moments in which the game greets its player: shows the present of the day, if there is one. True when it showed
    // something; wait then until the popup has gone.
    bool TryShowDailyRewardsPopup();
    bool TryShowSeasonalRewardsPopup();
    // Both, one after the other. It ends when there is nothing more to see.
    engine::Routine ShowRewardsOfTheDay();

    // The lock of an item that the weeks to come give; none for others.
    std::optional<UnlockInfo> GetUnlockInfo(const CatalogueItem& item) const;
};

} // namespace game
