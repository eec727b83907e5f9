/*
 * Decides whether a present is shown now, opens its popup and hands over what the player claims.
 * TryShow asks for the day, the level, the week and the network; ShowPopup then fills the popup
 * and gives it GainReward as its callback. Ordinary rewards are booked there as a transaction,
 * while a box goes through OpenGacha and comes back in OnGachaRewardReceived. When they succeed,
 * both ways lead to SaveProgress. m_isSeasonalReward and m_shownTime, set when the popup opens,
 * tell the later steps which calendar and which moment they belong to.
 */
#include "rewards/daily/DailyRewardsManager.h"

#include "backend/NetUtil.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "fashion/CatalogueManager.h"
#include "framework/InstantMessageSystem.h"
#include "framework/ParseEnum.h"
#include "framework/TimeUtil.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/daily/DailyRewardsPopup.h"
#include "rewards/gacha/GachaController.h"
#include "services/AnalyticsManager.h"
#include "ui/SimplePopupCreator.h"

#include <fmt/format.h>

namespace game {

using engine::Bind;

namespace {

// Empty for what has no line.
std::string GetInventoryId(const SingleDailyReward& reward) {
    switch (reward.Type) {
    case DailyRewardType::HardCurrency:
        return std::string(PlayerProfile::ms_HardCurrencyID);
    case DailyRewardType::SoftCurrency:
        return std::string(PlayerProfile::ms_SoftCurrencyID);
    case DailyRewardType::Booster: {
        // A name that is no booster, or one without info, ends as an empty id, and GainReward then
        // leaves that reward out.
        const auto type = FindEnum<OffBoardBoosterType>(reward.Attrib);
        const auto* const booster = type ? OffBoardBoosterInfo::Instance().GetInfo(*type) : nullptr;
        return booster ? booster->m_inventoryID : std::string();
    }
    case DailyRewardType::WardrobeItem:
        return reward.Attrib;
    default:
        return {};
    }
}

std::string GetAnalyticsName(const SingleDailyReward& reward) {
    switch (reward.Type) {
    case DailyRewardType::HardCurrency:
        return "hardCurrency";
    case DailyRewardType::SoftCurrency:
        return "softCurrency";
    case DailyRewardType::Booster:
        return reward.Attrib + "Booster";
    case DailyRewardType::WardrobeItem:
        return reward.Attrib;
    default:
        return {};
    }
}

} // namespace

void DailyRewardsManager::Describe(engine::Describer<DailyRewardsManager>& type) {
    type.Base<Component>()
        .Field<&DailyRewardsManager::m_dailyrewardsPopup>("m_dailyrewardsPopup")
        .Field<&DailyRewardsManager::m_seasonalRewardsPopup>("m_seasonalRewardsPopup")
        .Field<&DailyRewardsManager::m_festivalPopups>("m_festivalPopups")
        .Field<&DailyRewardsManager::m_levelToShow>("m_levelToShow")
        .Action("ShowNextDay", &DailyRewardsManager::ShowNextDay);
}

bool DailyRewardsManager::TryShowDailyRewardsPopup() {
    return TryShow(false);
}
bool DailyRewardsManager::TryShowSeasonalRewardsPopup() {
    return TryShow(true);
}

// Skips the questions for the day, the level and the network; a profile and a readable week are
// still needed.
void DailyRewardsManager::ShowNextDay() {
    if (DailyRewardsDataHandler::FindProgress() && m_dataHandler.TryGetRewardsForWeek())
        ShowPopup(false);
}

bool DailyRewardsManager::TryShow(bool isSeasonal) {
    if (!DailyRewardsDataHandler::FindProgress())
        return false;
    // Before the question for the level: the first day counts from the first look.
    const bool isDue = DailyRewardsDataHandler::IsDayDue(DailyRewardsDataHandler::GetRewardsData(isSeasonal));
    const DiaryProgressTracker* const diary = DiaryManager::ProgressTracker();
    // With m_levelToShow at 5, four completed levels are enough: 4 + 1 isn't below 5.
    if (!diary || !diary->Initialised() || diary->CompletedLevels() + 1 < m_levelToShow)
        return false;
    // Worked out even when nothing is due, because GetUnlockInfo reports no lock until the set is
    // there.
    if (!m_futureRewards)
        UpdateFutureRewards();
    // The day is tested first, since TryGet may begin and save a new week. The network comes after
    // both, so the offline notice appears when there is a present to miss.
    if (!isDue || !(isSeasonal ? m_dataHandler.TryGetRewardsForSeasonalWeek() : m_dataHandler.TryGetRewardsForWeek()))
        return false;
    if (NetUtil::IsConnectedToNetwork()) {
        ms_wasToldOffline = false;
        return ShowPopup(isSeasonal);
    }
    // The flag is static and so outlives this object: a change of scene doesn't repeat the notice.
    if (std::exchange(ms_wasToldOffline, true))
        return false;
    ShowOfflineNotice(isSeasonal);
    return true;
}

void DailyRewardsManager::ShowOfflineNotice(bool isSeasonal) {
    SimplePopupCreator popup;
    popup.SetupPopupForType("<SEASONAL_REWARDS_OFFLINE_TITLE>",
                            isSeasonal ? "<SEASONAL_REWARDS_OFFLINE_TEXT>" : "<DAILY_REWARDS_OFFLINE_TEXT>", {},
                            SimplePopupCreator::PopupType::JustText);
    popup.AddOKButton();
    popup.CreatePopup();
}

// For a festival the week must be in the cache, since it is dereferenced here; TryShow gets this
// far after a successful TryGet.
const engine::Asset<engine::Template>& DailyRewardsManager::FindPopup(bool isSeasonal) const {
    if (!isSeasonal)
        return m_dailyrewardsPopup;
    const auto own = m_festivalPopups.find(m_dataHandler.GetSeasonalWeek()->WeekId);
    return own == m_festivalPopups.end() ? m_seasonalRewardsPopup : own->second;
}

bool DailyRewardsManager::ShowPopup(bool isSeasonal) {
    PopupManager* const popups = PopupManager::Instance();
    const engine::Asset<engine::Template>& original = FindPopup(isSeasonal);
    if (!popups || !original)
        return false;
    m_isSeasonalReward = isSeasonal;
    auto& popup = original->InstantiateAs<DailyRewardsPopup>(popups->GetPopupsContainer());
    const DailyRewardsProgress& progress = *DailyRewardsDataHandler::FindProgress();
    const auto onClaim = Bind<&DailyRewardsManager::GainReward>(this);
    const bool isGood = isSeasonal
                            ? popup.InitializeSeasonal(*m_dataHandler.GetSeasonalWeek(), progress.SeasonalRewardsData, onClaim)
                            : popup.Initialize(*m_dataHandler.GetCachedRewardsForWeek(false), progress.DailyRewardsData, onClaim);
    // SetupDays refuses a week with an empty day or a DayOffset out of range. The popup is removed
    // again and the progress stays.
    if (!isGood) {
        engine::LogError("The day's present makes no sense: " + GetDayId());
        engine::Destroy(&popup.GetObject());
        return false;
    }
    m_instantiatedPopup = &popup;
    // SaveProgress stores this moment and not that of the claim. A popup opened at 23:59 and
    // claimed at 00:01 thus counts for the day before, and the new day's present can be due at
    // once.
    m_shownTime = TimeUtil::GetUnixTimestampNow();
    popup.SetPriority(0);
    popup.SetDestroyOnClose(true);
    // Comes after the filling, because the popup's WhenEnabled starts the reveal only if the
    // callback is set.
    popup.GetObject().SetActive(true);
    return true;
}

std::string DailyRewardsManager::GetDayId() const {
    const auto& progress = DailyRewardsDataHandler::GetRewardsData(m_isSeasonalReward);
    const std::chrono::year_month_day today(std::chrono::floor<std::chrono::days>(TimeUtil::LocalTime()));
    return fmt::format("{}.{}.{}.{}.{}.{}", progress.WeekId, int(today.year()), unsigned(today.month()), unsigned(today.day()),
                       progress.WeekOffset, progress.DayOffset);
}

void DailyRewardsManager::GainReward(bool watchedAd, const DailyRewards& rewards) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    Transaction transaction(TransactionType::DailyReward, TransactionEnvironment::DailyRewards);
    // Made while the progress still names the day being claimed; SaveProgress moves it on.
    transaction.id = fmt::format("DailyRewards:{}:{}", profile->OstrelID, GetDayId());
    std::string wardrobeItem;
    for (const SingleDailyReward& reward : rewards.Rewards) {
        // A box isn't booked here: OpenGacha passes it on, and OnGachaRewardReceived saves the
        // progress.
        if (reward.Type == DailyRewardType::Gacha)
            return (void)StartRoutine(OpenGacha(reward.Attrib));
        const std::string id = GetInventoryId(reward);
        if (id.empty())
            continue;
        transaction.items.emplace_back(id, reward.RewardAmount);
        if (reward.Type == DailyRewardType::WardrobeItem)
            wardrobeItem = transaction.items.front().id;
    }
    // When the booking fails, the day isn't saved as taken and stays due.
    if (!profile->Inventory.ApplyTransaction(transaction))
        return;
    profile->Inventory.UnseeItems(transaction);
    if (watchedAd) {
        // The doubling is a second booking of the same items, with a type and id of its own to
        // tell the two apart.
        Transaction again = transaction;
        again.type = TransactionType::DoubleDailyReward;
        again.id = "Double" + transaction.id;
        again.didWatchAd = true;
        profile->Inventory.ApplyTransaction(again);
    }
    // Analytics and the record of opened items read WeekId and DayOffset of the day just claimed,
    // so both come before SaveProgress.
    SendAnalytics(rewards, watchedAd);
    if (!wardrobeItem.empty())
        UpdateCurrentWeekItemRewards(wardrobeItem);
    m_dataHandler.SaveProgress(m_isSeasonalReward, m_shownTime);
    // After SaveProgress, so that the set starts from the player's new place and drops what was
    // just received.
    if (!wardrobeItem.empty())
        UpdateFutureRewards();
    m_instantiatedPopup = nullptr; // it closes by itself
}

// Takes the name by value, since the routine can outlast the rewards that GainReward was given.
engine::Routine DailyRewardsManager::OpenGacha(std::string box) {
    GachaController* const controller = GachaController::Instance();
    if (!controller)
        co_return;
    OpenGachaParams params;
    params.Gacha = std::move(box);
    params.Source = GetEnumName(TransactionType::DailyReward);
    params.DailyRewardID = GetDayId();
    co_yield controller->TriggerGacha(std::move(params), TransactionEnvironment::DailyRewards,
                                      Bind<&DailyRewardsManager::OnGachaRewardReceived>(this));
    // OnGachaRewardReceived clears the pointer, so a popup that is still here means that it wasn't
    // called.
    if (m_instantiatedPopup) // nothing came: the day stays due
        m_instantiatedPopup->Close();
}

void DailyRewardsManager::OnGachaRewardReceived(const OpenGachaParams& params) {
    if (m_instantiatedPopup)
        m_instantiatedPopup->Close();
    m_instantiatedPopup = nullptr;
    if (!params.ItemsReceivedFromGacha.empty())
        UpdateCurrentWeekItemRewards(params.ItemsReceivedFromGacha.front());
    m_dataHandler.SaveProgress(m_isSeasonalReward, m_shownTime);
    UpdateFutureRewards();
}

void DailyRewardsManager::UpdateCurrentWeekItemRewards(const std::string& itemId) {
    auto& progress = DailyRewardsDataHandler::GetRewardsData(m_isSeasonalReward);
    // The array has seven places; in a longer calendar the later days leave no record. Writing the
    // profile is left to the SaveProgress that follows.
    if (size_t(progress.DayOffset) < progress.CurrentWeekOpenedRewards.size())
        progress.CurrentWeekOpenedRewards[size_t(progress.DayOffset)] = itemId;
}

void DailyRewardsManager::UpdateFutureRewards() {
    m_futureRewards = m_dataHandler.DetermineFutureRewards();
    // Sent after the set is replaced, so whoever asks GetUnlockInfo in answer gets the new locks.
    InstantMessageSystem::SendMessage(CatalogueManager::UNLOCKS_CHANGED);
}

std::optional<UnlockInfo> DailyRewardsManager::GetUnlockInfo(const CatalogueItem& item) const {
    if (!m_futureRewards || !m_futureRewards->contains(item.m_itemID))
        return {};
    UnlockInfo info;
    info.m_lockType = LockType::DailyReward;
    return info;
}

void DailyRewardsManager::SendAnalytics(const DailyRewards& rewards, bool watchedAd) const {
    const auto& progress = DailyRewardsDataHandler::GetRewardsData(m_isSeasonalReward);
    AnalyticEvent event("dailyRewards");
    // The day is a running number over weeks of seven, counted from 1: WeekOffset 2 and DayOffset
    // 3 give 3 + 14 + 1 = 18.
    event.Add("dailyRewardWeekID", progress.WeekId).Add("dailyRewardDayOfWeek", progress.DayOffset + progress.WeekOffset * 7 + 1);
    for (size_t i = 0; i < rewards.Rewards.size(); ++i)
        event.Add(fmt::format("reward{}", i + 1), GetAnalyticsName(rewards.Rewards[i]))
            .Add(fmt::format("amount{}", i + 1), rewards.Rewards[i].RewardAmount);
    AnalyticsManager::SendEvent(event.Add("adWatched", watchedAd));
}

} // namespace game
