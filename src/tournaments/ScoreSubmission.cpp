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
#include "ui/TutorialServices.h"

namespace game {

using engine::Routine;

namespace {

constexpr float kCatchUpDelay = 1; // seconds until whoever has fallen behind may get an offer

void Count(const Leaderboard& cup, const ScoreSubmission& submission) {
    TournamentAnalytics* const sums = TournamentReports::GetCurrent(cup);
    if (!sums)
        return;
    const TournamentAnalytics& level = submission.spending;
    sums->SpentSoftCurrency += level.SpentSoftCurrency;
    sums->SpentHardCurrency += level.SpentHardCurrency;
    sums->MovesBought += level.MovesBought;
    sums->BoostersUsed += level.BoostersUsed;
    sums->ExtraMovesAdsWatched += level.ExtraMovesAdsWatched;
    ++sums->Sessions;
    TournamentReports::AddSpendInfo(*sums, submission.refundable, true);
    PlayerManager::SavePlayerProfile();
}

void EnableSpinner(bool enable) {
    ScoreSubmission::IsSpinnerShown = enable;
    if (PopupManager* const popups = PopupManager::Instance())
        popups->ShowSpinner(enable);
}

Routine KeepWaiting() {
    constexpr float kPatience = 8; // seconds
    EnableSpinner(true);
    for (float waited = 0; TournamentMatch3Results::SubmittingScore && waited < kPatience;
         waited += engine::Clock::GetDeltaTime())
        co_yield engine::NextFrame();
    EnableSpinner(false);
}

} // namespace

void ScoreSubmission::ShowSpinner() {
    if (TournamentMatch3Results::SubmittingScore)
        OffNodeCoroutine::Instance()->StartRoutine(KeepWaiting());
}

void ScoreSubmission::Begin(ScoreSubmission submission) {
    TournamentMatch3Results::SubmittingScore = true;
    ms_running = OffNodeCoroutine::Instance()->StartRoutine(Run(std::move(submission)));
}

void ScoreSubmission::Abandon() {
    ms_running.Stop();
    TournamentMatch3Results::SubmittingScore = false;
}

Routine ScoreSubmission::Run(ScoreSubmission submission) {
    co_yield TournamentUIManager::QueueLoadingStatic("SubmitScore");
    const Leaderboard& cup = *submission.cup;
    BrixoOstrelManager& backend = *BrixoOstrelManager::Instance();
    const auto reply = std::make_shared<GetTournamentStatusOutput>();
    const bool isFirst = cup.Status == LeaderboardStatus::Available;
    const std::string version = TournamentUIManager::BundleVersion();
    if (isFirst) {
        const bool isTutorial = TutorialServices::Get().ShouldEnterFtueTournament();
        co_yield backend.JoinTournament(version, cup.TournamentID, submission.entry, isTutorial, submission.event, reply);
    } else {
        co_yield backend.PostTournamentScore(version, cup.TournamentID, cup.BucketID, cup.LevelIndex, submission.entry,
                                             submission.event, reply);
    }
    TournamentMatch3Results::SubmittingScore = false;
    const bool isAnswered = reply->m_requestOutcome.IsSuccess() && reply->m_leaderboard;
    const bool isAccepted = isAnswered && reply->FailureReason.empty();
    if (isAccepted && isFirst) {
        TournamentMatch3Results::OnTournamentEnter.Raise();
        TournamentReports::SendJoinTournamentAnalytic(*reply->m_leaderboard);
    }
    TournamentUIManager::BlueShellTimer = isAccepted && !reply->m_leaderboard->FTUE ? kCatchUpDelay : 0;
    if (isAccepted)
        Count(*reply->m_leaderboard, submission);
    else
        TournamentUIManager::PendingRefund = {reply->FailureReason, std::move(submission.refundable)};
    TournamentUIManager::SetupStatic(isAnswered ? reply->m_leaderboard : nullptr);
    if (isAccepted)
        TournamentMatch3Results::OnScoreSubmitted.Raise(submission.entry.Score);
}

} // namespace game
