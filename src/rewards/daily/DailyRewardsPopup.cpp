/*
 * Shows the calendar with today's present still covered, uncovers it, takes the claim and sends
 * the rewards flying. Initialize or InitializeSeasonal must succeed before the popup is enabled,
 * because WhenEnabled needs the callback to start the reveal. ClaimReward calls that callback once
 * and then lets the popup close after a tick; with a box inside, closing is left to
 * DailyRewardsManager. m_rewardsToBeClaimed holds today's rewards after substitution, so what is
 * shown and what is booked are the same.
 */
#include "rewards/daily/DailyRewardsPopup.h"

#include "engine/canvas/Button.h"
#include "engine/core/Random.h"
#include "engine/core/RectTransform.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "framework/GeneralHelpers.h"
#include "menu/BottomBarController.h"
#include "menu/RewardAnimationHelper.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AdvertManager.h"
#include "ui/MenuScreenType.h"

#include <algorithm>
#include <set>

namespace game {

using engine::Bind;
using engine::Vector2;

namespace {

SingleDailyReward MakeReward(DailyRewardType type, int amount, std::string attrib = {}) {
    return {.Type = type, .Attrib = std::move(attrib), .RewardAmount = amount, .Icon = {}};
}

// In place of something that the player has: another thing of its kind, or else its price.
SingleDailyReward FindSubstitute(const CatalogueItem* item, const PlayerProfile& profile, std::set<std::string>& given) {
    // An id that the catalogue doesn't know has neither kind nor price, so one HardCurrency stands
    // in.
    if (!item)
        return MakeReward(DailyRewardType::HardCurrency, 1);
    const CatalogueManager& catalogue = CatalogueHandler::Instance()->GetCatalogueManager();
    std::vector<const CatalogueItem*> candidates;
    catalogue.m_catalogueData.Enumerate(
        [&](const CatalogueItem& each) {
            // Left out are things owned, things already in today's present, free ones that are
            // unlocked by default, and those still locked.
            if (!profile.CheckIfOwnItem(each.m_itemID) && !given.contains(each.m_itemID) &&
                (each.m_cost != 0 || !each.m_unlockedByDefault) && catalogue.CheckIfUnlockedItem(each))
                candidates.push_back(&each);
            return true;
        },
        item->m_itemType);
    if (!candidates.empty()) {
        const std::string& id = candidates[size_t(engine::RandomRange(0, int(candidates.size())))]->m_itemID;
        given.insert(id);
        return MakeReward(DailyRewardType::WardrobeItem, 1, id);
    }
    // A thing for 300 Coins becomes 300 SoftCurrency, one for 20 Diamonds 20 HardCurrency.
    // Diamonds at price 0 give max(1, 0) = 1, and what is left, such as Coins at price 0, gives 1
    // as well.
    if (item->m_cost > 0 && item->m_currency == CurrencyType::Coins)
        return MakeReward(DailyRewardType::SoftCurrency, item->m_cost);
    return MakeReward(DailyRewardType::HardCurrency, item->m_currency == CurrencyType::Diamonds ? std::max(1, item->m_cost) : 1);
}

} // namespace

void DailyRewardsPopup::Describe(engine::Describer<DailyRewardsPopup>& type) {
    type.Base<Popup>()
        .Field<&DailyRewardsPopup::m_dayTemplate>("m_dayTemplate")
        .Field<&DailyRewardsPopup::m_daysContainer>("m_daysContainer")
        .Field<&DailyRewardsPopup::m_title>("m_title")
        .Field<&DailyRewardsPopup::m_claimButton>("m_claimButton")
        .Field<&DailyRewardsPopup::m_watchAdButton>("m_watchAdButton")
        .Field<&DailyRewardsPopup::m_goodbye>("m_goodbye")
        .Field<&DailyRewardsPopup::m_delayBeforeClose>("m_delayBeforeClose")
        .Field<&DailyRewardsPopup::m_delayBeforeCoverRemove>("m_delayBeforeCoverRemove")
        .Field<&DailyRewardsPopup::m_rewardsUI>("m_rewardsUI");
}

DailyRewards DailyRewardsPopup::SubstituteCatalogueItems(const DailyRewards& rewards) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    DailyRewards result = rewards;
    std::set<std::string> given;
    for (SingleDailyReward& reward : result.Rewards) {
        if (reward.Type != DailyRewardType::WardrobeItem || !profile || !catalogue)
            continue;
        // The set covers the whole day: an item listed twice stays the first time and is replaced
        // the second, as is one that an earlier substitute has used.
        if (profile->CheckIfOwnItem(reward.Attrib) || !given.insert(reward.Attrib).second)
            reward = FindSubstitute(catalogue->GetCatalogueManager().m_catalogueData.Find(reward.Attrib), *profile, given);
    }
    return result;
}

bool DailyRewardsPopup::Initialize(const RewardsForWeek& week, const DailyRewardsProgress::RewardsProgressData& progress,
                                   ClaimRewardDelegate onClaim) {
    return SetupDays(week, progress, nullptr, std::move(onClaim));
}

bool DailyRewardsPopup::InitializeSeasonal(const SeasonalRewardsForWeek& week,
                                           const DailyRewardsProgress::SeasonalRewardsProgressData& progress,
                                           ClaimRewardDelegate onClaim) {
    if (m_title)
        m_title->SetText(week.Title);
    return SetupDays(week, progress, week.IsAdvent ? &progress.DaysClaimedGifts : nullptr, std::move(onClaim));
}

// In rows, as large as they fit.
void DailyRewardsPopup::MakeDays(size_t count) {
    constexpr float kRoom = 1.06f; // around a day
    for (const engine::Ref<DailyRewardUI>& day : m_rewardsUI)
        engine::Destroy(&day->GetObject());
    m_rewardsUI.clear();
    for (size_t i = 0; i < count; ++i)
        m_rewardsUI.emplace_back(&m_dayTemplate->InstantiateAs<DailyRewardUI>(m_daysContainer.Get()));
    const Vector2 area = m_daysContainer->FindRect()->GetSize();
    // Reads the size from the first new day, so the count must be above zero; SetupDays sees to
    // that.
    const Vector2 day = m_rewardsUI.front()->GetRect().GetSize() * kRoom;
    const auto getRows = [&](size_t perRow) { return (count + perRow - 1) / perRow; };
    const auto getScale = [&](size_t perRow) {
        return std::min({1.0f, area.x / (day.x * float(perRow)), area.y / (day.y * float(getRows(perRow)))});
    };
    size_t perRow = 1;
    // A tie keeps fewer per row. Take 7 days of 200 x 250 in an area of 1000 x 600: 3 per row need
    // 3 rows and a scale of 600 / 750 = 0.8, 4 need 2 rows and fit at 1, and 5 are no better, so
    // it stays at 4.
    for (size_t more = 2; more <= count; ++more)
        if (getScale(more) > getScale(perRow))
            perRow = more;
    for (size_t i = 0; i < count; ++i) {
        const size_t row = i / perRow;
        // Centres a short last row: of 7 days at 4 per row the second row has 3, so i = 5 gives 1
        // + 0.5 - 1.5 = 0. That day sits at x 0.5 and y 1 - 1.5 / 2 = 0.25.
        const float fromMiddle = float(i % perRow) + 0.5f - float(std::min(perRow, count - row * perRow)) / 2;
        const Vector2 place(0.5f + fromMiddle / float(perRow), 1 - (float(row) + 0.5f) / float(getRows(perRow)));
        engine::RectTransform& rect = m_rewardsUI[i]->GetRect();
        rect.SetAnchorMin(place);
        rect.SetAnchorMax(place);
        rect.SetLocalScale(engine::Vector3(getScale(perRow)));
    }
}

bool DailyRewardsPopup::SetupDays(const RewardsForWeek& week, const DailyRewardsProgress::RewardsProgressData& progress,
                                  const std::vector<int32_t>* claimedDays, ClaimRewardDelegate onClaim) {
    // Looks at the whole week and not just today, because GetRewardType reads a day's first reward
    // without asking whether there is one.
    const bool isGood = std::ranges::all_of(week.DailyRewards, [](const DailyRewards& day) {
        return !day.Rewards.empty() && day.Rewards.front().Type != DailyRewardType::None;
    });
    // An empty week passes the check above but fails here, as no DayOffset is below a size of 0.
    if (!isGood || progress.DayOffset < 0 || progress.DayOffset >= int32_t(week.DailyRewards.size()))
        return false;
    // Days that are already there keep their places when their number fits.
    if (week.DailyRewards.size() != m_rewardsUI.size())
        MakeDays(week.DailyRewards.size());
    m_onClaimReward = std::move(onClaim);
    m_rewardDayOffset = progress.DayOffset;
    m_rewardsToBeClaimed = SubstituteCatalogueItems(week.DailyRewards[size_t(progress.DayOffset)]);
    for (int32_t day = 0; day < int32_t(m_rewardsUI.size()); ++day) {
        // An advent goes by the list of claimed days, other weeks by DayOffset. With days 0 and 2
        // claimed and DayOffset 4, days 0 and 2 are open, 1 and 3 missed, and 4 is today's, still
        // covered.
        const bool isOpened = claimedDays ? std::ranges::find(*claimedDays, day) != claimedDays->end() : day < progress.DayOffset;
        m_rewardsUI[size_t(day)]->Initialize(day == progress.DayOffset ? m_rewardsToBeClaimed : week.DailyRewards[size_t(day)],
                                             isOpened && day != progress.DayOffset, progress.WeekOffset + 1, day + 1,
                                             progress.CurrentWeekOpenedRewards);
        if (!isOpened && day < progress.DayOffset)
            m_rewardsUI[size_t(day)]->ShowMissed();
    }
    return true;
}

void DailyRewardsPopup::WhenStarted() {
    if (m_watchAdButton)
        m_watchAdButton->OnClick().Add(Bind<&DailyRewardsPopup::ShowAdvert>(this));
    if (m_claimButton)
        m_claimButton->OnClick().Add(Bind<&DailyRewardsPopup::ClaimSingle>(this));
}

// Also when it comes back from behind another popup, which has ended its routines.
void DailyRewardsPopup::WhenEnabled() {
    Popup::WhenEnabled();
    if (!GetObject().IsActiveInHierarchy())
        return; // something more important is open
    // Without a callback the popup isn't set up yet and nothing starts. A claimed one with a box
    // waits for DailyRewardsManager to close it.
    if (m_onClaimReward && !m_isClaimed)
        StartRoutine(ShowReward());
    else if (m_isClaimed && !HasBox())
        StartRoutine(CloseAfterClaim());
}

bool DailyRewardsPopup::HasBox() const {
    return std::ranges::any_of(m_rewardsToBeClaimed.Rewards,
                               [](const SingleDailyReward& reward) { return reward.Type == DailyRewardType::Gacha; });
}

engine::Routine DailyRewardsPopup::ShowReward() {
    // The buttons are hidden first, as the reveal may run anew after another popup, and claiming
    // has to wait until the cover is off.
    GeneralHelpers::EnableObject(m_claimButton.Get(), false);
    GeneralHelpers::EnableObject(m_watchAdButton.Get(), false);
    co_yield engine::Seconds(m_delayBeforeCoverRemove);
    co_yield GetToday()->RemoveCover();
    const DailyRewardType type = GetToday()->GetRewardType();
    GeneralHelpers::EnableObject(m_claimButton.Get(), true);
    // An advert doubles the amount, so it isn't offered when the first reward is something to wear
    // or a box.
    GeneralHelpers::EnableObject(m_watchAdButton.Get(), type != DailyRewardType::WardrobeItem && type != DailyRewardType::Gacha &&
                                                            AdvertManager::IsAdvertReady(AdPlacementType::DailyReward));
}

void DailyRewardsPopup::ShowAdvert() {
    AdvertManager::ShowReward(AdPlacementType::DailyReward, Bind<&DailyRewardsPopup::ClaimDouble>(this),
                              Bind<&DailyRewardsPopup::ClaimSingle>(this));
}

void DailyRewardsPopup::ClaimReward(bool watchedAd) {
    // Set before the callback runs, so a second tap or a late answer from the advert can't claim
    // the present again.
    if (std::exchange(m_isClaimed, true))
        return;
    if (watchedAd)
        GetToday()->ShowDoubleRewardAmount();
    GeneralHelpers::EnableObject(m_claimButton.Get(), false);
    GeneralHelpers::EnableObject(m_watchAdButton.Get(), false);
    m_onClaimReward(watchedAd, m_rewardsToBeClaimed);
    FlyRewards();
    // While the popup is hidden the routine isn't started; WhenEnabled does it once the popup is
    // back.
    if (!HasBox() && GetObject().IsActiveInHierarchy())
        StartRoutine(CloseAfterClaim());
}

void DailyRewardsPopup::FlyRewards() {
    RewardAnimationHelper* const flights = RewardAnimationHelper::Instance();
    const BottomBarController* const bar = BottomBarController::Instance();
    const std::vector<engine::SceneObject*> copies = GetToday()->CreateRewardCopy();
    for (size_t i = 0; i < copies.size(); ++i) {
        // Copies and rewards share an index, because today's entry was initialized with
        // m_rewardsToBeClaimed.
        const SingleDailyReward& reward = m_rewardsToBeClaimed.Rewards[i];
        const bool isCurrency = reward.Type == DailyRewardType::HardCurrency || reward.Type == DailyRewardType::SoftCurrency;
        const MenuScreenType screen =
            reward.Type == DailyRewardType::WardrobeItem ? MenuScreenType::Wardrobe : MenuScreenType::Play;
        const BottomBarButton* const button = bar ? bar->GetButton(int(screen)) : nullptr;
        if (flights && isCurrency)
            flights->FlyCurrency(reward.Type == DailyRewardType::SoftCurrency ? CurrencyType::Coins : CurrencyType::Diamonds,
                                 reward.RewardAmount, GetToday()->GetTransform().GetPosition());
        // Currency has its flight from FlyCurrency and a box doesn't fly. Their copies, and those
        // without a target, are destroyed here since nothing else takes them over.
        if (!flights || isCurrency || reward.Type == DailyRewardType::Gacha || !button) {
            engine::Destroy(copies[i]);
            continue;
        }
        // Moved out of the popup, which is destroyed on closing and would take a flying copy
        // along.
        copies[i]->SetParent(GetObject().GetParent());
        flights->UIItemFly(*copies[i], button->GetTransform().GetPosition(), UIObjectMover::Audio::None);
    }
}

engine::Routine DailyRewardsPopup::CloseAfterClaim() {
    GeneralHelpers::Enable(m_goodbye.Get(), true);
    // The pause begins after the tick has finished. If another popup cuts this off, WhenEnabled
    // starts it from the beginning.
    co_yield GetToday()->ShowTick();
    co_yield engine::Seconds(m_delayBeforeClose);
    Close();
}

} // namespace game
