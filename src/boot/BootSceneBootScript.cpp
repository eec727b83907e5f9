#include "boot/BootSceneBootScript.h"

#include "engine/data/SceneLoading.h"

namespace game {

void BootSceneBootScript::Describe(engine::Describer<BootSceneBootScript>& type) {
    type.Base<Component>();
}

void BootSceneBootScript::WhenStarted() {
    LoadControlScene();
}

void BootSceneBootScript::LoadControlScene() {
    engine::LoadScene("Control", engine::LoadMode::Single);
}

} // namespace game
