/*
 * Waits for the check of the OBB, then deletes the legacy one, and only then loads the "Control"
 * scene in place of this one. The order is kept by one routine.
 */
#include "boot/BootSceneBootScript.h"

#include "engine/data/SceneLoading.h"
#include "services/AndroidUtility.h"

namespace game {

void BootSceneBootScript::Describe(engine::Describer<BootSceneBootScript>& type) {
    type.Base<Component>();
}

void BootSceneBootScript::WhenStarted() {
    StartRoutine(PrepareData());
}

engine::Routine BootSceneBootScript::PrepareData() {
    co_yield AndroidUtility::CheckOBB();
    AndroidUtility::DeleteLegacyOBB();
    LoadControlScene();
}

void BootSceneBootScript::LoadControlScene() {
    engine::LoadScene("Control", engine::LoadMode::Single);
}

} // namespace game
