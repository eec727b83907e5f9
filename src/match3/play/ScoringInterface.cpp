/*
 * Holds two steps that game modes share: noting that the objectives are done, and opening a level
 * without an introduction.
 */
#include "match3/play/ScoringInterface.h"

#include "framework/InstantMessageSystem.h"
#include "match3/play/BoardManager.h"

namespace game {

void ScoringInterface::Describe(engine::Describer<ScoringInterface>& type) {
    type.Base<Component>();
}

void ScoringInterface::OnAllObjectivesCompleted() {
    // Set before the event, so that listeners already find it true.
    m_allObjectivesCompleted = true;
    AllObjectivesCompleted.Raise();
}

engine::Routine ScoringInterface::StartAtOnce(engine::Ref<BoardManager> level) {
    InstantMessageSystem::SendMessage("OBJECTIVES_FADEIN");
    // The extra moves are shown before the player gets control.
    co_yield level->ShowInitialExtraMoves();
    level->EnableControls(true, BoardManager::ControlEnableReason::Manager);
    InstantMessageSystem::SendMessage("ObjectivePanelAnimation_Completed");
}

} // namespace game
