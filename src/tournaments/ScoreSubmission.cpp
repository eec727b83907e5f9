/*
 * Carries a finished level's score from the profile to the backend and books the answer. Begin
 * puts the score into the profile's one slot and starts Run, which saves, sends and then hands the
 * cup to the page. Settle sends a score that was left over, through the same Send. Accept empties
 * the slot and Refuse marks what is in it; after any other answer the score stays Waiting and can
 * go again.
 */
#include "tournaments/ScoreSubmission.h"

#include "backend/BrixoOstrelManager.h"
#include "engine/core/Clock.h"
#include "framework/CoroutineUtils.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "tournaments/TournamentMatch3Results.h"
#include "tournaments/TournamentReports.h"
#include "tournaments/TournamentUIManager.h"
#include "ui/PopupManager.h"

namespace game {

using engine::Routine;

namespace {

constexpr float kCatchUpDelay = 1; // seconds until whoever has fallen behind may get an offer
constexpr int kMostFailures = 30;  // of a score that the backend stumbles over each time: some twenty minutes

// Dereferences the current profile, which is why IsWaiting tests for one before it calls this.
std::optional<TournamentScore>& GetKept() {
    return PlayerManager::CurrentProfile()->TournamentCache.Score;
}

void CountSpending(const Leaderboard& cup, const TournamentScore& score) {
    TournamentAnalytics* const sums = TournamentReports::GetCurrent(cup);
    // Without sums for this cup the spending isn't counted anywhere, but the score is still
    // accepted.
    if (!sums)
        return;
    const TournamentAnalytics& level = score.Spending;
    sums->SpentSoftCurrency += level.SpentSoftCurrency;
    sums->SpentHardCurrency += level.SpentHardCurrency;
    sums->MovesBought += level.MovesBought;
    sums->BoostersUsed += level.BoostersUsed;
    sums->ExtraMovesAdsWatched += level.ExtraMovesAdsWatched;
    ++sums->Sessions;
    TournamentReports::AddSpendInfo(*sums, score.Refundable, true);
}

void Accept(const Leaderboard& cup) {
    // The slot is emptied before the events are raised, so listeners already find IsWaiting false.
    // There must be a score in it; Send and Settle check that first.
    const TournamentScore score = *std::exchange(GetKept(), std::nullopt);
    // No bucket means that this score went out through JoinTournament, so the player has entered
    // the cup with it.
    if (score.BucketID.empty()) {
        TournamentMatch3Results::OnTournamentEnter.Raise();
        TournamentReports::SendJoinTournamentAnalytic(cup);
    }
    TournamentUIManager::BlueShellTimer = cup.FTUE ? 0 : kCatchUpDelay;
    CountSpending(cup, score);
    PlayerManager::SavePlayerProfile();
    TournamentMatch3Results::OnScoreSubmitted.Raise(score.Score);
}

// The cup's page tells the player, and pays back.
void Refuse(ScoreState state) {
    GetKept()->State = state;
    PlayerManager::SavePlayerProfile();
}

// Ends with the submission or after eight seconds of frame time. Only the spinner goes then; the
// submission runs on.
Routine KeepWaiting() {
    constexpr float kPatience = 8; // seconds
    PopupManager::ShowSpinner(true);
    for (float waited = 0; ScoreSubmission::SubmittingScore() && waited < kPatience; waited += engine::Clock::GetDeltaTime())
        co_yield engine::NextFrame();
    PopupManager::ShowSpinner(false);
}

} // namespace

void ScoreSubmission::ShowSpinner() {
    if (SubmittingScore())
        OffNodeCoroutine::Instance()->StartRoutine(KeepWaiting());
}

void ScoreSubmission::Begin(TournamentScore score) {
    GetKept() = std::move(score);
    ms_running = OffNodeCoroutine::Instance()->StartRoutine(Run());
}

bool ScoreSubmission::IsWaiting() {
    return PlayerManager::CurrentProfile() && GetKept() && GetKept()->State == ScoreState::Waiting;
}

Routine ScoreSubmission::Run() {
    // The score has to be on the device before it is sent, or it would be lost if the game ended
    // before the answer.
    co_yield PlayerManager::Instance()->SaveOnDevice();
    const auto reply = std::make_shared<GetTournamentStatusOutput>();
    co_yield Send(reply);
    ms_running = {}; // the page may ask again
    // A failed request gives the page a null cup instead of an old one.
    TournamentUIManager::SetupStatic(reply->m_requestOutcome.IsSuccess() ? reply->m_leaderboard : nullptr);
}

// Without an answer the score goes on waiting.
Routine ScoreSubmission::Send(std::shared_ptr<GetTournamentStatusOutput> reply) {
    if (!IsWaiting())
        co_return;
    // A copy, because the slot can change while the request is under way.
    const TournamentScore score = *GetKept();
    LeaderboardEntry entry;
    entry.Score = score.Score;
    entry.DanceType = score.DanceType;
    entry.FemaleCharacterCostume = score.FemaleCharacterCostume;
    rest::TournamentScoreEvent event{score.BaseScore, std::vector<rest::TournamentScoreMultiplier>()};
    for (const TournamentScore::Multiplier& each : score.Multipliers)
        event.Multipliers->push_back({each.Threshold, double(each.Factor)});
    BrixoOstrelManager& backend = *BrixoOstrelManager::Instance();
    const std::string version = TournamentUIManager::BundleVersion();
    // The first score of a cup has no bucket yet and joins with it; later ones name their bucket
    // and level.
    if (score.BucketID.empty())
        co_yield backend.JoinTournament(version, score.TournamentID, entry, score.IsTutorial, event, reply);
    else
        co_yield backend.PostTournamentScore(version, score.TournamentID, score.BucketID, score.LevelIndex, entry, event, reply);
    // Asked again after the wait, since Accept and Refuse both dereference the slot. Returning
    // here leaves the score Waiting.
    if (!IsWaiting() || !reply->m_requestOutcome.IsSuccess() || !reply->m_leaderboard)
        co_return;
    // The request can succeed and the score still be turned down: then the reason is filled in.
    if (reply->FailureReason.empty())
        Accept(*reply->m_leaderboard);
    else
        Refuse(reply->FailureReason == GetTournamentStatusOutput::FailureReason_TournamentFinished ? ScoreState::TooLate
                                                                                                   : ScoreState::Refused);
}

Routine ScoreSubmission::Settle(std::shared_ptr<GetTournamentStatusOutput> status) {
    if (!IsWaiting())
        co_return;
    const auto reply = std::make_shared<GetTournamentStatusOutput>();
    co_yield Send(reply);
    const OstrelRequestOutcome& outcome = reply->m_requestOutcome;
    // Still waiting means that Send neither accepted nor refused. A network error says nothing
    // about the score, so it isn't held against it.
    if (IsWaiting() && !outcome.IsOutcome(RequestErrorCode::NetworkError)) {
        const Leaderboard& cup = *status->m_leaderboard;
        // If the score is for level 3 and the cup already stands at level 4, an earlier attempt
        // did arrive and its answer was lost. The status then stays as it came, for it already
        // includes that score.
        if (outcome.IsClientError() && cup.TournamentID == GetKept()->TournamentID && cup.LevelIndex > GetKept()->LevelIndex)
            co_return Accept(cup); // it has come there before
        PlayerManager::SavePlayerProfile();
        // Counted up before the comparison: with 29 failures the score goes on waiting, with the
        // thirtieth it is refused.
        if (++GetKept()->Failures >= kMostFailures) // it would keep the player out to the end of the cup
            co_return Refuse(ScoreState::Refused);
    }
    *status = *reply;
}

} // namespace game
