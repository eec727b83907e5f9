/*
 * Sets up the player's daily challenges and achievements, works out how far they are and pays
 * their rewards. EachFrame calls SetupChallenges once profile and diary are ready, and again when
 * the day's challenges have run out. Mostly no progress is stored: a record keeps the total at
 * which it is complete, and GetState compares that with the current statistic. Claims change the
 * record in the profile, save it and raise the events that tell listeners to read the states
 * again. Until m_initialised is set, the lists come back empty and claims do nothing.
 */
#include "rewards/challenges/ChallengesManager.h"

#include "dance/DanceStepManager.h"
#include "diary/DiaryDayConfig.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "framework/JSONBundle.h"
#include "framework/MiscUtil.h"
#include "framework/ParseEnum.h"
#include "framework/TimeUtil.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/challenges/ChallengeStatistics.h"
#include "rewards/gacha/GachaController.h"
#include "rewards/gacha/GachaOfflineManager.h"
#include "services/AnalyticsManager.h"
#include "services/friends/FacebookManager.h"
#include "tournaments/TournamentUIManager.h"

#include <algorithm>

namespace game {

using engine::Bind;

namespace {

// Needs a current profile. EachFrame and OnFacebookLogin check for one first; the getters and
// claims go by m_initialised.
ChallengesData& GetData() {
    return PlayerManager::CurrentProfile()->ChallengesData;
}

// Not what the player can't do yet.
bool IsPossible(const Challenge& challenge) {
    // Keeps a daily challenge from being drawn that couldn't be finished within its day. Types not
    // named here count as possible.
    switch (ParseEnum<EDiaryTaskType>(challenge.Type)) {
    case EDiaryTaskType::CompleteLevelsInChapter: {
        const DiaryProgressTracker* const diary = DiaryManager::ProgressTracker();
        // Without a diary nothing is known to be unlocked, so the chapter counts as locked.
        return diary && diary->ChapterTypeUnlocked(challenge.Attrib);
    }
    case EDiaryTaskType::ScoreInTournament:
        return TournamentUIManager::AreTournamentsUnlocked();
    case EDiaryTaskType::UseBucket:
        return DanceStepManager::Instance().IsBucketUnlocked(ParseEnum<TileColour>(challenge.Attrib));
    default:
        return true;
    }
}

// Does nothing on a day already counted, so SetupChallenges may run several times a day.
void CountDayPlayed(ChallengesData& data) {
    if (!TimeUtil::IsNewDay(data.LastDayPlayed))
        return;
    const int64_t now = TimeUtil::GetUnixTimestampNow();
    // The exchange hands out the previous day while storing the present one; both are needed for
    // the comparison below.
    const auto last = TimeUtil::GetLocalDate(std::exchange(data.LastDayPlayed, now));
    const auto today = TimeUtil::GetLocalDate(now);
    // A run begins anew with each month.
    const bool isNext =
        last.year() == today.year() && last.month() == today.month() && last.day() + std::chrono::days(1) == today.day();
    // After 14 March, playing on 15 March turns a run of 3 into 4. Playing on 16 March instead, or
    // on 1 April after 31 March, makes it 1.
    data.DaysPlayedInRow = isNext ? data.DaysPlayedInRow + 1 : 1;
    data.MostDaysPlayedInRow = std::max(data.MostDaysPlayedInRow, data.DaysPlayedInRow);
    ++data.DaysPlayed;
}

// At midnight, or if the clock was ahead when it was set.
bool IsOver(const TimedChallengeProgress& progress) {
    // A rounded time would be over half a second early, again and again.
    const int64_t now = std::chrono::floor<std::chrono::seconds>(TimeUtil::UTCTime().time_since_epoch()).count();
    // An end is set to the start of the next day, so one more than 48 hours ahead can't come from
    // the present clock. Without this check, challenges set while the clock was a week ahead would
    // stay for that week.
    return progress.EndTime <= now || progress.EndTime > now + 48 * 60 * 60;
}

// The result points into the pool, so it is good only as long as the pool is. Null if the UID
// isn't there.
const Challenge* FindChallenge(const std::vector<TimedChallenge>& pool, const std::string& uid) {
    const auto found = std::ranges::find(pool, uid, &Challenge::UID);
    return found == pool.end() ? nullptr : &*found;
}

// Serves both kinds of record. Claimed ones are passed over, so a second claim of the same daily
// challenge finds nothing. The result points into the saved list and must not be kept once that
// list grows or shrinks.
template <class Progress>
Progress* FindUnclaimed(std::vector<Progress>& list, const std::string& uid) {
    const auto found =
        std::ranges::find_if(list, [&](const Progress& each) { return !each.Claimed && each.Challenge.UID == uid; });
    return found == list.end() ? nullptr : &*found;
}

// The saved record goes on with the achievement as the designers have it now. Without a further tier it is over.
void ContinueAchievement(AchievementProgress& progress, const Achievement& achievement) {
    // True after the last tier was claimed, and also if the achievement now has fewer tiers than
    // the player has claimed. The record then keeps its last challenge.
    if (size_t(progress.CurrentChallengeIndex) >= achievement.ChallengeDefinitions.size()) {
        progress.Claimed = true;
        return;
    }
    const ChallengeBase& tier = achievement.ChallengeDefinitions[size_t(progress.CurrentChallengeIndex)];
    // The shared part goes first, since this assignment would otherwise overwrite the number and
    // rewards of the tier.
    progress.Challenge = achievement;
    progress.Challenge.NumRequired = tier.NumRequired;
    progress.Challenge.Rewards = tier.Rewards;
    // Achievements count from the very beginning: with 50 required and a statistic of 30, GetState
    // gets 50 + 30 - 50 = 30. Tiers therefore build on one another and don't start again from
    // zero.
    progress.ProgressValue = tier.NumRequired;
}

// Has to run before the index moves on, as it reports the tier just claimed, counted from one.
void SendAchievementClaimed(const AchievementProgress& progress, const std::string& gachaItem) {
    AnalyticEvent event("achievementClaimed");
    event.Add("achievementID", progress.Challenge.UID).Add("achievementTier", progress.CurrentChallengeIndex + 1);
    int number = 0;
    for (const DiaryReward& reward : progress.Challenge.Rewards) {
        const auto type = ParseEnum<EDiaryRewardType>(reward.Type);
        const bool isGacha = type == EDiaryRewardType::Gacha;
        // Each reward gets its own pair of keys, from reward1 and amount1 upwards.
        const std::string suffix = std::to_string(++number);
        event.Add("reward" + suffix, isGacha ? gachaItem : type == EDiaryRewardType::Currency ? "coins" : reward.ItemID);
        // ClaimRewards asks for one gacha item whatever the quantity says, so one is reported.
        event.Add("amount" + suffix, isGacha ? 1 : reward.Quantity);
    }
    AnalyticsManager::SendEvent(event);
}

} // namespace

// A complete challenge gives exactly 1 without dividing; 3 of 4 gives 0.75. Dividing as double
// keeps large totals more exact than float would.
float ChallengeState::GetFraction() const {
    return IsComplete() ? 1 : float(double(Progress) / double(Challenge.NumRequired));
}

void ChallengesManager::Describe(engine::Describer<ChallengesManager>& type) {
    type.Base<Component>();
}

void ChallengesManager::WhenCreated() {
    if (!RegisterInstance())
        return;
    // SetupChallenges and GetStatistic use the tracker, so it has to exist before a frame leads to
    // them.
    m_trackerForChallenges.emplace();
    PlayerManager::Instance()->AddOnLoadCallback(Bind<&ChallengesManager::OnPlayerProfileSync>(this));
    InstantMessageSystem::AddListener(FacebookManager::LOGIN_TO_FACEBOOK, Bind<&ChallengesManager::OnFacebookLogin>(this));
}

// Only marks the challenges as out of date. The work waits for EachFrame, because the diary may
// not be ready when the profile is loaded.
void ChallengesManager::OnPlayerProfileSync() {
    m_initialised = false;
}

void ChallengesManager::EachFrame() {
    const DiaryProgressTracker* const diary = DiaryManager::ProgressTracker();
    if (!PlayerManager::CurrentProfile() || !diary || !diary->Initialised())
        return;
    const auto& daily = GetData().DailyChallenges;
    // Looking at the first is enough, as the challenges of a day are set together with the same
    // end. An empty list has no end to wait for.
    if (!m_initialised || (!daily.empty() && IsOver(daily.front())))
        SetupChallenges();
}

// Carries no numbers: listeners fetch the states, which are worked out at that moment.
void ChallengesManager::UpdateChallengesProgress() {
    DailyChallengesChanged.Raise();
    AchievementsChanged.Raise();
}

void ChallengesManager::SetupChallenges() {
    // Loaded once and kept for later days and profiles.
    if (!m_definitions)
        JSONBundle("Economy", "challenges/allChallenges.json").LoadBundle(m_definitions.emplace());
    // Owned items feed the wardrobe statistics, so what was remembered from before has to go
    // before new targets are worked out.
    m_trackerForChallenges->ForgetOwnedItems();
    ChallengesData& data = GetData();
    // Today has to be counted before targets are set. With 10 days played and one more required
    // the target would be 11, and counting today afterwards would complete the challenge at once.
    CountDayPlayed(data);
    const FacebookManager* const facebook = FacebookManager::Instance();
    // Once true it stays true, even if the player has since logged out.
    data.LoggedInFacebook |= facebook && facebook->IsLoggedIn();
    SetupDailyChallenges();
    SetupAchievements();
    // Has to come before the events below, or listeners that ask for the lists would get empty
    // ones.
    m_initialised = true;
    PlayerManager::SavePlayerProfile();
    UpdateChallengesProgress();
}

bool ChallengesManager::OnFacebookLogin() {
    // A login without a profile isn't lost: SetupChallenges asks for it again once there is one.
    if (PlayerManager::CurrentProfile()) {
        GetData().LoggedInFacebook = true;
        PlayerManager::SavePlayerProfile();
        AchievementsChanged.Raise();
    }
    return true;
}

void ChallengesManager::SetupDailyChallenges() {
    ChallengesData& data = GetData();
    // Happens once for a profile, and only if starter challenges are defined at all.
    const bool isFirstDay = !data.ShowedNewPlayerChallenges && !m_definitions->DailyChallenges.StarterChallengeIds.empty();
    auto& daily = data.DailyChallenges;
    // Challenges still running are kept as they are, for instance when the profile is loaded again
    // on the same day. The first day goes on regardless, to add the starters.
    if (!isFirstDay && !daily.empty() && !IsOver(daily.front()))
        return;
    // Reports on the outgoing challenges, so it has to run before they are removed.
    SendWrapUp();
    if (isFirstDay) {
        std::erase_if(daily, &IsOver); // an older version may have set the others
        AddStarterChallenges();
        data.ShowedNewPlayerChallenges = true;
    } else {
        daily.clear();
        AddDailyChallenges(m_definitions->DailyChallenges.Easy, m_definitions->EasyDailyChallengesLimit);
        AddDailyChallenges(m_definitions->DailyChallenges.Medium, m_definitions->MediumDailyChallengesLimit);
        AddDailyChallenges(m_definitions->DailyChallenges.Hard, m_definitions->HardDailyChallengesLimit);
    }
    // These have no limit: each possible one is added, behind the drawn ones.
    for (const Challenge& challenge : m_definitions->DailyChallenges.Regular)
        AddDailyChallenge(challenge);

    AnalyticEvent opened("dailyChallengesOpened");
    for (size_t i = 0; i < daily.size(); ++i) {
        opened.Add("challengeID" + std::to_string(i + 1), daily[i].Challenge.UID);
        // How many others there are is known only once the list is full, so the number and target
        // set by AddDailyChallenge are replaced here. With four challenges and 20 completed so
        // far, 3 are required and the target is 23.
        if (FindEnum<EDiaryTaskType>(daily[i].Challenge.Type) == EDiaryTaskType::CompleteAllDailyChallenges) {
            daily[i].Challenge.NumRequired = int64_t(daily.size()) - 1; // all others
            daily[i].ProgressValue = data.DailyChallengesCompleted + daily[i].Challenge.NumRequired;
        }
    }
    AnalyticsManager::SendEvent(opened);
}

// Keeps the order of the IDs. An ID found in no pool is skipped, as is a challenge that isn't
// possible yet, and neither is replaced by another.
void ChallengesManager::AddStarterChallenges() {
    const DailyChallenges& pools = m_definitions->DailyChallenges;
    for (const std::string& uid : pools.StarterChallengeIds)
        for (const auto* const pool : {&pools.Easy, &pools.Medium, &pools.Hard})
            if (const Challenge* const challenge = FindChallenge(*pool, uid)) {
                AddDailyChallenge(*challenge);
                // An ID that stands in several pools is added once.
                break;
            }
}

// Takes the pool as a copy, since shuffling must not disturb the definitions.
void ChallengesManager::AddDailyChallenges(std::vector<TimedChallenge> pool, int limit) {
    MiscUtil::Shuffle(pool);
    // The limit falls only when a challenge was really added, so an impossible one is passed over
    // and the next one tried. A small pool may give fewer than the limit.
    for (const Challenge& challenge : pool)
        if (limit > 0 && AddDailyChallenge(challenge))
            --limit;
}

bool ChallengesManager::AddDailyChallenge(const Challenge& challenge) {
    if (!IsPossible(challenge))
        return false;
    TimedChallengeProgress progress;
    progress.Challenge = challenge;
    progress.EndTime = TimeUtil::GetStartOfNextDay();
    // With a statistic of 120 and 30 required the target is 150, so what was done before today
    // doesn't count.
    if (!CountsByItself(challenge))
        progress.ProgressValue = GetStatistic(challenge) + challenge.NumRequired;
    GetData().DailyChallenges.push_back(std::move(progress));
    return true;
}

void ChallengesManager::SetupAchievements() {
    const std::vector<Achievement>& definitions = m_definitions->Achievements;
    auto& achievements = GetData().Achievements;
    // Dropping records without a definition lets GetAchievements and ClaimAchievementReward look
    // definitions up without checking for a miss.
    const auto isGone = [&](const AchievementProgress& each) {
        return std::ranges::find(definitions, each.Challenge.UID, &Achievement::UID) == definitions.end();
    };
    std::erase_if(achievements, isGone);
    for (const Achievement& definition : definitions) {
        auto found = std::ranges::find(achievements, definition.UID, [](const auto& each) { return each.Challenge.UID; });
        if (found == achievements.end()) {
            achievements.emplace_back().Challenge.UID = definition.UID;
            // Adding may have moved the list in memory, so the old position can't be used any
            // more.
            found = achievements.end() - 1;
        }
        // Unclaimed records take up changed numbers and rewards here. A finished achievement is
        // left alone, so tiers added to it later don't open it again.
        if (!found->Claimed)
            ContinueAchievement(*found, definition);
    }
}

// What has no counter reads as 0, so a daily challenge of that sort stays at no progress: its
// target equals its required number.
int64_t ChallengesManager::GetStatistic(const Challenge& challenge) {
    return GetChallengeStatistic(challenge, *PlayerManager::CurrentProfile(), m_trackerForChallenges->GetOwnedItems())
        .value_or(0);
}

// Saves hold the number at which the challenge is complete.
ChallengeState ChallengesManager::GetState(const ChallengeProgress& progress) {
    ChallengeState state;
    state.Challenge = progress.Challenge;
    state.Claimed = progress.Claimed;
    const int64_t required = progress.Challenge.NumRequired;
    // A claimed challenge shows as full, whatever its statistic does afterwards.
    int64_t value = required;
    // With a target of 150, 30 required and a statistic of 130, the progress is 30 + 130 - 150 =
    // 10.
    if (!progress.Claimed)
        value = CountsByItself(progress.Challenge) ? progress.ProgressValue
                                                   : required + GetStatistic(progress.Challenge) - progress.ProgressValue;
    // A run that was broken can push the value below zero, and going on after completion pushes it
    // above the required number.
    state.Progress = std::max<int64_t>(0, std::min(value, required));
    return state;
}

std::vector<ChallengeState> ChallengesManager::GetDailyChallenges() {
    std::vector<ChallengeState> states;
    if (m_initialised)
        for (const TimedChallengeProgress& progress : GetData().DailyChallenges)
            states.push_back(GetState(progress));
    return states;
}

std::vector<ChallengeState> ChallengesManager::GetAchievements() {
    std::vector<ChallengeState> states;
    if (!m_initialised)
        return states;
    for (const AchievementProgress& progress : GetData().Achievements) {
        ChallengeState& state = states.emplace_back(GetState(progress));
        // Equals the number of tiers claimed so far, which the display uses to fill its medals.
        state.Tier = progress.CurrentChallengeIndex;
        state.NumberOfTiers = int(std::ranges::find(m_definitions->Achievements, progress.Challenge.UID, &Achievement::UID)
                                      ->ChallengeDefinitions.size());
    }
    return states;
}

// Gathers the rewards in one transaction, so that they are given together. Returns the ID of the
// gacha item for the analytics, or an empty string if there was none.
std::string ChallengesManager::ClaimRewards(const Challenge& challenge, TransactionEnvironment environment, int64_t round) {
    std::string gachaItem;
    Transaction transaction(TransactionType::Challenge, environment);
    // The round keeps repeated claims of one challenge apart: the end time for a daily challenge,
    // the tier index for an achievement.
    transaction.id = "Challenge:" + PlayerManager::CurrentProfile()->OstrelID + ':' + challenge.UID + ':' + std::to_string(round);
    const GachaAssetsManager* const art = GachaAssetsManager::Instance();
    auto boxType = art ? art->GetDefaultBoxType() : GachaAssetsManager::BoxType::Common;
    for (const DiaryReward& reward : challenge.Rewards) {
        switch (ParseEnum<EDiaryRewardType>(reward.Type)) {
        case EDiaryRewardType::Currency:
            transaction.items.emplace_back(std::string(PlayerProfile::ms_SoftCurrencyID), reward.Quantity);
            break;
        case EDiaryRewardType::Trophy:
            transaction.items.emplace_back(std::string(PlayerProfile::ms_trophy), reward.Quantity);
            break;
        case EDiaryRewardType::Gacha:
            GachaController::AddGachaReward(transaction, reward.ItemID, 1);
            // Read at once, before the next reward puts its own items behind it. The check is
            // needed because back() must not be called on an empty list.
            gachaItem = transaction.items.empty() ? std::string() : transaction.items.back().id;
            break;
        case EDiaryRewardType::OfflineGacha:
            GachaOfflineManager::AddGachaBox(transaction, reward.ItemID, environment);
            if (art)
                boxType = art->GetBoxType(reward.ItemID);
            break;
        default:
            break;
        }
    }
    // Rewards of other types add nothing, so a challenge may end up with nothing to hand over.
    if (transaction.items.empty())
        return gachaItem;
    // The controller takes the transaction over, so it can't be read afterwards. Without a
    // controller the rewards go straight into the inventory.
    if (GachaController* const controller = GachaController::Instance())
        StartRoutine(controller->TriggerGacha(std::move(transaction), TransactionEnvironment::Challenge, true, boxType));
    else
        PlayerManager::CurrentProfile()->Inventory.ApplyTransaction(transaction);
    return gachaItem;
}

void ChallengesManager::ClaimDailyChallengeReward(const std::string& uid) {
    // The button may be pressed twice or on an outdated entry, so both the record and its
    // completeness are checked here again.
    TimedChallengeProgress* const progress = m_initialised ? FindUnclaimed(GetData().DailyChallenges, uid) : nullptr;
    if (!progress || !GetState(*progress).IsComplete())
        return;
    progress->Claimed = true;
    // Challenges of the type CompleteAllDailyChallenges are measured by this number, so they move
    // on when a reward is claimed and not when a challenge is merely complete.
    ++GetData().DailyChallengesCompleted;
    const std::string gachaItem = ClaimRewards(progress->Challenge, TransactionEnvironment::Challenge, progress->EndTime);
    PlayerManager::SavePlayerProfile();
    UpdateChallengesProgress();
    AnalyticsManager::SendEvent(AnalyticEvent("dailyChallengeCollected")
                                    .Add("challengeID", uid)
                                    .Add("challengeDifficulty", GetDifficulty(uid))
                                    .Add("rewardID", gachaItem)
                                    .Add("amount", 1));
}

void ChallengesManager::ClaimAchievementReward(const std::string& uid) {
    AchievementProgress* const progress = m_initialised ? FindUnclaimed(GetData().Achievements, uid) : nullptr;
    if (!progress || !GetState(*progress).IsComplete())
        return;
    // The rewards are given first, because the event needs the gacha item that came out of them.
    SendAchievementClaimed(
        *progress, ClaimRewards(progress->Challenge, TransactionEnvironment::Achievement, progress->CurrentChallengeIndex));
    // Claimed isn't set here: the record goes on to the next tier, and ContinueAchievement closes
    // it when there is none.
    ++progress->CurrentChallengeIndex;
    ContinueAchievement(*progress, *std::ranges::find(m_definitions->Achievements, uid, &Achievement::UID));
    PlayerManager::SavePlayerProfile();
    AchievementsChanged.Raise();
}

// Whatever is in neither of the first two pools counts as hard, the regular challenges included.
std::string_view ChallengesManager::GetDifficulty(const std::string& uid) const {
    if (FindChallenge(m_definitions->DailyChallenges.Easy, uid))
        return "easy";
    return FindChallenge(m_definitions->DailyChallenges.Medium, uid) ? "medium" : "hard";
}

// Sends one event for each challenge of the old list, with the progress as it stands now; a
// claimed one reports 1. An empty list sends nothing.
void ChallengesManager::SendWrapUp() {
    for (const TimedChallengeProgress& progress : GetData().DailyChallenges)
        AnalyticsManager::SendEvent(AnalyticEvent("dailyChallengeWrapUp")
                                        .Add("challengeID", progress.Challenge.UID)
                                        .Add("challengeDifficulty", GetDifficulty(progress.Challenge.UID))
                                        .Add("claimed", progress.Claimed)
                                        .Add("progress", GetState(progress).GetFraction()));
}

} // namespace game
