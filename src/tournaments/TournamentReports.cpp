/*
 * Keeps running sums of what the player does in one cup and turns them into analytics events.
 * Joining starts a fresh set in the profile and reports the entry; GetCurrent then hands out that
 * set to be added to, and AddSpendInfo sorts spent items into it. Leaving reports the sums with
 * the final rank and reward, then clears them. The bucket ID ties the sums to their cup, so those
 * of another cup are not reported as this one's.
 */
#include "tournaments/TournamentReports.h"

#include "backend/Leaderboard.h"
#include "framework/ParseEnum.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AnalyticsManager.h"

namespace game {

namespace {

constexpr const char* kUnknown = "UNKNOWN";

bool BelongsTo(const std::optional<TournamentAnalytics>& sums, const Leaderboard& cup) {
    return sums && sums->BucketID == cup.BucketID;
}

// The time remaining is fixed here, when counting begins. Later events report this value and not
// the time left when they are sent.
TournamentAnalytics BeginCounting(const Leaderboard& cup) {
    TournamentAnalytics sums;
    sums.BucketID = cup.BucketID;
    sums.InitialTimeRemaining = cup.TimeRemaining;
    return sums;
}

} // namespace

// The pointer leads into the profile itself, so additions through it change the profile directly;
// saving is left to the caller. It must not be kept past SendLeaveTournamentAnalytic, which
// destroys the sums. Sums of another bucket are overwritten here.
TournamentAnalytics* TournamentReports::GetCurrent(const Leaderboard& cup) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return nullptr;
    if (!BelongsTo(profile->TournamentAnalytics, cup))
        profile->TournamentAnalytics = BeginCounting(cup);
    return &*profile->TournamentAnalytics;
}

void TournamentReports::AddSpendInfo(TournamentAnalytics& sums, const std::vector<InventoryItem>& items, bool isRefundList) {
    for (const InventoryItem& item : items) {
        // Spending is stored as a negative count and refunds as a positive one; both become a
        // positive amount. A count of -100 in a spending list adds 100, and so does +100 in a
        // refund list. Entries with the opposite sign, or zero, are skipped and don't lower the
        // sums.
        const int64_t amount = isRefundList ? item.counter.Count() : -item.counter.Count();
        if (amount <= 0)
            continue;
        // Whatever is neither of the two currencies nor known as an off-board booster is left
        // uncounted.
        if (item.id == PlayerProfile::ms_SoftCurrencyID)
            sums.SpentSoftCurrency += int32_t(amount);
        else if (item.id == PlayerProfile::ms_HardCurrencyID)
            sums.SpentHardCurrency += int32_t(amount);
        else if (OffBoardBoosterInfo::Instance().GetInfo(std::string_view(item.id)))
            sums.BoostersUsed += int32_t(amount);
    }
}

void TournamentReports::SetCommonAnalyticData(const Leaderboard& cup, AnalyticEvent& event) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // Sums kept for another bucket are treated like none, and the time is then sent as 0.
    const bool isCounted = profile && BelongsTo(profile->TournamentAnalytics, cup);
    // A cup without a definition and a definition with an empty rank both end up as "UNKNOWN" in
    // the event.
    const std::string rank = cup.Definition ? cup.Definition->DanceStarRankID : "";
    event.Add("tournamentBucketID", cup.BucketID)
        .Add("tournamentID", cup.Definition ? cup.Definition->TournamentID : kUnknown)
        .Add("tournamentDanceStarRankID", rank.empty() ? kUnknown : rank)
        .Add("rating", double(cup.AnalyticsNewRating))
        .Add("timeRemaining", isCounted ? profile->TournamentAnalytics->InitialTimeRemaining : int64_t(0));
}

void TournamentReports::SendJoinTournamentAnalytic(const Leaderboard& cup) {
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile()) {
        // Unlike GetCurrent, this starts anew even when the bucket is the same. It has to come
        // before SetCommonAnalyticData, which reads the time remaining from these sums.
        profile->TournamentAnalytics = BeginCounting(cup);
        PlayerManager::SavePlayerProfile();
    }
    AnalyticEvent event("tournamentEntered");
    SetCommonAnalyticData(cup, event);
    AnalyticsManager::SendEvent(event);
}

void TournamentReports::SendLeaveTournamentAnalytic(const Leaderboard& cup) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    AnalyticEvent event("tournamentResolved");
    SetCommonAnalyticData(cup, event);
    // Positive when the cup has raised the rating, negative when it has lowered it.
    event.Add("ratingDelta", double(cup.AnalyticsNewRating - cup.AnalyticsRating));

    const int own = cup.FindPosition(profile->OstrelID), count = cup.GetPlayerCount();
    // Score and dance come from the player's own row; without one the event goes out without these
    // two fields.
    if (own >= 0) {
        const LeaderboardEntry& entry = (*cup.Players)[size_t(own)];
        event.Add("totalScore", entry.Score).Add("dancePicked", GetEnumName(entry.DanceType));
    }
    // The position counts from zero, the reported rank from one: position 0 is rank 1. A player
    // missing from a table of 10 gets rank 11, behind everybody, and the reward is looked up with
    // that rank.
    const int rank = (own < 0 ? count : own) + 1;
    event.Add("finalRank", rank).Add("playerCount", count);
    const auto* const reward = cup.Definition ? cup.Definition->GetReward(rank, count) : nullptr;
    event.Add("rewardType", reward ? reward->CurrencyType : "unknown").Add("rewardQuantity", reward ? reward->Amount : 0);

    // If the profile holds no sums for this cup, default ones are sent, so the event keeps the
    // same fields.
    const TournamentAnalytics sums =
        BelongsTo(profile->TournamentAnalytics, cup) ? *profile->TournamentAnalytics : TournamentAnalytics();
    event.Add("spendSoft", sums.SpentSoftCurrency)
        .Add("spendHard", sums.SpentHardCurrency)
        .Add("playCount", sums.Sessions)
        .Add("movesBought", sums.MovesBought)
        .Add("totalBoostersUsed", sums.BoostersUsed)
        .Add("totalAdsWatched", sums.ExtraMovesAdsWatched + sums.BlueShellAdsWatched)
        .Add("timerSkips", sums.CooldownsSkipped)
        .Add("movesBonus", sums.MovesBonus)
        .Add("boostStarting", sums.BoostStarting)
        .Add("boostMultiplier", double(sums.BoostMultiplier));
    AnalyticsManager::SendEvent(event);
    // Cleared after the sums have been sent, then saved, so that the next cup doesn't inherit
    // them.
    profile->TournamentAnalytics.reset();
    PlayerManager::SavePlayerProfile();
}

} // namespace game
