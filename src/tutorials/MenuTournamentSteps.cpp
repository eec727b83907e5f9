// Steps on the menu's page for cups.
#include "backend/NetUtil.h"
#include "engine/canvas/Button.h"
#include "tournaments/TournamentMatch3Results.h"
#include "tournaments/TournamentScreen.h"
#include "tournaments/TournamentUIManager.h"
#include "tournaments/leaderboards/TournamentLeaderboard.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/MenuAdaptiveContent.h"
#include "ui/SimplePopupCreator.h"

namespace game {

using engine::Bind;
using Self = MenuAdaptiveContent;

namespace {

// Null when the manager, the screen or the button is missing, and also when the button is hidden,
// so callers need a single test for all of these.
engine::Button* GetEnterButton() {
    const TournamentUIManager* const cups = TournamentUIManager::Instance();
    const engine::Ref<TournamentScreen> screen = cups ? cups->GetScreen() : nullptr;
    engine::Button* const button = screen ? screen->GetEnterButton().Get() : nullptr;
    return button && button->GetObject().IsActiveInHierarchy() ? button : nullptr;
}

} // namespace

void MenuAdaptiveContent::TriggerAndWaitForTournamentSetup() {
    if (!NetUtil::IsConnectedToNetwork() || !TournamentUIManager::Instance())
        return SkipFtue(false);
    // Waits only if the leaderboards are unavailable now; in any other state the step goes
    // straight on.
    m_waitForLeaderboards = TournamentUIManager::GetLeaderboardStatus() == LeaderboardStatus::Unavailable;
}

bool MenuAdaptiveContent::IsTournamentLoading() {
    const TournamentUIManager* const cups = TournamentUIManager::Instance();
    // Once this turns false it stays so until TriggerAndWaitForTournamentSetup sets it again. The
    // wait also ends when loading stops with the leaderboards still unavailable, so a failed load
    // doesn't hold up the tutorial.
    m_waitForLeaderboards = m_waitForLeaderboards && cups && cups->IsLoading() &&
                            TournamentUIManager::GetLeaderboardStatus() == LeaderboardStatus::Unavailable;
    return m_waitForLeaderboards;
}

void MenuAdaptiveContent::SkipIfTournamentNotOnCooldown() {
    // Zero or less means that no cooldown is left, and so there is nothing for the step to
    // explain.
    if (TournamentUIManager::GetCooldownRemainingTime() <= 0)
        SkipFtue(false);
}

void MenuAdaptiveContent::AddStateChangeToTournamentEnterButton() {
    m_buttonOverride = GetEnterButton();
    // Without a button to press the step counts as finished, whereas OverrideTournamentEnterButton
    // skips in the same case.
    if (!m_buttonOverride)
        return FinishState();
    // The step only adds a listener: what the button already does on a click stays in place.
    m_buttonOverride->OnClick().Add(Bind<&Self::FinishState>(this));
}

void MenuAdaptiveContent::OverrideTournamentEnterButton() {
    engine::Button* const button = GetEnterButton();
    if (!button)
        return SkipFtue(false);
    ReplaceClickEvent(*button, Bind<&Self::FinishState>(this));
}

void MenuAdaptiveContent::OverrideTournamentDanceDisplayButtons() {
    FtueHelper* const helper = GetHelper();
    // The helper picks the button and ties it to the end of the step; null, from it or for want of
    // a helper, skips the step.
    m_buttonOverride = helper ? helper->OverrideTournamentDanceDisplayButtons(Bind<&Self::FinishState>(this)) : nullptr;
    if (!m_buttonOverride)
        SkipFtue(false);
}

void MenuAdaptiveContent::AddStateChangeToTournamentScorePosted() {
    // The event is static and outlives this content, so the listener must be taken off again in
    // StopWaitingForTournament.
    TournamentMatch3Results::OnScoreSubmitted.Add(Bind<&Self::ScorePosted>(this));
}

void MenuAdaptiveContent::ScorePosted(int64_t /*score*/) {
    FinishState();
}

void MenuAdaptiveContent::LightOwnPlaceInTournament() {
    const TournamentUIManager* const cups = TournamentUIManager::Instance();
    const engine::Ref<TournamentScreen> screen = cups ? cups->GetScreen() : nullptr;
    const engine::Ref<TournamentLeaderboard> table = screen ? screen->GetTable() : nullptr;
    // Any link missing on the way to the row, including a player who isn't in the table, leaves
    // everything unlit and the step goes on.
    if (const TournamentPlayer* const row = table ? table->FindOwnRow() : nullptr)
        LightObject(&row->GetObject());
}

void MenuAdaptiveContent::StopWaitingForTournament() {
    // Remove is given the same method and object as Add was, which is how the listener is found.
    TournamentMatch3Results::OnScoreSubmitted.Remove(Bind<&Self::ScorePosted>(this));
    m_waitForLeaderboards = false;
}

void MenuAdaptiveContent::ShowTournamentFreeEntryPopup() {
    SimplePopupCreator popup;
    popup.SetupPopupForType("<TOURNAMENT_COOLDOWN_TITLE>", "<TOURNAMENT_COOLDOWN_MESSAGE>", {},
                            SimplePopupCreator::PopupType::JustText);
    popup.SetTimerType(TextWithTimer::TimerType::TournamentCooldown);
    // With both ways of closing turned off, the one button added below is what the player is left
    // with.
    popup.TapOutsideCloses = popup.HasCloseButton = false;
    popup.AddButtons({{"<FREE>", true, Bind<&Self::SkipCooldownForFree>(this)}});
    popup.CreatePopup();
}

void MenuAdaptiveContent::SkipCooldownForFree() {
    if (TournamentUIManager* const cups = TournamentUIManager::Instance())
        cups->FtueFreeCooldownSkip();
}

} // namespace game
