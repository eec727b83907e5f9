// Changes between the menu and a level.
#pragma once
#include "engine/data/SceneLoading.h"
#include "framework/Singleton.h"

#include <string>

namespace game {

class LoadingScreenController;

class SceneController final : public Singleton<SceneController> {
public:
    static void Describe(engine::Describer<SceneController>& type);

    // Replaces the scenes that are there, "Menu" or "Game", behind the loading screen if the game has one. What KeepAcrossScenes
    // kept stays.
    void LoadScene(std::string scene);
    bool IsCurrentlyLoading() const { return m_load && !m_load->IsDone(); }

private:
    engine::Routine ChangeBehind(engine::Ref<LoadingScreenController> screen);

    std::shared_ptr<engine::SceneLoad> m_load;
    bool m_isHidden = false; // the loading screen is there
};

} // namespace game
