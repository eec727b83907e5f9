// The calendars: once a day the player finds a present, and another one while a festival is on.
#pragma once
#include "backend/OpenGachaParams.h"
#include "engine/data/Template.h"
#include "fashion/UnlockInfo.h"
#include "framework/Singleton.h"
#include "player/Transaction.h"
#include "rewards/daily/DailyRewardsDataHandler.h"

namespace game {

class DailyRewardsPopup;

class DailyRewardsManager final : public SceneSingleton<DailyRewardsManager> {
public:
    static void Describe(engine::Describer<DailyRewardsManager>& type);

    // For the moments in which the game greets its player: shows the present of the day, if there is one. True when it showed
    // something, be it that there is no network.
    bool TryShowDailyRewardsPopup();
    bool TryShowSeasonalRewardsPopup();
    // The next day's present at once: for developers.
    void ShowNextDay();

    // The lock of an item that the weeks to come give; none for others.
    std::optional<UnlockInfo> GetUnlockInfo(const CatalogueItem& item) const;

    // That today's present takes a network.
    static void ShowOfflineNotice(bool isSeasonal);

private:
    bool TryShow(bool isSeasonal);
    const engine::Asset<engine::Template>& FindPopup(bool isSeasonal) const;
    bool ShowPopup(bool isSeasonal);
    void GainReward(bool watchedAd, const DailyRewards& rewards);
    engine::Routine OpenGacha(std::string box);
    void OnGachaRewardReceived(const OpenGachaParams& params);
    void UpdateCurrentWeekItemRewards(const std::string& itemId);
    void UpdateFutureRewards();
    void SendAnalytics(const DailyRewards& rewards, bool watchedAd) const;
    // "week1.2025.3.5.2.3": the week, the date, and how far the player is.
    std::string GetDayId() const;

    engine::Asset<engine::Template> m_dailyrewardsPopup;
    engine::Asset<engine::Template> m_seasonalRewardsPopup;
    std::map<std::string, engine::Asset<engine::Template>, std::less<>> m_festivalPopups; // of weeks that have their own
    int m_levelToShow = 5;

    DailyRewardsDataHandler m_dataHandler;
    engine::Ref<DailyRewardsPopup> m_instantiatedPopup;
    int64_t m_shownTime = 0;                                           // since when it is open
    std::optional<std::set<std::string, std::less<>>> m_futureRewards; // none until it was worked out
    bool m_isSeasonalReward = false;
    static inline bool ms_wasToldOffline = false; // once is enough until the network is back
};

} // namespace game
