// Changes between the menu and a level.
#pragma once
#include "engine/data/SceneLoading.h"
#include "framework/Singleton.h"

#include <array>
#include <string>

namespace game {

class LoadingScreenController;

class SceneController final : public Singleton<SceneController> {
public:
    static void Describe(engine::Describer<SceneController>& type);

    // Replaces the scenes that are there, "Menu" or "Game", behind the loading screen if the game has one. What KeepAcrossScenes
    // kept stays.
    void LoadScene(std::string scene);
    // While scenes come and go, and until the player sees the new one.
    bool CurrentlyLoading() const { return m_load && !m_load->IsDone(); }
    bool LoadingScreenVisible() const { return m_isHidden; }

    // Who asks for an environment: the later one wins.
    enum class EnvironmentRequestor { Diary, TournamentOrReplay, Noof };
    // The place behind the menu and the levels, such as "BG01". An empty name takes the request back.
    void ChangeEnvironment(const std::string& environment, EnvironmentRequestor requestor);
    // The one that is wished for; it may still be loading.
    const std::string& CurrentEnvironment() const;

private:
    engine::Routine ChangeBehind(engine::Ref<LoadingScreenController> screen);

    std::shared_ptr<engine::SceneLoad> m_load;
    bool m_isHidden = false; // the loading screen is there
    std::array<std::string, size_t(EnvironmentRequestor::Noof)> m_desiredEnvironment;
};

} // namespace game
