// Brings the current step of the tutorials to the step content of the scenes that are there.
#pragma once
#include "framework/Singleton.h"

#include <map>
#include <string>
#include <vector>

namespace game {

class AdaptiveContentBase;
class BoardManager;

// The parent of all step content that belongs to one kind of scene.
class FtueSceneController final : public engine::Component {
public:
    static void Describe(engine::Describer<FtueSceneController>& type);
    void WhenCreated() override;

    // For step content that is not below it. True when one of its steps is current: it begins at once.
    bool Register(AdaptiveContentBase& content);
    void Unregister(const AdaptiveContentBase& content);

    bool IsActiveInScene() const { return m_activeInScene; }
    // The scene is there now: what its steps do begins with their start events.
    void OnSceneEnter();
    // Another step is current.
    void EnterNewState();
    void ExitOldState();

private:
    void RememberSteps();
    std::vector<AdaptiveContentBase*> FindContents(const std::vector<std::string>& bindings) const;

    void Add(AdaptiveContentBase& content);

    std::multimap<std::string, engine::Ref<AdaptiveContentBase>, std::less<>> m_adaptiveContents; // by binding
    std::vector<std::string> m_cachedFtueState;                                                   // the binding that was entered
    std::vector<std::string> m_ftueAnalyticIds;                                                   // and those beside it
    bool m_activeInScene = false;
};

class AdaptiveContentMessenger final : public SceneSingleton<AdaptiveContentMessenger> {
public:
    static void Describe(engine::Describer<AdaptiveContentMessenger>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;

    void EnterNewState();
    // Step content that lies in a scene of its own comes and goes with that. True when it begins at once.
    bool RegisterAdaptiveContent(AdaptiveContentBase& content) { return m_control && m_control->Register(content); }
    void Unregister(const AdaptiveContentBase& content);

    // The level that is being played; none outside levels.
    static inline engine::Ref<BoardManager> CachedBoardManager;

private:
    void Listen(bool on);
    void MenuEntered();
    void LevelEntered(BoardManager& level);
    static void CleanUp();
    bool DiaryUpdated();

    engine::Ref<FtueSceneController> m_control; // whatever the scene
    engine::Ref<FtueSceneController> m_menu;
    engine::Ref<FtueSceneController> m_game;
    engine::Ref<FtueSceneController> m_diary;
};

} // namespace game
