// Marks and popups that tell of cups elsewhere in the menu.
#include "backend/NetUtil.h"
#include "backend/OstrelSettings.h"
#include "dance/DanceProgressManager.h"
#include "framework/GeneralHelpers.h"
#include "framework/TimeUtil.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "tournaments/TournamentScreen.h"
#include "tournaments/TournamentTicketsManager.h"
#include "tournaments/TournamentUIManager.h"
#include "tournaments/leaderboards/TournamentLeaderboard.h"
#include "ui/SimplePopupCreator.h"

namespace game {

using engine::Bind;

namespace {

// Somebody has passed the player since the last look.
bool HasDropped(const Leaderboard& cup, const PlayerProfile& profile) {
    // Positions count from zero at the top, so a larger number is a worse place. A player
    // remembered at 2 and now found at 4 has dropped; one remembered at 4 and now at 2 has not. A
    // player whose row is gone counts as standing behind the whole table: remembered at 2 among 10
    // rows, the test is 2 < 10.
    const TournamentCachedData& cache = profile.TournamentCache;
    const auto seen = cache.Players.find(profile.OstrelID);
    // A remembered place means something just within the bucket it was seen in, so another bucket
    // ends the comparison. This check also has to come before the last line, which reads through
    // the iterator and the list of players.
    if (cup.Status != LeaderboardStatus::Entered || cache.LastSeenBucket != cup.BucketID || seen == cache.Players.end() ||
        !cup.Players)
        return false;
    const int own = cup.FindPosition(profile.OstrelID);
    return seen->second.Pos < (own < 0 ? cup.GetPlayerCount() : own);
}

// Nothing waits for a player who can't get there.
bool CanReachCups() {
    return !OstrelSettings::Get().URL.empty() && NetUtil::IsConnectedToNetwork();
}

} // namespace

// ---- Marks on the menu's button

bool TournamentUIManager::ShouldShowTicketExlaim() const {
    // Four things must hold together: a profile, a rank above Apprentice, a ticket in hand, and a
    // last visit at least the cooldown ago. A missing rank manager counts as having no rank.
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const DanceProgressManager* const ranks = DanceProgressManager::Instance();
    const RankSettings::Rank* const rank = ranks ? ranks->GetCurrentRank() : nullptr;
    return profile && rank && rank->RankType > RankSettings::RankType::Apprentice && TournamentTicketsManager::HasTickets() &&
           float(TimeUtil::GetUnixTimestampNow() - profile->PreviousTimeTournamentVisit) >= m_ticketExclaimCooldown;
}

void TournamentUIManager::UpdateMarks() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // While the cups are on screen, or can't be reached, both marks go out instead of keeping
    // their last state.
    if (m_visible || !profile || !CanReachCups())
        return HideMarks();
    const bool isInvited = AreTournamentsUnlocked() && !profile->VisitedTournaments;
    const bool isNew = isInvited || GetLeaderboardStatus() == LeaderboardStatus::Finished || ShouldShowTicketExlaim();
    // The two marks exclude each other and news wins: a lost place is looked for just when there
    // is no invitation, finished cup or ticket to tell of.
    const bool hasDropped = !isNew && ms_leaderboard && HasDropped(*ms_leaderboard, *profile);
    GeneralHelpers::Enable(m_bottomBarExclaim.Get(), isNew);
    GeneralHelpers::Enable(m_bottomBarDownerExclaim.Get(), hasDropped);
    if (m_screen && (isNew || hasDropped))
        m_screen->GetTable()->ExpectLook(true);
}

void TournamentUIManager::ShowTicketMark() {
    const bool canReach = CanReachCups();
    // The exchange stores the new state while comparing it with the old, so a lost or regained
    // connection leads to one update and not to one on each call. The second condition covers a
    // cooldown that runs out while the connection stays as it was; a mark already lit makes that
    // check stop early.
    const bool hasLineChanged = std::exchange(m_couldReachCups, canReach) != canReach;
    if (hasLineChanged || (canReach && !GeneralHelpers::IsEnabled(m_bottomBarExclaim.Get()) && ShouldShowTicketExlaim()))
        UpdateMarks();
}

void TournamentUIManager::HideMarks() {
    GeneralHelpers::Enable(m_bottomBarExclaim.Get(), false);
    GeneralHelpers::Enable(m_bottomBarDownerExclaim.Get(), false);
}

// ---- Popups

void TournamentUIManager::ShowPopup(const engine::Asset<engine::Template>& popup) const {
    // Without a popup manager or an asset the call does nothing.
    if (PopupManager* const popups = PopupManager::Instance(); popups && popup)
        popup->Instantiate(popups->GetPopupsContainer()).SetActive(true);
}

void TournamentUIManager::GoToTournament() {
    if (MenuController* const menu = MenuController::Instance())
        menu->LerpToScreen(MenuScreenType::Tournament);
}

void TournamentUIManager::MaybeTriggerTournamentPopup() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // The invitation needs a player who may enter but has never visited, no cup at hand, and more
    // than the set delay since the last "later". If one of these fails, control goes on to the
    // notice about a finished cup, provided a leaderboard is there.
    if (profile && CanReachCups() && AreTournamentsUnlocked() && !profile->VisitedTournaments &&
        GetLeaderboardStatus() == LeaderboardStatus::Unavailable &&
        TimeUtil::GetUnixTimestampNow() - profile->TournamentLaterButtonPressTime > m_delayBeforeShowingPopupUnlocked) {
        ShowTournamentsUnlockedPopup();
        // The mark is lit along with the popup, without waiting for the next UpdateMarks.
        GeneralHelpers::Enable(m_bottomBarExclaim.Get(), true);
    } else if (ms_leaderboard) {
        MaybeTriggerTournamentOverPopup();
    }
}

void TournamentUIManager::ShowTournamentsUnlockedPopup() {
    SimplePopupCreator popup;
    popup.SetupPopup("<TOURNAMENT>", "<TUTORIAL_TOURNAMENT>", engine::Asset<engine::Sprite>("menu_tournament"));
    popup.AddButtons({{"<TOURNAMENT_PREVIEW_GO_BUTTON>", true, Bind<&TournamentUIManager::GoToTournament>(this)},
                      {"<TOURNAMENT_PREVIEW_LATER_BUTTON>", true, Bind<&TournamentUIManager::DelayShowingUnlockPopup>(this)}});
    // Closing the popup counts as pressing "later", so both ways out start the same delay.
    popup.SetPlayerClosedCallback(Bind<&TournamentUIManager::DelayShowingUnlockPopup>(this));
    popup.CreatePopup();
}

void TournamentUIManager::DelayShowingUnlockPopup() {
    // This time is what MaybeTriggerTournamentPopup measures its delay from.
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile())
        profile->TournamentLaterButtonPressTime = TimeUtil::GetUnixTimestampNow();
    PlayerManager::SavePlayerProfile();
}

void TournamentUIManager::MaybeTriggerTournamentOverPopup() {
    // The order of the conditions matters: the exchange records the cup as announced, so it must
    // run last, when the cup is finished and the screen is not open. With A recorded and B
    // finished, the first call stores B and shows the popup; the next finds B and returns. The
    // caller has checked that ms_leaderboard is set.
    if (m_visible || GetLeaderboardStatus() != LeaderboardStatus::Finished ||
        std::exchange(ms_lastTournamentCompletePopupTournamentID, ms_leaderboard->TournamentID) == ms_leaderboard->TournamentID)
        return;
    SimplePopupCreator popup;
    popup.SetupPopupForType("<TOURNAMENT>", "<TOURNAMENT_OVER>", {}, SimplePopupCreator::PopupType::JustText);
    popup.AddButtons({{"<GO_BUTTON>", true, Bind<&TournamentUIManager::GoToTournament>(this)}});
    popup.CreatePopup();
}

} // namespace game
