// Changes between the menu and a level.
#pragma once
#include "engine/data/SceneLoading.h"
#include "framework/Singleton.h"

#include <string>

namespace game {

class SceneController final : public Singleton<SceneController> {
public:
    static void Describe(engine::Describer<SceneController>& type);

    // Replaces the scenes that are there, "Menu" or "Game". What KeepAcrossScenes kept stays.
    void LoadScene(std::string scene);
    bool IsCurrentlyLoading() const { return m_load && !m_load->IsDone(); }

private:
    std::shared_ptr<engine::SceneLoad> m_load;
};

} // namespace game
