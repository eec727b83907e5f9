/*
 * Runs a cup's level from the intro to the offer of more moves and the return to the menu.
 * SetTournamentInfo leaves the cup and the dance in static members, since it is called before the
 * scene with this component loads. Initialise then sets up goals, banner and intro, and starts
 * listening for bought moves and spent currency. Those sums go into m_analytics, which
 * ShowExtraMoves hands to the results screen together with the cup.
 */
#include "tournaments/level/TournamentScoringInterface.h"

#include "dance/AnimControlMain.h"
#include "framework/GeneralHelpers.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/LevelOffers.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/SceneController.h"
#include "shop/ShopManager.h"
#include "tournaments/TournamentMatch3Results.h"
#include "tournaments/level/TournamentObjectivePanel.h"
#include "tournaments/level/TournamentObjectiveSet.h"
#include "tournaments/level/TournamentObjectiveSetRenderer.h"

namespace game {

using engine::Bind;

void TournamentScoringInterface::Describe(engine::Describer<TournamentScoringInterface>& type) {
    type.Base<ScoringInterface>()
        .Field<&TournamentScoringInterface::m_ObjectiveRenderer>("m_ObjectiveRenderer")
        .Field<&TournamentScoringInterface::m_objectivePanel>("m_objectivePanel")
        .Field<&TournamentScoringInterface::m_objectivePanelAnimation>("m_objectivePanelAnimation")
        .Field<&TournamentScoringInterface::m_extraMovesManager>("m_extraMovesManager");
}

void TournamentScoringInterface::SetTournamentInfo(std::shared_ptr<const Leaderboard> leaderboard, DanceType dance) {
    ms_leaderboard = std::move(leaderboard);
    ms_danceType = dance;
    // Dropped first, so that a cup without terms of its own does not inherit those of the cup
    // before.
    ms_extraMoves.reset();
    if (ms_leaderboard && ms_leaderboard->Definition && ms_leaderboard->Definition->ExtraMoves)
        ms_extraMoves.emplace(*ms_leaderboard->Definition->ExtraMoves);
}

void TournamentScoringInterface::Listen(bool on) {
    // Stores the new state and compares it with the old in one step. A repeated Initialise
    // therefore does not subscribe twice, and the purchases are not counted double.
    if (std::exchange(m_initialised, on) == on)
        return;
    const auto set = [on](auto& event, auto call) { on ? event.Add(call) : event.Remove(call); };
    set(BoardManager::OnExtraMovesAccepted, Bind<&TournamentScoringInterface::ExtraMovesAccepted>(this));
    set(ShopManager::TournamentCurrencySpent(), Bind<&TournamentScoringInterface::TournamentCurrencySpent>(this));
}

void TournamentScoringInterface::DisableObjects() {
    GeneralHelpers::EnableObject(m_objectivePanel.Get(), false);
    if (m_ObjectiveRenderer)
        m_ObjectiveRenderer->Show(false);
}

void TournamentScoringInterface::Initialise(BoardManager& level) {
    if (m_extraMovesManager)
        m_extraMovesManager->ResetPricing();
    // Emptied before listening starts, so that nothing from an earlier attempt is mixed in.
    m_analytics = {};
    // The generator must exist by now. Any other kind of objective set gives null here, and then
    // neither the goals nor the banner are set up, though the intro still runs.
    const auto* const objectives = dynamic_cast<const TournamentObjectiveSet*>(BoardManager::Generator->ObjectiveSet.get());
    if (objectives && m_ObjectiveRenderer) {
        m_ObjectiveRenderer->SetupObjectives(*objectives);
        m_ObjectiveRenderer->Show(true);
    }
    if (objectives && m_objectivePanel)
        m_objectivePanel->SetupBannerText(*objectives);
    Listen(true);
    m_intro.Stop(); // of an attempt that was broken off
    // Without an intro animation the level starts through StartAtOnce.
    m_intro = StartRoutine(m_objectivePanelAnimation ? m_objectivePanelAnimation->Run(&level) : StartAtOnce(&level));
}

void TournamentScoringInterface::ExtraMovesAccepted(int moves, bool forAdvert) {
    // Moves gained by watching an advert are included in this sum; the advert itself adds one to
    // its own counter.
    m_analytics.MovesBought += moves;
    m_analytics.ExtraMovesAdsWatched += forAdvert;
}

void TournamentScoringInterface::TournamentCurrencySpent(int coins, int diamonds) {
    m_analytics.SpentSoftCurrency += coins;
    m_analytics.SpentHardCurrency += diamonds;
}

const IExtraMovesInfo* TournamentScoringInterface::GetExtraMovesInfo() const {
    // The cup's own terms go before the general settings. The pointer leads into a static member,
    // so it must not be kept beyond the next SetTournamentInfo.
    if (ms_extraMoves)
        return &*ms_extraMoves;
    return &Match3Settings::Instance();
}

bool TournamentScoringInterface::ShowExtraMoves(PurchaseCallback success, engine::Delegate<> /*failure*/,
                                                engine::Delegate<> /*restart*/) {
    TournamentMatch3Results* const results = engine::FindComponentOfType<TournamentMatch3Results>(true);
    // False tells the caller that nothing was shown. In that case the success callback has not
    // been moved away or called.
    if (!results || !ms_leaderboard)
        return false;
    // The results screen gets a pointer to m_analytics, not a copy, so purchases made while it is
    // open still reach it. This component has to live as long as the screen uses it.
    results->ShowResults({.objectives = m_ObjectiveRenderer,
                          .leaderboard = ms_leaderboard,
                          .dance = ms_danceType,
                          .extraMoves = GetExtraMovesInfo(),
                          .offers = m_extraMovesManager,
                          .movesBought = std::move(success),
                          .analytics = &m_analytics});
    return true;
}

void TournamentScoringInterface::LevelFailure(engine::Delegate<> failure, engine::Delegate<> /*restart*/) {
    // There is no goal to miss and no restart to offer, so the failure callback runs at once.
    failure();
}

void TournamentScoringInterface::PrepareMenu() {
    MenuController::SetInitialScreen(MenuController::SCREEN_TOURNAMENTS);
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->LoadDance(DanceType::Any, AnimControlMain::DancePriority_Tournament);
    if (SceneController* const scenes = SceneController::Instance())
        scenes->ChangeEnvironment({}, SceneController::EnvironmentRequestor::TournamentOrReplay);
}

void TournamentScoringInterface::FailReturnToMenu() {
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile()) {
        // Both cached values are cleared before the profile is saved, or the abandoned level's
        // score and reward would be stored with it.
        profile->TournamentCache.Score.reset(); // kept since more moves were offered
        profile->TournamentCache.LevelReward.reset();
        PlayerManager::SavePlayerProfile();
    }
    PrepareMenu();
}

void TournamentScoringInterface::DisableUI() {
    GeneralHelpers::EnableObject(m_objectivePanel.Get(), false);
    // Unlike DisableObjects, this also lets go of the panel, so a later Initialise leaves its
    // banner alone.
    m_objectivePanel = nullptr;
}

int TournamentScoringInterface::GetFilledStars() const {
    // Hands on an index that counts from zero: 0 stands for the first threshold reached, and -1
    // for none or for a missing renderer.
    return m_ObjectiveRenderer ? m_ObjectiveRenderer->GetMultiplierIndex() : -1;
}

} // namespace game
