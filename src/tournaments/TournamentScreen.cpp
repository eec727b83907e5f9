/*
 * Draws the cup page of the menu: the table, the unavailable, offline and loading states, the
 * choice of a dance and the closing ceremony. TournamentUIManager receives most of the button
 * presses wired up in Prepare, while the Show and Set methods switch panels and fill in texts from
 * the leaderboard they are given. The ceremony runs through m_finishedState, from Curtain to
 * Winner to Leaderboard: BeginCeremony starts it, SetupFinishedUI draws the current stage, and
 * UpdateCeremony moves on once the curtain has been shut long enough. Both UpdateLoading and
 * UpdateCeremony have to be called repeatedly, for they are what notices that time is up.
 */
#include "tournaments/TournamentScreen.h"

#include "backend/NetUtil.h"
#include "dance/AnimControlMain.h"
#include "dance/DanceStepManager.h"
#include "engine/canvas/Button.h"
#include "engine/core/Random.h"
#include "engine/data/Translations.h"
#include "engine/text/Text.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/WardrobeCurtainManager.h"
#include "framework/CoroutineUtils.h"
#include "framework/GeneralHelpers.h"
#include "tournaments/TournamentDanceDisplay.h"
#include "tournaments/TournamentUIManager.h"
#include "tournaments/leaderboards/TournamentLeaderboard.h"
#include "tournaments/level/RecipeGeneratorImpl.h"
#include "tournaments/level/TournamentObjectiveSetRenderer.h"
#include "ui/TimeToText.h"

#include <fmt/format.h>

namespace game {

using engine::Bind;
using engine::Seconds;
using State = TournamentScreen::TournamentFinishedState;

namespace {

// How long the Curtain stage lasts before UpdateCeremony passes to the winner.
constexpr float kCurtainSeconds = 3;
// Between the start of the victory dance and the winner's panel, in seconds.
constexpr double kWinnerPause = 0.25;
constexpr int kPoses = 10;

// Up to the next whole minute, so that nothing ends before the text says so.
void SetTime(engine::Text& text, int64_t seconds) {
    // The value handed on is in minutes: 59 seconds give 1, 60 give 2 and 125 give 3. Zero seconds
    // still read as 1 minute; just a negative time reads as 0.
    text.SetText(TimeToText::GetDuration(seconds < 0 ? 0 : seconds / 60 + 1));
}

} // namespace

void TournamentScreen::Describe(engine::Describer<TournamentScreen>& type) {
    using Self = TournamentScreen;
    type.Base<Component>()
        .Field<&Self::m_tournamentName>("m_tournamentName")
        .Field<&Self::m_tournamentTimer>("m_tournamentTimer")
        .Field<&Self::m_timerPanel>("m_timerPanel")
        .Field<&Self::m_tournamentUnavailableText>("m_tournamentUnavailableText")
        .Field<&Self::m_tournamentUnavailableTimer>("m_tournamentUnavailableTimer")
        .Field<&Self::m_tournamentAvailable>("m_tournamentAvailable")
        .Field<&Self::m_tournamentUnavailable>("m_tournamentUnavailable")
        .Field<&Self::m_tournamentOffline>("m_tournamentOffline")
        .Field<&Self::m_retryButton>("m_retryButton")
        .Field<&Self::m_infoButton>("m_infoButton")
        .Field<&Self::m_objectivesPanel>("m_objectivesPanel")
        .Field<&Self::m_objectiveRenderer>("m_objectiveRenderer")
        .Field<&Self::m_entry>("m_entry")
        .Field<&Self::m_enterButton>("m_enterButton")
        .Field<&Self::m_enterButtonText>("m_enterButtonText")
        .Field<&Self::m_collectButton>("m_collectButton")
        .Field<&Self::m_enterPrice>("m_enterPrice")
        .Field<&Self::m_enterClock>("m_enterClock")
        .Field<&Self::m_enterTournamentText>("m_enterTournamentText")
        .Field<&Self::m_leaderboardInfoContainer>("m_leaderboardInfoContainer")
        .Field<&Self::m_leaderboardPanel>("m_leaderboardPanel")
        .Field<&Self::m_playerContainer>("m_playerContainer")
        .Field<&Self::m_leaderboardBottom>("m_leaderboardBottom")
        .Field<&Self::m_danceTypePanel>("m_danceTypePanel")
        .Field<&Self::m_dancesBackButton>("m_dancesBackButton")
        .Field<&Self::m_templateDanceDisplay>("m_templateDanceDisplay")
        .Field<&Self::m_tournamentLoadingContainer>("m_tournamentLoadingContainer")
        .Field<&Self::m_loadingClock>("m_loadingClock")
        .Field<&Self::m_leaderboardLoadingContainer>("m_leaderboardLoadingContainer")
        .Field<&Self::m_completeCurtainContainer>("m_completeCurtainContainer")
        .Field<&Self::m_completeWinnerContainer>("m_completeWinnerContainer")
        .Field<&Self::m_winnerPlayerInfo>("m_winnerPlayerInfo")
        .Field<&Self::m_winnerTitle>("m_winnerTitle")
        .Field<&Self::m_completeWinnerNextButton>("m_completeWinnerNextButton")
        .Field<&Self::m_table>("m_table");
}

void TournamentScreen::Prepare(TournamentUIManager& manager) {
    // A button that isn't set is passed over, so the page works without it.
    const auto wire = [](const engine::Ref<engine::Button>& button, const engine::Delegate<>& call) {
        if (button)
            button->OnClick().Add(call);
    };
    wire(m_enterButton, Bind<&TournamentUIManager::OnPlayButton>(&manager));
    // Both buttons lead to the same handler; SetEnterButtonText shows one of them at a time.
    wire(m_collectButton, Bind<&TournamentUIManager::OnPlayButton>(&manager));
    wire(m_retryButton, Bind<&TournamentUIManager::BumpToRefresh>(&manager));
    wire(m_infoButton, Bind<&TournamentUIManager::ShowInfoPopup>(&manager));
    wire(m_dancesBackButton, Bind<&TournamentScreen::HideDances>(this));
    wire(m_completeWinnerNextButton, Bind<&TournamentScreen::CompleteWinnerNextButtonPressed>(this));
    if (m_table)
        m_table->SetSelectionChanged(Bind<&TournamentUIManager::StrikePose>(&manager));
}

// ---- Panels

// Choosing a dance takes the place of the way in.
void TournamentScreen::ShowDancePanel(bool show) const {
    GeneralHelpers::Enable(m_danceTypePanel.Get(), show);
    GeneralHelpers::Enable(m_entry.Get(), !show);
}

// The others are hidden.
void TournamentScreen::ShowPanels(engine::SceneObject* shown) const {
    // With null as the panel to show, all three are hidden, which is how ShowLoading clears the
    // page.
    for (const auto& panel : {m_tournamentAvailable, m_tournamentUnavailable, m_tournamentOffline})
        GeneralHelpers::Enable(panel.Get(), panel.Get() == shown);
}

void TournamentScreen::ShowUnavailable(const Leaderboard& cup, bool isKnown) {
    HideLoading();
    ResetCeremonyUI();
    // Those who may not enter yet were not asked about, so that tells nothing of the network.
    const bool isOnline = !TournamentUIManager::AreTournamentsUnlocked() || (isKnown && NetUtil::IsConnectedToNetwork());
    // A player who may enter sees the unavailable panel when the answer is known and the network
    // is there; if either is missing, the offline panel comes up. A player who may not enter yet
    // always gets the unavailable one. IsOffline reads this choice back from the panel.
    ShowPanels(isOnline ? m_tournamentUnavailable.Get() : m_tournamentOffline.Get());
    GeneralHelpers::Enable(m_timerPanel.Get(), false);
    GeneralHelpers::Enable(m_leaderboardBottom.Get(), false);
    SetUnavailableTimerText(cup, true);
}

void TournamentScreen::ShowAvailable(const std::shared_ptr<const Leaderboard>& cup) {
    // ShowTable sets the page up as for a player who has entered, and the lines below take part of
    // that back. It must therefore run first, or it would bring the player's row back and hide the
    // invitation to enter.
    ShowTable(*cup);
    ResetCeremonyUI();
    m_table->ShowPrizes(cup);
    GeneralHelpers::Enable(m_playerContainer.Get(), false);
    GeneralHelpers::Enable(m_enterTournamentText.Get(), true);
}

void TournamentScreen::ShowTable(const Leaderboard& cup) {
    HideLoading();
    ShowPanels(m_tournamentAvailable.Get());
    GeneralHelpers::Enable(m_objectivesPanel.Get(), true);
    GeneralHelpers::Enable(m_leaderboardPanel.Get(), true);
    GeneralHelpers::Enable(m_playerContainer.Get(), true);
    ShowDancePanel(false);
    GeneralHelpers::Enable(m_enterTournamentText.Get(), false);
    GeneralHelpers::Enable(m_timerPanel.Get(), true);
    // A finished cup has no use for the bottom part, so it goes.
    GeneralHelpers::Enable(m_leaderboardBottom.Get(), cup.Status != LeaderboardStatus::Finished);
}

void TournamentScreen::ShowLoading(bool fullPanel, bool hasTable) {
    m_isLoading = true;
    // Starts the wait afresh; UpdateLoading gives up when it is over.
    m_patience = {};
    // The small sign over the table is enough when a table exists, its panel is already open and
    // no full reload was asked for. Otherwise the sign for the whole page is used and the panels
    // go. This must be worked out before ShowPanels below, which closes the very panel it asks
    // about.
    const bool onlyTable = !fullPanel && hasTable && GeneralHelpers::IsEnabled(m_tournamentAvailable.Get());
    GeneralHelpers::Enable(onlyTable ? m_leaderboardLoadingContainer.Get() : m_tournamentLoadingContainer.Get(), true);
    if (!onlyTable) {
        ShowPanels(nullptr);
        GeneralHelpers::Enable(m_timerPanel.Get(), false);
    }
    ShowDancePanel(false);
    GeneralHelpers::Enable(m_leaderboardPanel.Get(), false);
    GeneralHelpers::Enable(m_enterTournamentText.Get(), false);
}

void TournamentScreen::UpdateLoading() {
    // When the wait is over, a player who may enter is shown the offline panel, because the answer
    // is passed on as unknown. From then on IsOffline stops this method early, so the page isn't
    // set up again on each call. The loading flag has to be raised again afterwards, since
    // ShowUnavailable clears it through HideLoading.
    if (!m_isLoading || !m_patience.IsOver() || IsOffline())
        return;
    ShowUnavailable({}, false);
    m_isLoading = true; // the answer may still come
}

void TournamentScreen::HideLoading() {
    m_isLoading = false;
    // ShowLoading turns on one of the two signs; both are turned off here, so nobody has to
    // remember which it was.
    GeneralHelpers::Enable(m_tournamentLoadingContainer.Get(), false);
    GeneralHelpers::Enable(m_leaderboardLoadingContainer.Get(), false);
}

void TournamentScreen::ShowLoadingClock(bool show) {
    GeneralHelpers::Enable(m_loadingClock.Get(), show);
}

bool TournamentScreen::IsOffline() const {
    // There is no separate flag: the offline panel being enabled is the state. UpdateObjectives
    // picks its title by it, so the panels have to be set before that is called.
    return GeneralHelpers::IsEnabled(m_tournamentOffline.Get());
}

// ---- Texts

std::string TournamentScreen::TournamentName(const Leaderboard& cup) {
    // The name is a translation key without its angle brackets, which UpdateObjectives adds. A key
    // the translations don't have falls back to the general "TOURNAMENT".
    return cup.Definition && engine::Translations::Has(cup.Definition->Name) ? cup.Definition->Name : "TOURNAMENT";
}

void TournamentScreen::SetTitle(std::string_view title) const {
    // The winner's page carries the same title as the table.
    for (engine::Text* const text : {m_tournamentName.Get(), m_winnerTitle.Get()})
        if (text)
            text->SetText(title);
}

void TournamentScreen::UpdateObjectives(const Leaderboard& cup) {
    const bool isOn = cup.Status != LeaderboardStatus::Unavailable;
    // The objectives are rebuilt when the cup changes, not on every refresh. An empty ID can't
    // tell one cup from another, so it doesn't count as the same cup.
    if (isOn && m_currentObjectiveTournamentID == cup.TournamentID && !cup.TournamentID.empty())
        return;
    // The ID is remembered just for a cup that came with its definition. Without one it stays
    // empty, so the next call builds the objectives again instead of taking them as done.
    m_currentObjectiveTournamentID = isOn && cup.Definition ? cup.TournamentID : std::string();
    SetTitle(isOn ? "<" + TournamentName(cup) + ">" : IsOffline() ? "<TOURNAMENT>" : "<COMING_SOON>");
    if (!m_objectiveRenderer)
        return;
    // Cleared before the check below, so that an unavailable cup leaves no objectives of the
    // previous one behind.
    m_objectiveRenderer->Clear();
    if (!isOn)
        return;
    RecipeGeneratorImpl recipe;
    recipe.Setup(cup);
    m_objectiveRenderer->SetupObjectives(*recipe.GetObjectiveSet());
}

void TournamentScreen::SetCountdownTimerText(const Leaderboard& cup, float delay) {
    if (!m_tournamentTimer)
        return;
    // The delay postpones the end on display and loses its fraction: 2.9 adds 2 seconds. With no
    // delay and 0 seconds left the text still says 1 minute; from -1 on it says that the cup is
    // over.
    const int64_t seconds = cup.GetSecondsUntil(cup.EndTime()) + int64_t(delay);
    if (seconds < 0 || cup.Status == LeaderboardStatus::Finished)
        m_tournamentTimer->SetText("<TOURNAMENT_TIMER_OVER>");
    else
        SetTime(*m_tournamentTimer, seconds);
}

void TournamentScreen::SetUnavailableTimerText(const Leaderboard& cup, bool withTitle) {
    // A time other than zero means that another cup is coming, and its end time here is the moment
    // the wait is over. Without one the timer is hidden, and the title tells a locked player from
    // one for whom there is just no cup.
    const bool hasNext = cup.TimeRemaining != 0;
    const char* const noCup = TournamentUIManager::AreTournamentsUnlocked() ? "<TOURNAMENT_UNAVAILABLE>" : "<TOURNAMENT_LOCKED>";
    // Callers that refresh nothing but the time pass false and leave the title as it is.
    if (withTitle)
        GeneralHelpers::SetAndEnableText(m_tournamentUnavailableText.Get(), hasNext ? "<TOURNAMENT_STARTING_IN>" : noCup);
    GeneralHelpers::EnableObject(m_tournamentUnavailableTimer.Get(), hasNext);
    if (hasNext && m_tournamentUnavailableTimer)
        SetTime(*m_tournamentUnavailableTimer, cup.GetSecondsUntil(cup.EndTime()));
}

void TournamentScreen::SetEnterButtonText(const Leaderboard& cup, int64_t cooldown) {
    const bool isOver = cup.Status == LeaderboardStatus::Finished;
    GeneralHelpers::EnableObject(m_collectButton.Get(), isOver);
    GeneralHelpers::EnableObject(m_enterButton.Get(), !isOver);
    // The cooldown matters just to a player who is already in the cup. While it runs, a clock
    // replaces the price on the button.
    const bool rests = cup.Status == LeaderboardStatus::Entered && cooldown > 0;
    GeneralHelpers::Enable(m_enterPrice.Get(), !rests);
    GeneralHelpers::Enable(m_enterClock.Get(), rests);
    if (!m_enterButtonText)
        return;
    if (rests)
        m_enterButtonText->SetText(fmt::format("{}:{:02}", cooldown / 60, cooldown % 60));
    else
        m_enterButtonText->SetText(cup.Status == LeaderboardStatus::Available ? "<ENTER>" : "<PLAY>");
}

// ---- Dances

void TournamentScreen::ShowDances(const std::vector<DanceDefinition>& dances, const engine::Delegate<DanceType>& chosen) {
    GeneralHelpers::Enable(m_leaderboardPanel.Get(), false);
    ShowDancePanel(true);
    // The displays are kept and set up again on later calls. After a first call with 3 dances, one
    // with 4 creates a single new display and reuses the others.
    while (m_danceTypeDisplays.size() < dances.size())
        m_danceTypeDisplays.emplace_back(&m_templateDanceDisplay->InstantiateAs<TournamentDanceDisplay>(m_danceTypePanel.Get()));
    for (size_t i = 0; i < dances.size(); ++i)
        m_danceTypeDisplays[i]->Setup(dances[i], chosen);
}

void TournamentScreen::HideDances() {
    ShowDancePanel(false);
    GeneralHelpers::Enable(m_leaderboardPanel.Get(), true);
}

// ---- The ceremony

void TournamentScreen::ResetCeremonyUI() {
    // Brings back the ordinary layout of the page. The stage in m_finishedState is left alone.
    GeneralHelpers::Enable(m_leaderboardInfoContainer.Get(), true);
    GeneralHelpers::Enable(m_completeCurtainContainer.Get(), false);
    GeneralHelpers::Enable(m_completeWinnerContainer.Get(), false);
}

void TournamentScreen::BeginCeremony() {
    // A ceremony already under way, or over, isn't started again by another call. This sets the
    // stage; SetupFinishedUI has to draw it.
    if (m_finishedState == State::NotFinished)
        m_finishedState = State::Curtain;
}

void TournamentScreen::SetupFinishedUI(bool isVisible) {
    // The curtain's panel stays on in the Winner stage too, until the curtain opens. The winner's
    // panel is turned off in every stage, and EnableWinnerUIWhenCurtainOpens brings it up when its
    // time has come.
    GeneralHelpers::Enable(m_leaderboardInfoContainer.Get(), m_finishedState == State::Leaderboard);
    GeneralHelpers::Enable(m_completeCurtainContainer.Get(), m_finishedState != State::Leaderboard);
    GeneralHelpers::Enable(m_completeWinnerContainer.Get(), false);
    // A hidden page gets its panels set, but the camera, the dancers and the curtain are left
    // alone.
    if (!isVisible)
        return;
    if (CharacterCameraController* const camera = CharacterCameraController::Instance())
        m_finishedState == State::Leaderboard ? camera->SetupLerpForTournamentBoard() : camera->SetupLerpForTournamentWinner();
    const std::vector<LeaderboardEntry>* const players = TournamentUIManager::GetLeaderboardEntries();
    const bool showsWinner = m_finishedState == State::Winner && players && !players->empty();
    // The time starts from zero whenever this stage is drawn, so a player who returns in the
    // middle of it sees it in full.
    if (m_finishedState == State::Curtain)
        m_curtainTime = 0;
    else // before the curtain opens, so that she has changed
        m_table->SelectLeaderboardEntry(showsWinner ? players->front().OstrelID : "", true, false);
    // Shut for the Curtain stage and open for the other two. Going from Winner to Leaderboard asks
    // for the same again and changes nothing.
    EnableTournamentCurtain(m_finishedState == State::Curtain);
    if (m_finishedState == State::Winner) // the page itself may only be about to come
        TournamentUIManager::Instance()->StartRoutine(EnableWinnerUIWhenCurtainOpens());
}

void TournamentScreen::UpdateCeremony(float seconds) {
    // Time adds up in the Curtain stage alone, because the stage is tested first. The limit itself
    // isn't enough: with steps of 0.5 the sixth reaches 3.0 and waits, the seventh reaches 3.5 and
    // moves on.
    if (m_finishedState != State::Curtain || (m_curtainTime += seconds) <= kCurtainSeconds)
        return;
    // SetupFinishedUI draws whatever stage it finds, so the new one has to be set first.
    m_finishedState = State::Winner;
    SetupFinishedUI(true);
}

engine::Routine TournamentScreen::EnableWinnerUIWhenCurtainOpens() {
    // At least one frame passes before the first look at the curtain, as OpenCurtain too waits a
    // frame before it begins to open it.
    do
        co_yield engine::NextFrame();
    while (!WardrobeCurtainManager::IsOpeningOrDisabled());
    if (!GetObject().IsActiveInHierarchy()) // the player has gone
        co_return;
    GeneralHelpers::Enable(m_completeCurtainContainer.Get(), false);
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->PlayTournamentVictoryAnim();
    co_yield Seconds(kWinnerPause);
    // The stage is read again after the pause: if the ceremony has moved on meanwhile, the
    // winner's panel stays hidden.
    GeneralHelpers::Enable(m_completeWinnerContainer.Get(), m_finishedState == State::Winner);
}

void TournamentScreen::CompleteWinnerNextButtonPressed() {
    m_finishedState = State::Leaderboard;
    SetupFinishedUI(true);
    // Position 0 is first place. For that player the table opens without another closing of the
    // curtain; for others the dancers change to a tournament pose behind it.
    if (TournamentUIManager::FindOwnPosition() != 0)
        OffNodeCoroutine::Instance()->StartRoutine(GoToTournamentPose());
}

void TournamentScreen::EnableTournamentCurtain(bool close) {
    // The last request is remembered, so repeating it doesn't start a second routine on the same
    // curtain.
    if (m_curtainEnabled == close)
        return;
    m_curtainEnabled = close;
    OffNodeCoroutine::Instance()->StartRoutine(close ? WardrobeCurtainManager::EnableCurtain(true) : OpenCurtain());
}

engine::Routine TournamentScreen::OpenCurtain() {
    co_yield engine::NextFrame(); // who changes her clothes holds the curtain from then on
    co_yield WardrobeCurtainManager::DisableCurtain(true);
}

engine::Routine TournamentScreen::GoToTournamentPose() {
    // The change of pose is hidden: the curtain is shut first, and the wait for a dance still
    // loading happens behind it.
    co_yield WardrobeCurtainManager::EnableCurtain(false);
    // The dancers are looked up anew on each pass, since they may be gone after a frame; in that
    // case the wait ends.
    while (AnimControlMain::Instance() && AnimControlMain::Instance()->LoadingDance())
        co_yield engine::NextFrame();
    const TournamentUIManager* const manager = TournamentUIManager::Instance();
    AnimControlMain* const dancers = AnimControlMain::Instance();
    // The player may have left the cups during the wait, and then the pose is skipped. The curtain
    // is opened again either way, or it would stay shut over the next screen.
    if (manager && manager->IsVisible() && dancers)
        dancers->GoToTournamentPose(engine::RandomRange(1, kPoses + 1));
    co_yield WardrobeCurtainManager::DisableCurtain(false);
}

} // namespace game
