// The week's presents. The one of today is unwrapped; the player takes it, or twice as much for an advert.
#pragma once
#include "engine/data/Template.h"
#include "player/DailyRewardsProgress.h"
#include "rewards/daily/DailyRewardUI.h"
#include "ui/Popup.h"

namespace engine {
class Button;
}

namespace game {

class DailyRewardsPopup final : public Popup {
public:
    // Whether an advert was watched, and what the day gives this player.
    using ClaimRewardDelegate = engine::Delegate<bool, const DailyRewards&>;

    static void Describe(engine::Describer<DailyRewardsPopup>& type);
    void WhenStarted() override;
    void WhenEnabled() override;

    // Before it is shown. False when the day to claim makes no sense: then it must not be shown.
    bool Initialize(const RewardsForWeek& week, const DailyRewardsProgress::RewardsProgressData& progress,
                    ClaimRewardDelegate onClaim);
    // The same for a festival; in an advent calendar the days that were claimed are known one by one.
    bool InitializeSeasonal(const SeasonalRewardsForWeek& week, const DailyRewardsProgress::SeasonalRewardsProgressData& progress,
                            ClaimRewardDelegate onClaim);
    void ClaimReward(bool watchedAd);

    // What the player owns already becomes another thing of its kind, or its price.
    static DailyRewards SubstituteCatalogueItems(const DailyRewards& rewards);

private:
    void MakeDays(size_t count);
    bool SetupDays(const RewardsForWeek& week, const DailyRewardsProgress::RewardsProgressData& progress,
                   const std::vector<int32_t>* claimedDays, ClaimRewardDelegate onClaim);
    DailyRewardUI* GetToday() const { return m_rewardsUI[size_t(m_rewardDayOffset)].Get(); }
    void ClaimSingle() { ClaimReward(false); }
    void ClaimDouble() { ClaimReward(true); }
    void ShowAdvert();
    bool HasBox() const;
    engine::Routine ShowReward();
    void FlyRewards();
    engine::Routine CloseAfterClaim();

    engine::Asset<engine::Template> m_dayTemplate; // for another number of days than it has
    engine::Ref<engine::SceneObject> m_daysContainer;
    engine::Ref<engine::Text> m_title;
    engine::Ref<engine::Button> m_claimButton;
    engine::Ref<engine::Button> m_watchAdButton;
    engine::Ref<engine::SceneObject> m_goodbye; // in place of the buttons
    float m_delayBeforeClose = 0.8f;
    float m_delayBeforeCoverRemove = 0.6f;
    std::vector<engine::Ref<DailyRewardUI>> m_rewardsUI; // in the order of the days

    ClaimRewardDelegate m_onClaimReward;
    int m_rewardDayOffset = 0;
    DailyRewards m_rewardsToBeClaimed;
    bool m_isClaimed = false;
};

} // namespace game
