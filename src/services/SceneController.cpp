#include "services/SceneController.h"

namespace game {

void SceneController::Describe(engine::Describer<SceneController>& type) {
    type.Base<Component>().Action("LoadScene", &SceneController::LoadScene);
}

void SceneController::LoadScene(std::string scene) {
    m_load = engine::LoadScene(scene, engine::LoadMode::Single);
}

} // namespace game
