/*
 * Takes one attempt at a level from its start to its report: sets up the objectives, charges on
 * the first move, and leads a win or a loss through offers to buy moves or try again. Initialise
 * must come first, as it resets the attempt and subscribes to its events. A loss runs from
 * ShowExtraMoves or LevelFailure into ReduceLivesFlow, a win through ShowResults. Both pass
 * ResultsBothPassAndFail, which stores the figures that EndingAnalytics sends. m_isPlayPaid
 * carries over into the next attempt, while m_boughtPlayForStars marks play that goes on after a
 * win.
 */
#include "match3/play/ObjectiveScoringInterface.h"

#include "engine/core/Clock.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/play/LevelOffers.h"
#include "match3/play/LevelStory.h"
#include "match3/play/LifeManager.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/Match3Results.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "ui/CanvasGroupFader.h"

#include <utility>

namespace game {

using engine::Bind;

namespace {
// Only lives are taken by the first move and given back by a win; energy is not.
LifeManager* GetLifeManager() {
    return LifeManager::USE_LIFE_SYSTEM ? LifeManager::Instance() : nullptr;
}
} // namespace

void ObjectiveScoringInterface::Describe(engine::Describer<ObjectiveScoringInterface>& type) {
    type.Base<ScoringInterface>()
        .Field<&ObjectiveScoringInterface::m_match3ObjectiveSet>("m_match3ObjectiveSet")
        .Field<&ObjectiveScoringInterface::m_objectivePanel>("m_objectivePanel")
        .Field<&ObjectiveScoringInterface::m_objectivePanelAnimation>("m_objectivePanelAnimation")
        .Field<&ObjectiveScoringInterface::m_extraMovesManager>("m_extraMovesManager");
}

// The events outlive this object, so its handlers come off here, including the two that a win adds
// and that may still be waiting for their message.
void ObjectiveScoringInterface::WhenDestroyed() {
    Match3ObjectiveSet::AllObjectivesCompleted.Remove(Bind<&ObjectiveScoringInterface::OnAllObjectivesCompleted>(this));
    InstantMessageSystem::RemoveListener(BoardManager::RESTART_KEY, Bind<&ObjectiveScoringInterface::OnRestartMessage>(this));
    InstantMessageSystem::RemoveListener(Match3Results::REWARD_SEQUENCE_ENDED,
                                         Bind<&ObjectiveScoringInterface::OnRewardSequenceComplete>(this));
    InstantMessageSystem::RemoveListener(SuperQuibTime::SUPERQUIBTIME_ENDED_MESSAGE,
                                         Bind<&ObjectiveScoringInterface::OnSuperQuibTimeEnded>(this));
}

void ObjectiveScoringInterface::DisableObjects() {
    GeneralHelpers::Enable(m_objectivePanel.Get(), false);
    if (m_match3ObjectiveSet)
        m_match3ObjectiveSet->Show(false);
}

// Leaves m_isPlayPaid alone: Retry or a restart has set it for this very attempt, and
// FirstMoveMade still has to read it. The clock starts before the intro, so the reported seconds
// include it.
void ObjectiveScoringInterface::Initialise(BoardManager& level) {
    m_level = &level;
    m_levelStartTime = engine::Clock::GetRealTime();
    m_allObjectivesCompleted = m_boughtPlayForStars = m_costsLife = false;
    m_onContinuePlaying = nullptr;
    m_match3ObjectiveSet->Initialise();
    const engine::Delegate<> completed = Bind<&ObjectiveScoringInterface::OnAllObjectivesCompleted>(this);
    Match3ObjectiveSet::AllObjectivesCompleted.Remove(completed); // of the attempt before this one
    Match3ObjectiveSet::AllObjectivesCompleted.Add(completed);
    InstantMessageSystem::AddListener(BoardManager::RESTART_KEY, Bind<&ObjectiveScoringInterface::OnRestartMessage>(this));
    m_results = engine::FindComponentOfType<Match3Results>(true);
    if (m_extraMovesManager)
        m_extraMovesManager->ResetPricing();
    // A generator whose set is not an ObjectiveSet skips this block. The message parameters live
    // only inside it, so a receiver must read them during the call.
    if (const auto* const objectives = dynamic_cast<const ObjectiveSet*>(BoardManager::Generator->ObjectiveSet.get())) {
        const CanvasGroupFader::InstantMessageParameters atOnce(true);
        InstantMessageSystem::SendMessage("OBJECTIVES_FADEOUT", &atOnce);
        m_match3ObjectiveSet->SetupObjectives(*objectives);
        m_match3ObjectiveSet->ShowStarImages(true);
    }
    m_intro.Stop(); // of an attempt that was broken off
    m_intro = StartRoutine(m_objectivePanelAnimation ? m_objectivePanelAnimation->Run(m_level) : StartAtOnce(m_level));
}

// Charges the attempt unless it is already paid. The exchange reads and clears m_isPlayPaid in one
// step, so a paid retry is free once and the next attempt is charged again. m_costsLife turns true
// for a paid retry too, because leaving it after this move loses what was paid.
void ObjectiveScoringInterface::FirstMoveMade() {
    LifeManager* const lives = GetLifeManager();
    m_costsLife = lives && lives->GetCurrentModification() != LifeManager::LifeModification::InfiniteLives;
    if (lives && !std::exchange(m_isPlayPaid, false))
        lives->ConsumeForMatch3({}, {}, BoardProperties::Match3Mode);
    // Applied here and not in Initialise, so an attempt that is left before its first move doesn't
    // touch the colour distribution.
    if (DynamicDifficulty::Instance)
        DynamicDifficulty::Instance->ApplyToColourDistribution(BoardProperties::ColourDistribution, BoardProperties::Randomiser);
}

void ObjectiveScoringInterface::HideResults() {
    if (m_results)
        m_results->ShowPanel(false, true);
}
void ObjectiveScoringInterface::DisableUI() {
    GeneralHelpers::Enable(m_objectivePanel.Get(), false);
    m_objectivePanel = nullptr;
    // Needs m_results, so the reference is dropped only afterwards.
    HideResults();
    m_results = nullptr;
}
const IExtraMovesInfo* ObjectiveScoringInterface::GetExtraMovesInfo() const {
    return &Match3Settings::Instance();
}
int ObjectiveScoringInterface::GetFilledStars() const {
    return m_match3ObjectiveSet ? m_match3ObjectiveSet->GetFilledStars() : 0;
}

// Keeps failure and restart for ReduceLivesFlow, which the offer gets as its other callback. Both
// are stored before OfferMoves, since that callback relies on them. Returns false when there is no
// manager or OfferMoves itself returns false.
bool ObjectiveScoringInterface::ShowExtraMoves(PurchaseCallback success, engine::Delegate<> failure, engine::Delegate<> restart) {
    if (m_boughtPlayForStars) { // the level is won already
        // ShowResults took this handler off its event, so running out of moves in the extra play
        // has to call it directly.
        OnAllObjectivesCompleted();
        return true;
    }
    m_outOfMovesFailure = std::move(failure);
    m_restartBoard = std::move(restart);
    return m_extraMovesManager &&
           m_extraMovesManager->OfferMoves(Match3Settings::Instance(), m_match3ObjectiveSet->GetObjectiveThatLacksMost(),
                                           std::move(success), Bind<&ObjectiveScoringInterface::ReduceLivesFlow>(this));
}

void ObjectiveScoringInterface::LevelFailure(engine::Delegate<> failure, engine::Delegate<> restart) {
    if (m_boughtPlayForStars)
        return OnAllObjectivesCompleted();
    m_outOfMovesFailure = std::move(failure);
    m_restartBoard = std::move(restart);
    ReduceLivesFlow();
}

// Records the loss before a retry is offered, so the failed attempt is counted whatever the player
// chooses. No life is taken here, as FirstMoveMade has dealt with that. Without a manager the
// failure delegate runs at once.
void ObjectiveScoringInterface::ReduceLivesFlow() {
    ResultsBothPassAndFail(false);
    if (m_extraMovesManager)
        m_extraMovesManager->OfferRetry(Bind<&ObjectiveScoringInterface::Retry>(this), m_outOfMovesFailure);
    else
        m_outOfMovesFailure();
}

// Another attempt is paid before it begins: its first move costs nothing more.
void ObjectiveScoringInterface::Retry() {
    // Set before the restart, so the flag already stands when the new attempt makes its first
    // move.
    m_isPlayPaid = true;
    m_restartBoard();
}
bool ObjectiveScoringInterface::OnRestartMessage() {
    KeepWin();
    m_isPlayPaid = true;
    return false; // the driver begins anew
}

// Who has won, plays on for more stars and then breaks off keeps those that he had.
void ObjectiveScoringInterface::KeepWin() const {
    PlayerManager* const players = m_boughtPlayForStars ? PlayerManager::Instance() : nullptr;
    if (players)
        players->KeepPromises();
}

void ObjectiveScoringInterface::FailReturnToMenu() {
    KeepWin();
    GiveBackUnplayed();
}

// With lives in use, m_isPlayPaid stays true only from a paid restart to the next first move, so
// later there is nothing to give back. Clearing it keeps a second call from adding twice.
void ObjectiveScoringInterface::GiveBackUnplayed() {
    if (LifeManager* const lives = GetLifeManager(); lives && std::exchange(m_isPlayPaid, false))
        lives->AddLife(Match3Settings::Instance().EnergyRequiredToPlay, BoardProperties::Match3Mode, false);
}

void ObjectiveScoringInterface::ShowResults(PurchaseCallback continuePlaying) {
    Match3ObjectiveSet::AllObjectivesCompleted.Remove(Bind<&ObjectiveScoringInterface::OnAllObjectivesCompleted>(this));
    m_costsLife = false;
    if (LifeManager* const lives = GetLifeManager())
        lives->AddLife(1, BoardProperties::Match3Mode, false);
    // Comes before the check of m_results, so a win is recorded even without a panel. In that case
    // continuePlaying is dropped and no offer follows.
    ResultsBothPassAndFail(true);
    if (!m_results)
        return;
    // A replay gives no reward progress, nor does a story that needs no more stars.
    const bool givesStar = m_allObjectivesCompleted && BoardProperties::Match3Mode == TransactionEnvironment::Match3 &&
                           LevelStory::Current && LevelStory::Current->NeedMoreStars();
    m_results->SetObjectiveSet(m_match3ObjectiveSet);
    m_results->SetRewardProgress(givesStar);
    // Must be stored before an offer is made, since MovesBoughtToGainStars calls it.
    m_onContinuePlaying = std::move(continuePlaying);
    // With 3 stars there is nothing left to play for. After an earlier purchase the next offer
    // comes straight away, without the panel. Otherwise the panel runs its reward sequence first,
    // and the listener is added before ShowPanel so that its end can't be missed.
    if (GetFilledStars() == kAllStars) {
        m_results->ShowPanel(true, true);
    } else if (m_boughtPlayForStars) {
        OfferMovesForStars();
    } else {
        InstantMessageSystem::AddListener(Match3Results::REWARD_SEQUENCE_ENDED,
                                          Bind<&ObjectiveScoringInterface::OnRewardSequenceComplete>(this));
        m_results->ShowPanel(true, false);
    }
}

bool ObjectiveScoringInterface::OnRewardSequenceComplete() {
    InstantMessageSystem::RemoveListener(Match3Results::REWARD_SEQUENCE_ENDED,
                                         Bind<&ObjectiveScoringInterface::OnRewardSequenceComplete>(this));
    const int stars = GetFilledStars();
    // More moves are worth offering only if the next star would be new. With 2 saved stars, a
    // replay that fills 2 could gain a third, so it gets the offer; one that fills 1 could next
    // gain only a star already held.
    const bool isNextNew = stars < kAllStars && stars >= m_results->GetSavedStars();
    if (isNextNew && BoardProperties::Match3Mode == TransactionEnvironment::ReplayMatch3)
        OfferMovesForStars();
    else
        m_results->ShowLeaderboard();
    return true;
}

void ObjectiveScoringInterface::OfferMovesForStars() {
    if (m_extraMovesManager)
        m_extraMovesManager->OfferMovesForStars(Match3Settings::Instance(),
                                                Bind<&ObjectiveScoringInterface::MovesBoughtToGainStars>(this),
                                                Bind<&ObjectiveScoringInterface::CanceledStarGain>(this));
    else
        CanceledStarGain();
}

// Runs for each purchase of this kind. Only the first closes the results and turns off the bonus
// phase; later offers are made while the panel is still closed.
void ObjectiveScoringInterface::MovesBoughtToGainStars(PurchaseResult result) {
    if (!std::exchange(m_boughtPlayForStars, true)) {
        SuperQuibTime::DisableSuperQuibTime();
        m_results->CloseResults();
    }
    InstantMessageSystem::SendMessage("OBJECTIVES_FADEIN"); // they went with the win
    InstantMessageSystem::SendMessage("CHANGE_CHARCTERS_INTO_MATCH3");
    // The member is emptied before the call, so a new callback stored while this one runs is not
    // wiped out. Each purchase therefore needs a ShowResults before it.
    std::exchange(m_onContinuePlaying, nullptr)(result);
}

// After a purchase the panel was closed and ShowResults went straight to the offer, so it has to
// be opened here. On a first win it is already showing and moves on to the leaderboard.
void ObjectiveScoringInterface::CanceledStarGain() {
    if (m_boughtPlayForStars)
        m_results->ShowPanel(true, true);
    else
        m_results->ShowLeaderboard();
}

void ObjectiveScoringInterface::ResultsBothPassAndFail(bool success) {
    const auto moves = m_level ? m_level->GetMovesCounter() : nullptr;
    // Stored now because a win is reported only later, in OnSuperQuibTimeEnded. Without a level or
    // a counter it is 0.
    m_movesRemaining = moves ? moves->GetTotalMovesRemaining() : 0;
    m_success = success;
    if (DynamicDifficulty::Instance)
        DynamicDifficulty::Instance->UpdateDifficulty(success);
    if (success)
        InstantMessageSystem::AddListener(SuperQuibTime::SUPERQUIBTIME_ENDED_MESSAGE,
                                          Bind<&ObjectiveScoringInterface::OnSuperQuibTimeEnded>(this));
    else
        EndingAnalytics();
}

bool ObjectiveScoringInterface::OnSuperQuibTimeEnded() {
    // Taken off first, so this win is not reported again by a later bonus phase.
    InstantMessageSystem::RemoveListener(SuperQuibTime::SUPERQUIBTIME_ENDED_MESSAGE,
                                         Bind<&ObjectiveScoringInterface::OnSuperQuibTimeEnded>(this));
    EndingAnalytics();
    return true;
}

void ObjectiveScoringInterface::EndingAnalytics() {
    // The time is read when the report goes out, so for a win it includes the bonus phase. The
    // difference is taken in double and only then narrowed, which keeps short spans exact when the
    // clock reads high.
    OnObjectiveScoringResults.Raise(
        {m_movesRemaining, m_match3ObjectiveSet, float(engine::Clock::GetRealTime() - m_levelStartTime)}, m_success);
}

} // namespace game
