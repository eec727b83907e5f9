#include "services/SceneController.h"

#include "services/LoadingScreenController.h"

#include <utility>

namespace game {

void SceneController::Describe(engine::Describer<SceneController>& type) {
    type.Base<Component>().Action("LoadScene", &SceneController::LoadScene);
}

void SceneController::LoadScene(std::string scene) {
    m_load = engine::LoadScene(scene, engine::LoadMode::Single);
    auto* const screen = engine::FindComponentOfType<LoadingScreenController>(true);
    if (screen && !std::exchange(m_isHidden, true))
        StartRoutine(ChangeBehind(screen));
}

// Where one scene only leads to the next, the screen stays for both.
engine::Routine SceneController::ChangeBehind(engine::Ref<LoadingScreenController> screen) {
    constexpr int kFramesToSettle = 3;
    const std::shared_ptr<engine::SceneLoad> load = m_load;
    load->AllowActivation(false);
    co_yield screen->Show();
    load->AllowActivation(true);
    for (int frames = 0; frames < kFramesToSettle; frames = CurrentlyLoading() ? 0 : frames + 1)
        co_yield engine::NextFrame();
    co_yield screen->Hide();
    m_isHidden = false;
}

void SceneController::ChangeEnvironment(const std::string& environment, EnvironmentRequestor requestor) {
    if (environment.empty() || environment.starts_with("BG"))
        m_desiredEnvironment[size_t(requestor)] = environment;
}

const std::string& SceneController::CurrentEnvironment() const {
    static const std::string kDefault = "BG01";
    for (size_t i = m_desiredEnvironment.size(); i-- > 0;)
        if (!m_desiredEnvironment[i].empty())
            return m_desiredEnvironment[i];
    return kDefault;
}

} // namespace game
