/*
 * Runs a tutorial level from its setup to the return to the menu. Initialise has to come first: it
 * finds the objectives and notes the time that ShowResults later reports from, and it readies the
 * dancers. ShowResults raises the results at once, while EndDreamSequence goes on over many frames
 * through the dance, the fade and the loading screen.
 */
#include "tutorials/FtueScoringInterface.h"

#include "dance/AnimControlMain.h"
#include "engine/core/Clock.h"
#include "framework/InstantMessageSystem.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "services/SceneController.h"
#include "tutorials/FtueHelper.h"

namespace game {

namespace {

constexpr std::string_view kFadeObjectives = "OBJECTIVES_FADEOUT";
constexpr double kFade = 0.5; // seconds

} // namespace

void FtueScoringInterface::Describe(engine::Describer<FtueScoringInterface>& type) {
    type.Base<ScoringInterface>().Field<&FtueScoringInterface::m_loadingScreen>("m_loadingScreen");
}

void FtueScoringInterface::WhenDestroyed() {
    if (m_isListening)
        Match3ObjectiveSet::AllObjectivesCompleted.Remove(engine::Bind<&FtueScoringInterface::OnAllObjectivesCompleted>(this));
}

void FtueScoringInterface::Initialise() {
    m_match3ObjectiveSet = engine::FindComponentOfType<Match3ObjectiveSet>();
    m_levelStartTime = engine::Clock::GetGameTime();
    if (AnimControlMain* const dancers = AnimControlMain::Instance()) {
        dancers->LoadDance(DanceType::Waltz, AnimControlMain::DancePriority_Diary);
        StartRoutine(SnapCharacters());
    }
    FtueHelper::SetExtraMovesToFinalDance(1);
    // A second Initialise must not add the listener again, since WhenDestroyed removes it once.
    if (!std::exchange(m_isListening, true))
        Match3ObjectiveSet::AllObjectivesCompleted.Add(engine::Bind<&FtueScoringInterface::OnAllObjectivesCompleted>(this));
}

engine::Routine FtueScoringInterface::SnapCharacters() {
    // Asks for the instance anew after every wait, as the dancers may be gone by then; with none,
    // the routine ends without placing anyone.
    while (AnimControlMain::Instance() && AnimControlMain::Instance()->LoadingDance())
        co_yield engine::NextFrame();
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->SetCharactersToMatch3();
}

void FtueScoringInterface::ShowResults(PurchaseCallback /*continuePlaying*/) {
    StartRoutine(EndDreamSequence());
    ObjectiveScoringResults results;
    results.m_movesRemaining = -1;
    results.m_objectiveSet = m_match3ObjectiveSet;
    // Subtracts as doubles and narrows only the difference, which keeps fractions of a second
    // after a long run.
    results.m_secondsSpent = float(engine::Clock::GetGameTime() - m_levelStartTime);
    OnFtueObjectiveScoringResults.Raise(results, true);
}

void FtueScoringInterface::LevelFailure(engine::Delegate<> failure, engine::Delegate<> /*restart*/) {
    if (failure)
        failure();
}

engine::Routine FtueScoringInterface::EndDreamSequence() {
    // Without dancers there is nothing to wait for, and the sequence goes straight on.
    while (AnimControlMain::Instance() && !AnimControlMain::Instance()->GetIdleState())
        co_yield engine::EndOfFrame();
    OnDanceSequenceComplete.Raise();
    InstantMessageSystem::SendMessage(kFadeObjectives);
    co_yield engine::Seconds(kFade);
    SceneController* const scenes = SceneController::Instance();
    if (scenes) {
        scenes->SetNextLoadingScreen(m_loadingScreen);
        co_yield scenes->StartLoading();
    }
    // Still reached without a SceneController; the loading screen, the change of environment and
    // the menu load are then left out.
    OnFinishState.Raise();
    OnAllObjectivesCompleted();
    if (!scenes)
        co_return;
    scenes->ChangeEnvironment(std::string(SceneController::DEFAULT_ENVIRONMENT), SceneController::EnvironmentRequestor::Diary);
    scenes->LoadScene("Menu");
}

} // namespace game
