/*
 * Holds the record of the present cup and keeps it in step with the backend, the profile and the
 * page. Refresh starts AskForStatus, which may go on to AskForReward; their answers end in Setup,
 * which replaces ms_leaderboard and brings tickets, page and marks in line with it. EachFrame
 * hands out what is pending first, then counts timers, updates the page and lets NeedsAutoRefresh
 * decide on the next question. While IsLoading is true, neither Refresh nor the automatic check
 * starts one. The record is static and may outlast the menu, so WhenStarted decides whether to use
 * it again.
 */
#include "tournaments/TournamentUIManager.h"

#include "backend/BrixoOstrelManager.h"
#include "backend/NetUtil.h"
#include "dance/AnimControlMain.h"
#include "dance/DanceProgressManager.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "fashion/WardrobeMenu.h"
#include "framework/BundleFiles.h"
#include "framework/CoroutineUtils.h"
#include "framework/InstantMessageSystem.h"
#include "framework/TimeUtil.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "shop/InGameRecommendationManager.h"
#include "tournaments/ScoreSubmission.h"
#include "tournaments/TournamentScreen.h"
#include "tournaments/TournamentTicketsManager.h"
#include "tournaments/leaderboards/TournamentLeaderboard.h"
#include "ui/DevTools.h"
#include "ui/PopupManager.h"

#include <algorithm>

namespace game {

using namespace std::chrono_literals;
using engine::Bind;
using engine::NextFrame;
using engine::Routine;

namespace {

constexpr float kShortestRefreshDelay = 5, kLongestRefreshDelay = 30; // seconds
constexpr auto kShortestAge = 5s; // of an answer before the next question, should the backend's clock lag behind
constexpr auto kOldWithoutPlan = 10s;
constexpr auto kOldWithoutNetwork = 30s; // the page says that it will try again
constexpr auto kOldOnEnter = 5min;
constexpr auto kOldInBackground = 20min;
constexpr double kFirstLook = 2; // seconds at the table before an offer covers it

bool HasProgress() {
    return DiaryManager::ProgressTracker() && DiaryManager::ProgressTracker()->Initialised();
}

bool CanPlay(const Leaderboard& cup) {
    return cup.Status == LeaderboardStatus::Available || cup.Status == LeaderboardStatus::Entered;
}

// As far as the phone knows. The reward is still to come.
bool IsOver(const Leaderboard& cup) {
    // An entered cup is over once its record is older than the time it had left: with 3600 seconds
    // remaining, an age of 3700 is enough. A finished cup counts as long as its reward is missing,
    // so a failed question for the reward can be put again.
    return (cup.Status == LeaderboardStatus::Entered && cup.Age() > std::chrono::seconds(cup.TimeRemaining)) ||
           (cup.Status == LeaderboardStatus::Finished && !cup.Reward);
}

// Also while nobody looks at the page: the player is in a cup, or would be.
bool HasToAsk() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return (profile && profile->TournamentCache.InTournament) || ScoreSubmission::IsWaiting();
}

} // namespace

void TournamentUIManager::Describe(engine::Describer<TournamentUIManager>& type) {
    using Self = TournamentUIManager;
    type.Base<Component>()
        .Field<&Self::m_screen>("m_screen")
        .Field<&Self::m_bottomBarExclaim>("m_bottomBarExclaim")
        .Field<&Self::m_bottomBarDownerExclaim>("m_bottomBarDownerExclaim")
        .Field<&Self::m_infoPopup>("m_infoPopup")
        .Field<&Self::m_tournamentPreviewPopup>("m_tournamentPreviewPopup")
        .Field<&Self::m_ticketExclaimCooldown>("m_ticketExclaimCooldown")
        .Field<&Self::m_delayBeforeShowingPopupUnlocked>("m_delayBeforeShowingPopupUnlocked")
        .Action("OnEnterScreen", &Self::OnEnterScreen)
        .Action("OnLeaveScreen", &Self::OnLeaveScreen)
        .Action("BumpToRefresh", &Self::BumpToRefresh)
        .Action("OnEnterButton", &Self::OnEnterButton)
        .Action("GoToTournament", &Self::GoToTournament)
        .Action("ShowInfoPopup", &Self::ShowInfoPopup)
        .Action("ShowLockedPopup", &Self::ShowLockedPopup)
        .Action("HideMarks", &Self::HideMarks);
}

// ---- The present cup

LeaderboardStatus TournamentUIManager::GetLeaderboardStatus() {
    return ms_leaderboard ? ms_leaderboard->Status : LeaderboardStatus::Unavailable;
}
std::string TournamentUIManager::BucketId() {
    return ms_leaderboard ? ms_leaderboard->BucketID : std::string();
}
bool TournamentUIManager::IsFtueLeaderboards() {
    return ms_leaderboard && ms_leaderboard->FTUE;
}
// The pointer leads into the present record, so it must not be kept across a Setup, which may
// release that record.
const std::vector<LeaderboardEntry>* TournamentUIManager::GetLeaderboardEntries() {
    return ms_leaderboard && ms_leaderboard->Players ? &*ms_leaderboard->Players : nullptr;
}
int64_t TournamentUIManager::GetCooldownRemainingTime() {
    return ms_leaderboard ? ms_leaderboard->GetSecondsUntil(ms_leaderboard->CooldownEndTime()) : 0;
}
int64_t TournamentUIManager::GetTournamentDuration() {
    return ms_leaderboard ? ms_leaderboard->GetSecondsUntil(ms_leaderboard->EndTime()) : 0;
}

int TournamentUIManager::FindOwnPosition() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile && ms_leaderboard ? ms_leaderboard->FindPosition(profile->OstrelID) : -1;
}

// Also false while the diary's progress is still loading, so false doesn't prove that the rank is
// missing. AskForStatus waits for the progress before it relies on this.
bool TournamentUIManager::AreTournamentsUnlocked() {
    const DanceProgressManager* const ranks = DanceProgressManager::Instance();
    return HasProgress() && ranks && ranks->IsProperRank(RankSettings::RankType::Rookie);
}

std::string TournamentUIManager::BundleVersion() {
    return GetCurrentBundleVersion("Economy");
}

// ---- The menu comes up

void TournamentUIManager::WhenCreated() {
    ms_instance = this;
    if (m_screen)
        m_screen->Prepare(*this);
    InstantMessageSystem::AddListener(PlayerManager::OSTREL_ID_AVAILABLE, Bind<&TournamentUIManager::OnPlayerKnown>(this));
}

void TournamentUIManager::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(PlayerManager::OSTREL_ID_AVAILABLE, Bind<&TournamentUIManager::OnPlayerKnown>(this));
}

// Nothing could be asked before the backend knew the player.
bool TournamentUIManager::OnPlayerKnown() {
    // After a change of player ms_leaderboard is null, so NeedsAutoRefresh finds the need for a
    // question by itself. Otherwise a record that says unavailable may just come from the time
    // when the player was unknown, and it is asked for again.
    if (ForgetOthersCup())
        UpdateMarks();
    else if (ms_leaderboard && ms_leaderboard->Status == LeaderboardStatus::Unavailable && (m_visible || HasToAsk()))
        Refresh();
    return true;
}

// Who signs in may go on with another save. Its cup is asked for anew; nothing of the one before may end in it.
bool TournamentUIManager::ForgetOthersCup() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const std::string present = profile ? profile->OstrelID : "";
    // The new ID is stored at once, so a second call for the same player returns false. Going from
    // no ID to A drops nothing, since nobody else was there before; going from A to B drops the
    // cup and what belongs to it.
    const std::string before = std::exchange(ms_ostrelID, present);
    if (before.empty() || before == present)
        return false;
    // The routines go first: one that still waits for the backend could otherwise call Setup with
    // the other player's cup after the fields are cleared. A stopped routine can't tidy up after
    // itself either, so the spinner, m_otherLoading and the loading panel are reset here. Left
    // raised, they would make IsLoading block later questions.
    StopAllRoutines();
    PopupManager::ShowSpinner(false); // nobody waits behind it any more
    ScoreSubmission::Abandon();
    ms_leaderboard = ms_loadedStatic = nullptr;
    ms_lastTournamentCompletePopupTournamentID.clear();
    BlueShellTimer = 0;
    m_otherLoading = false;
    if (m_screen)
        m_screen->HideLoading();
    return true;
}

void TournamentUIManager::WhenStarted() {
    m_randomRefreshDelay = engine::RandomRange(kShortestRefreshDelay, kLongestRefreshDelay);
    m_started = true;
    ForgetOthersCup();
    // Taken out first, so that ms_leaderboard is null while a question runs and the old cup
    // doesn't pass for the present one.
    const std::shared_ptr<Leaderboard> previous = std::exchange(ms_leaderboard, nullptr);
    const bool wasIn =
        previous && (previous->Status == LeaderboardStatus::Entered || previous->Status == LeaderboardStatus::Finished);
    // A record that SetupStatic has left comes first. The previous one is used again without a
    // question if the player was in that cup, the page isn't open and no score is waiting. In the
    // other cases where HasToAsk is true, the backend is asked.
    if (ms_loadedStatic)
        Setup(std::exchange(ms_loadedStatic, nullptr));
    else if (HasToAsk() && wasIn && !m_visible && !ScoreSubmission::IsWaiting())
        Setup(previous);
    else if (HasToAsk())
        Refresh();
    else
        UpdateMarks();
}

// ---- How the cup stands

void TournamentUIManager::Refresh() {
    if (IsLoading())
        return;
    ShowLoading("Setup()", false);
    StartRoutine(AskForStatus());
}

// The player wants to try again: what is being asked may still be answered.
void TournamentUIManager::BumpToRefresh() {
    if (m_screen && m_screen->IsLoading())
        ShowLoading("an answer that is slow", false);
    else
        Refresh();
}

Routine TournamentUIManager::AskForStatus() {
    while (!HasProgress())
        co_yield NextFrame();
    if (AreTournamentsUnlocked())
        co_yield MeetBackend();
    // Checked again after the wait, since the sync may have brought another rank, or no ID at all.
    // Setup(nullptr) still gives the page an answer to show.
    if (!AreTournamentsUnlocked() || !PlayerManager::Instance()->HaveOstrelID()) {
        Setup(nullptr);
        co_return;
    }
    // A cup that is over by the phone's reckoning skips the status and goes straight to the
    // reward. With a score still waiting the status is asked first, because that way leads through
    // ScoreSubmission::Settle.
    if (ms_leaderboard && IsOver(*ms_leaderboard) && !ScoreSubmission::IsWaiting()) {
        co_yield AskForReward(true);
        co_return;
    }
    const auto reply = std::make_shared<GetTournamentStatusOutput>();
    co_yield BrixoOstrelManager::Instance()->GetTournamentStatus(BundleVersion(), reply);
    if (reply->m_requestOutcome.IsSuccess() && reply->m_leaderboard)
        co_yield ScoreSubmission::Settle(reply);
    // Tested anew because Settle is given the reply itself and may have changed it while this
    // routine waited.
    if (!reply->m_requestOutcome.IsSuccess() || !reply->m_leaderboard) {
        Setup(nullptr);
    } else if (reply->m_leaderboard->Status == LeaderboardStatus::Finished && !reply->m_leaderboard->Reward) {
        // AskForReward takes its cup from ms_leaderboard and falls back on it, so the new record
        // has to be in place before the call.
        ms_leaderboard = reply->m_leaderboard;
        co_yield AskForReward(false);
    } else {
        Setup(reply->m_leaderboard);
    }
}

// After a start without a network it doesn't know the player yet.
Routine TournamentUIManager::MeetBackend() {
    PlayerManager& player = *PlayerManager::Instance();
    if (player.HaveOstrelID())
        co_return;
    if (NetUtil::IsConnectedToNetwork() && !player.IsCloudSaveInProgressOrPending())
        player.CloudSync(false);
    co_yield NextFrame(); // it begins late in a frame, or not at all
    while (BrixoOstrelManager::Instance()->IsCloudLoadingOrSaving())
        co_yield NextFrame();
}

Routine TournamentUIManager::AskForReward(bool statusIsKnown) {
    // Held by the routine because ms_leaderboard may be replaced while it waits. It must not be
    // null, which both calls in AskForStatus make sure of.
    const std::shared_ptr<Leaderboard> cup = ms_leaderboard;
    // What the reward depends on has to be there first.
    co_yield BrixoOstrelManager::Instance()->FlushToServer(std::make_shared<BrixoOstrelManager::FlushTransactionLogResult>());
    const auto reply = std::make_shared<GetTournamentStatusOutput>();
    co_yield BrixoOstrelManager::Instance()->GetTournamentReward(BundleVersion(), reply);
    if (reply->m_requestOutcome.IsSuccess() && reply->m_leaderboard) {
        Setup(reply->m_leaderboard);
        co_return;
    }
    // True when the phone itself judged the cup to be over, so the record may still say Entered.
    // It becomes a finished one without a reward, and the next visit to the page asks again. With
    // false the record has just come from the backend as Finished and stays as it is.
    if (statusIsKnown) { // it is over, whatever the line does
        cup->Status = LeaderboardStatus::Finished;
        cup->Timestamp = {};
        cup->TimeRemaining = cup->CooldownTime = 0;
    }
    Setup(cup);
}

void TournamentUIManager::Setup(std::shared_ptr<Leaderboard> leaderboard) {
    if (leaderboard && CanPlay(*leaderboard) && !leaderboard->Definition)
        leaderboard = nullptr; // there is no level without it: it got lost on its way
    // Has to be read before the move below. After that ms_leaderboard isn't null, as an empty
    // record takes the place of none, and this flag alone tells the page the difference.
    const bool isKnown = bool(leaderboard);
    ms_leaderboard = leaderboard ? std::move(leaderboard) : std::make_shared<Leaderboard>();
    const Leaderboard& cup = *ms_leaderboard;
    // An unavailable cup without a time has nothing to remember, so the cached values stay.
    // Written over, InTournament could be lost to a failed question, and HasToAsk would no longer
    // ask in the background.
    if (cup.Status != LeaderboardStatus::Unavailable || cup.TimeRemaining != 0)
        RememberTimes();
    TournamentTicketsManager* const tickets = TournamentTicketsManager::Instance();
    if (tickets)
        CanPlay(cup) ? tickets->StartManager() : tickets->StopManager();
    if (m_screen) {
        m_screen->GetTable()->Clear();
        if (cup.Status == LeaderboardStatus::Unavailable)
            m_screen->ShowUnavailable(cup, isKnown);
        else if (cup.Status == LeaderboardStatus::Available)
            m_screen->ShowAvailable(ms_leaderboard);
        else
            StartRoutine(SpawnPlayers(ms_leaderboard));
        // A finished cup is left out because SpawnPlayers begins its ceremony, which needs the
        // curtain.
        if (cup.Status != LeaderboardStatus::Finished)
            m_screen->EnableTournamentCurtain(false);
        m_screen->UpdateObjectives(cup);
        m_screen->SetCountdownTimerText(cup, m_randomRefreshDelay);
        if (cup.Status != LeaderboardStatus::Unavailable)
            m_screen->SetEnterButtonText(cup, GetCooldownRemainingTime());
    }
    UpdateMarks();
    if (DiaryManager::IsInState(DiaryManager::EDiaryManagerState::ReadyToPlayLevel) && !PopupManager::IsAnyOpen())
        MaybeTriggerTournamentOverPopup();
    if (m_visible)
        CountVisit();
}

// The loading panel stays until all names are there.
Routine TournamentUIManager::SpawnPlayers(std::shared_ptr<Leaderboard> cup) {
    if (!m_screen->IsLoading())
        ShowLoading("Players", false);
    co_yield m_screen->GetTable()->GetPlayers(cup, m_screen->GetWinnerRow().Get());
    // Compares the records themselves, not their IDs: a newer answer about the same cup also
    // counts as another record and brings its own update of the page.
    if (ms_leaderboard != cup)
        co_return; // another record has come
    m_screen->ShowTable(*cup);
    m_screen->GetTable()->ExpectLook(true);
    if (cup->Status == LeaderboardStatus::Finished) {
        m_screen->BeginCeremony();
        m_screen->SetupFinishedUI(m_visible);
    } else {
        m_screen->ResetCeremonyUI();
    }
}

// For notices while the game is closed, and for the next start.
void TournamentUIManager::RememberTimes() const {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    TournamentCachedData& cache = profile->TournamentCache;
    const Leaderboard& cup = *ms_leaderboard;
    const bool isIn = !cup.BucketID.empty();
    // Setup comes here with answers that often repeat the last one, so the profile is saved only
    // on a change.
    if (cache.InTournament == isIn && cache.Timestamp == cup.Timestamp.GetUtc() && cache.CooldownTime == cup.CooldownTime &&
        cache.TimeRemaining == cup.TimeRemaining)
        return;
    cache.InTournament = isIn;
    cache.Timestamp = cup.Timestamp.GetUtc();
    cache.CooldownTime = cup.CooldownTime;
    cache.TimeRemaining = cup.TimeRemaining;
    PlayerManager::SavePlayerProfile();
}

void TournamentUIManager::CountVisit() const {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    profile->PreviousTimeTournamentVisit = TimeUtil::GetUnixTimestampNow();
    profile->VisitedTournaments |= AreTournamentsUnlocked();
    PlayerManager::SavePlayerProfile();
}

// Those who look at it wait a little, each a different time.
bool TournamentUIManager::HasEnded(const Leaderboard& cup) const {
    // While the page is open, the end has to lie further back than the random delay: with 12
    // seconds drawn, -5 isn't below -12 and the page waits, but -13 is. Unseen, anything below
    // zero will do. The age keeps a fresh answer from being questioned at once, even if it says
    // that the cup has ended.
    return cup.Age() > kShortestAge && float(cup.GetSecondsUntil(cup.EndTime())) < (m_visible ? -m_randomRefreshDelay : 0);
}

// More than a question: it also refills the tickets when a cup has ended. OnEnterScreen passes
// true for onEnter, which allows refreshes by age that EachFrame, passing false, must not start.
bool TournamentUIManager::NeedsAutoRefresh(bool onEnter) {
    if (IsLoading() || DevTools::IsActive())
        return false;
    if (!ms_leaderboard)
        return m_visible || HasToAsk();
    const Leaderboard& cup = *ms_leaderboard;
    if (cup.DevTimeOffset > 0)
        return true;
    const bool hasEnded = HasEnded(cup);
    const bool isPlanned = cup.Status != LeaderboardStatus::Unavailable || cup.TimeRemaining != 0;
    // This may run in many frames before a new record arrives, so m_endedCup makes the refill
    // happen once per cup.
    if (hasEnded && isPlanned && m_endedCup != cup.TournamentID) {
        m_endedCup = cup.TournamentID;
        if (TournamentTicketsManager* const tickets = TournamentTicketsManager::Instance())
            tickets->RefreshTicketsOnNewTournamentFinish();
    }
    switch (cup.Status) {
    case LeaderboardStatus::Unavailable:
        // Without a plan there is no end to wait for, so the age of the record decides: more than
        // 10 seconds on entering, or more than 30 while the page is offline.
        if (!isPlanned)
            return (onEnter && cup.Age() > kOldWithoutPlan) ||
                   ((m_visible || HasToAsk()) && m_screen && m_screen->IsOffline() && cup.Age() > kOldWithoutNetwork);
        return (hasEnded && m_visible) || (onEnter && cup.Age() > kOldOnEnter);
    case LeaderboardStatus::Available:
        return m_visible && (hasEnded || cup.DanceStarRankID != BrixoOstrelManager::Instance()->TournamentDanceStarRankID());
    case LeaderboardStatus::Entered:
        // Being in a cup matters unseen as well, so its end is noticed with the page closed, and
        // an old record is renewed after 20 minutes.
        return hasEnded || (onEnter && cup.Age() > kOldOnEnter) || (!m_visible && cup.Age() > kOldInBackground);
    case LeaderboardStatus::Finished:
        // With its reward there, a finished cup is settled and isn't asked about again from here.
        // Without it, the question waits for the next visit.
        return onEnter && !cup.Reward;
    }
    return false;
}

// ---- One question at a time

bool TournamentUIManager::IsLoading() const {
    return m_otherLoading || ScoreSubmission::SubmittingScore() || (m_screen && m_screen->IsLoading());
}

void TournamentUIManager::ShowLoading(const std::string& reason, bool fullPanel) {
    engine::Log("Cups wait for: " + reason);
    if (!m_screen)
        return;
    const LeaderboardStatus status = GetLeaderboardStatus();
    m_screen->ShowLoading(fullPanel, status == LeaderboardStatus::Entered || status == LeaderboardStatus::Finished);
}

Routine TournamentUIManager::QueueLoading(std::string reason, bool fullPanel) {
    // No frame passes between the end of the wait and ShowLoading, so no other question can take
    // the turn in between.
    while (IsLoading())
        co_yield NextFrame();
    ShowLoading(reason, fullPanel);
}

void TournamentUIManager::SetupStatic(std::shared_ptr<Leaderboard> leaderboard) {
    // May be called while there is no menu, or before it has started. The record is then parked
    // for WhenStarted, where a null one counts as none.
    if (!Instance() || !Instance()->m_started) {
        ms_loadedStatic = std::move(leaderboard);
        return;
    }
    const bool isKnown = bool(leaderboard);
    Instance()->Setup(std::move(leaderboard));
    if (!isKnown)
        Instance()->Refresh();
}

// ---- While the menu is there

bool TournamentUIManager::IsInFront() const {
    return m_visible && !PopupManager::IsSceneCovered();
}

void TournamentUIManager::EachFrame() {
    if (m_screen) {
        if (ScoreSubmission::SubmittingScore() && !m_screen->IsLoading())
            ShowLoading("SubmitScore", false);
        m_screen->ShowLoadingClock(!PopupManager::IsShowingSpinner());
        m_screen->UpdateLoading();
    }
    const bool isInFront = IsInFront();
    // Goes before the rest: in a frame that hands something out, the timer, the texts and the
    // automatic question are skipped.
    if (isInFront && GiveWhatIsPending())
        return;
    if (isInFront && !IsLoading())
        CountBlueShellTimer();
    if (IsLoading())
        return;
    if (m_visible && m_screen && ms_leaderboard)
        UpdateScreen();
    else if (!m_visible)
        ShowTicketMark();
    if (NeedsAutoRefresh(false))
        Refresh();
}

void TournamentUIManager::UpdateScreen() {
    const Leaderboard& cup = *ms_leaderboard;
    const int64_t now = TimeUtil::GetUnixTimestampNow();
    // Compares and stores in one step, so the texts are rebuilt when the second changes and not in
    // each frame. The ceremony below moves with the frame time and stays outside this test.
    if (std::exchange(m_shownSecond, now) != now) { // texts tell seconds at most
        if (cup.Status == LeaderboardStatus::Unavailable) {
            if (cup.TimeRemaining > 0)
                m_screen->SetUnavailableTimerText(cup, false);
        } else {
            m_screen->SetCountdownTimerText(cup, m_randomRefreshDelay);
            m_screen->SetEnterButtonText(cup, GetCooldownRemainingTime());
        }
    }
    if (cup.Status == LeaderboardStatus::Finished)
        m_screen->UpdateCeremony(float(engine::Clock::GetDeltaTime()));
}

// What a level has brought, or what became of its score. One thing at a time.
bool TournamentUIManager::GiveWhatIsPending() {
    using State = TournamentScreen::TournamentFinishedState;
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return false;
    TournamentCachedData& cache = profile->TournamentCache;
    const State state = m_screen ? m_screen->GetFinishedState() : State::NotFinished;
    // Held back while the curtain or the winner is shown, so that a reward doesn't break into the
    // ceremony.
    if (cache.LevelReward && (state == State::NotFinished || state == State::Leaderboard)) {
        // The exchange empties the cached reward before the routine is made, so the next frame
        // can't give it twice.
        StartRoutine(GiveReward(*std::exchange(cache.LevelReward, std::nullopt), TransactionType::TournamentMatch3Reward,
                                TransactionEnvironment::Tournament));
        return true;
    }
    if (!cache.Score || cache.Score->State == ScoreState::Waiting)
        return false;
    ShowRefundPopup();
    return true;
}

void TournamentUIManager::CountBlueShellTimer() {
    if (BlueShellTimer <= 0)
        return;
    // With 0.01 seconds left and a frame of 0.016, the timer ends at -0.006 and the offer starts.
    // In the following frames the guard above returns, so it starts once.
    BlueShellTimer = ms_leaderboard ? BlueShellTimer - float(engine::Clock::GetDeltaTime()) : 0;
    if (BlueShellTimer <= 0 && !IsFtueLeaderboards())
        StartRoutine(OfferToCatchUp());
}

Routine TournamentUIManager::OfferToCatchUp() {
    co_yield engine::Seconds(kFirstLook);
    // Tested after the pause, as the player may have left the page or opened a popup meanwhile.
    if (InGameRecommendationManager* const offers = InGameRecommendationManager::Instance(); offers && IsInFront())
        offers->TryShowAfterTournamentRecommendation();
}

void TournamentUIManager::OnEnterScreen() {
    m_visible = true;
    if (!m_started)
        return;
    if (m_screen && !IsLoading()) {
        // The reset comes before the finished page is set up, or it would undo it. While something
        // loads both are left out, and SpawnPlayers sets up the ceremony once the names are there.
        m_screen->ResetCeremonyUI();
        if (GetLeaderboardStatus() == LeaderboardStatus::Finished)
            m_screen->SetupFinishedUI(true);
    }
    CountVisit();
    UpdateMarks();
    if (NeedsAutoRefresh(true))
        Refresh();
}

void TournamentUIManager::OnLeaveScreen() {
    m_visible = false;
    BlueShellTimer = 0;
    if (!m_started || !m_screen)
        return;
    m_screen->GetTable()->SelectLeaderboardEntry({}, false, false);
    m_screen->EnableTournamentCurtain(false);
    UpdateMarks();
    StartRoutine(SendDancersHome());
}

Routine TournamentUIManager::SendDancersHome() {
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->LoadDance(DanceType::Any, AnimControlMain::DancePriority_Tournament);
    // The instance is fetched anew in each round because it may vanish while the routine waits.
    // m_visible is read after the wait too: a player who has come back to the page must not find
    // the characters sent to the menu.
    while (AnimControlMain::Instance() && AnimControlMain::Instance()->LoadingDance())
        co_yield NextFrame();
    if (AnimControlMain* const dancers = AnimControlMain::Instance(); dancers && !m_visible) {
        dancers->SetCharactersToMenu();
        if (!WardrobeMenu::Get().IsLeavingWardrobe())
            dancers->WardrobeAnimationStart();
    }
}

void TournamentUIManager::StrikePose() {
    // Runs on another object, so StopAllRoutines in ForgetOthersCup doesn't reach it.
    if (m_screen)
        OffNodeCoroutine::Instance()->StartRoutine(m_screen->GoToTournamentPose());
}

} // namespace game
