// Changes between the menu and a level, and the places behind them.
//
// All scenes lie beside each other. Some are always there, one is the environment ("BG01"), and one such as "Menu" or "Game" is
// what the player does. The table m_scenes names them with what each needs. What a change does not need any more goes, behind the
// loading screen.
#pragma once
#include "engine/data/SceneLoading.h"
#include "framework/Singleton.h"
#include "services/LoadingScreenController.h"
#include "services/SceneTransitionFade.h"

#include <array>
#include <map>
#include <string>
#include <vector>

namespace game {

class SceneController final : public SceneSingleton<SceneController> {
public:
    static constexpr std::string_view DEFAULT_ENVIRONMENT = "BG01";
    static constexpr std::string_view FIRST_SCENE_TO_LOAD = "Menu";
    static constexpr std::string_view PLAYER_PREFS_CURRENT_ENVIRONMENT = "CurrentEnvironment";

    enum class State { Idle, LoadScreenAppear, Loading, GarbageCollect, LoadScreenVanish };
    // Who asks for an environment: the later one wins.
    enum class EnvironmentRequestor { Diary, TournamentOrReplay, Noof };

    struct SceneDependencies {
        std::string m_scene;
        bool m_requiresReload = false; // begins anew if it is there

        static void Describe(engine::Describer<SceneDependencies>& type);
    };
    struct SceneRequirements {
        std::string m_scene;
        bool m_alwaysRequired = false;
        bool m_devOnly = false; // as if it were not listed
        bool m_isActive = false;
        std::vector<SceneDependencies> m_sceneDependencies;

        static void Describe(engine::Describer<SceneRequirements>& type);
    };

    static void Describe(engine::Describer<SceneController>& type);

    // Scenes load before this, but none comes to life. Called once, at the end of the start-up.
    void Enable();
    // "Menu" or "Game", also anew. While something loads the latest wish waits for its turn, behind the same loading screen. A
    // name that is not in the table is refused.
    void LoadScene(std::string scene);
    // Behind the loading screen too. Nothing happens to one that isn't there.
    void UnloadScene(std::string_view scene);
    // Ends when the loading screen covers everything. Whoever waits for it loads a scene at once.
    engine::Routine StartLoading();
    // Hides the next change of scenes instead of the usual one. A change that has begun keeps what hides it.
    void SetNextLoadingScreen(engine::Ref<LoadingScreenController> screen);
    // While scenes come and go, and until the player sees the new one.
    bool CurrentlyLoading() const;
    // The same for who may live without a controller.
    static bool IsLoading() { return Instance() && Instance()->CurrentlyLoading(); }
    // False from the moment a scene is asked for until the player begins to see it: for buttons that lead to another one.
    bool CanLoadNext() const { return m_currentlyLoading == 0 && (m_state == State::Idle || m_state == State::LoadScreenVanish); }
    State LoadingState() const { return m_state; }
    bool LoadingStarted() const { return m_startedLoading; }
    bool LoadingScreenVisible() const { return GetLoadingCanvas() && GetLoadingCanvas()->IsVisible(); }
    // Of what is loading now, from 0 to 1.
    float GetSceneLoadingProgress() const;

    // The place behind the menu and the levels, such as "BG01". An empty name takes the request back.
    void ChangeEnvironment(const std::string& environment, EnvironmentRequestor requestor);
    // The one that is wished for; it may still be loading.
    const std::string& CurrentEnvironment() const;
    EnvironmentRequestor CurrentRequestor() const;

    // Darkens the screen and vanishes when it is dark.
    void ShowFadeIn();
    float FadeAlpha() const { return m_sceneFade ? m_sceneFade->GetFadeAlpha() : 0; }

    // The next controller skips the start-up and shows this scene at once, without a loading screen: for developers.
    static void StartWith(std::string scene) { ms_firstScene = std::move(scene); }
    static bool SkipsStartUp() { return !ms_firstScene.empty(); }

    void WhenCreated() override;
    void WhenStarted() override;
    void EachFrame() override;

private:
    using Scenes = std::vector<engine::Ref<engine::Scene>>;
    struct SceneLoadingProgress {
        std::string SceneName;
        float Progress = 0;
    };
    // Counts what comes and goes, until its routine ends, however that happens.
    class Activity;

    static Scenes FindLoaded();
    const SceneRequirements* GetSceneRequirements(std::string_view scene) const;
    void LoadAlwaysRequiredScenes();
    void DoLoadScene(const std::string& scene);
    void LoadSceneAndRequirements(const SceneRequirements& entry, std::vector<std::string>& begun);
    void BeginLoad(const std::string& scene, bool makeActive);
    bool IsEssential(const engine::Scene& scene) const;
    void SetSceneLoadingProgress(const std::string& scene, float progress);

    LoadingScreenController* GetLoadingCanvas() const {
        return (m_nextLoadingCanvas ? m_nextLoadingCanvas : m_loadingCanvas).Get();
    }
    engine::Routine Start();
    engine::Routine LoadSceneAdditively(std::string scene, bool makeActive);
    engine::Routine Unload(Scenes scenes);
    engine::Routine DoChangeEnvironment();
    engine::Routine DoGC();
    void OpenAtOnce(const std::string& scene);
    bool IsReadyToShow() const;

    static inline std::string ms_firstScene;

    engine::Ref<LoadingScreenController> m_loadingCanvas;
    engine::Ref<LoadingScreenController> m_nextLoadingCanvas; // until it has gone
    engine::Ref<SceneTransitionFade> m_sceneFade;
    bool m_waitForBootScript = true;
    std::vector<SceneRequirements> m_scenes;

    State m_state = State::Idle;
    int m_currentlyLoading = 0; // loads, unloads and changes of the environment
    bool m_startedLoading = false;
    std::string m_destination; // is being loaded
    std::string m_nextDestination;
    std::map<std::string, std::vector<engine::Asset<engine::Template>>> m_templates; // of menu and levels, which take turns
    std::vector<SceneLoadingProgress> m_scenesLoading;
    float m_GarbageCollectionProgress = 0;
    bool m_hasEnvironment = false; // its scene has been asked for
    std::string m_loadedEnvironment;
    std::array<std::string, size_t(EnvironmentRequestor::Noof)> m_desiredEnvironment;
};

// Lets scene data change scenes.
class LoadScene final : public engine::Component {
public:
    static void Describe(engine::Describer<LoadScene>& type);
    void LoadSceneByName(std::string scene);
};

} // namespace game
