/*
 * Hands the component types of the rewards to the engine in a single call, from challenges and
 * daily rewards to boxes, the wheel and the star levels.
 */
#include "rewards/RewardsTypes.h"

#include "rewards/HomeShortcuts.h"
#include "rewards/StarLevelResults.h"
#include "rewards/challenges/ChallengesPanel.h"
#include "rewards/daily/DailyRewardUI.h"
#include "rewards/daily/DailyRewardsManager.h"
#include "rewards/daily/DailyRewardsPopup.h"
#include "rewards/gacha/GachaBoxDisplay.h"
#include "rewards/gacha/GachaCoinSwarm.h"
#include "rewards/gacha/GachaController.h"
#include "rewards/gacha/GachaFlow.h"
#include "rewards/gacha/GachaOfflineManager.h"
#include "rewards/gacha/GachaPopup.h"
#include "rewards/gacha/GachaReveals.h"
#include "rewards/wheel/GachaSpinner.h"
#include "rewards/wheel/GachaSpinnerFloatyReward.h"
#include "rewards/wheel/GachaSpinnerPopup.h"
#include "rewards/wheel/SpinnerOddsPopup.h"

namespace game {

// The types are template arguments, so each must be declared by one of the headers above. Some
// headers bring several, which is why there are more names than includes. A new component needs
// its name here as well as its header.
void RegisterRewardsTypes() {
    engine::RegisterTypes<ChallengeDisplay, ChallengesExclaim, ChallengesManager, ChallengesPanel, DailyRewardUI,
                          DailyRewardsManager, DailyRewardsPopup, GachaAnimEvents, GachaBoxDisplay, GachaCard, GachaController,
                          GachaCoinSwarm, GachaDisableFrontEnd, GachaDuplicateBanner, GachaFlow, GachaItemCurrency,
                          GachaItemOutfit, GachaOfflineManager, GachaPopup, GachaPopupContent, GachaSpinner,
                          GachaSpinnerFloatyReward, GachaSpinnerPopup, HomeShortcuts, SpinnerOddsPopup, SpinnerOddsRow,
                          SpinnerSegment, StarLevelResults>();
}

} // namespace game
