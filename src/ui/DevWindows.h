// Windows of the developers' menu: what the game says of itself, what lies under the finger, which part of the screen is safe.
#pragma once
#include "engine/core/RectTransform.h"
#include "engine/data/Template.h"
#include "engine/text/Text.h"
#include "framework/InstantMessageSystem.h"

#include <string>
#include <vector>

namespace game {

// The latest lines that anybody has sent with its message.
class DebugOutputWindow final : public engine::Component {
public:
    static void Describe(engine::Describer<DebugOutputWindow>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    void Enable(bool enable);
    void AddText(const std::string& text);

private:
    // "ENABLE" and "DISABLE" show and hide the window.
    bool Receive(const InstantMessageSystem::Parameters* parameters);

    engine::Ref<engine::SceneObject> m_rootObject;
    engine::Ref<engine::SceneObject> m_referenceLine;
    int m_noofLines = 12;
    std::string m_message;
    std::vector<engine::Ref<engine::SceneObject>> m_objects;
    size_t m_currentLine = 0;
};

// While it is there, sends that window what the game logs.
class LogMessages final : public engine::Component {
public:
    static void Describe(engine::Describer<LogMessages>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;

private:
    std::string m_message;
};

// The reports of crashes that the player's folder keeps.
class Crashes final : public engine::Component {
public:
    static void Describe(engine::Describer<Crashes>& type);
    void EnableReport(); // and again: no more

private:
    void ShowReports();
    void LogReport(const std::string& file);
    void RemoveReport(const std::string& file);

    engine::Ref<engine::SceneObject> m_window;
    engine::Ref<engine::SceneObject> m_rows;
    engine::Asset<engine::Template> m_row; // its buttons are "Log" and "Remove"
    bool m_showing = false;
};

// Names everything under the pointer, the front one first.
class UIDebugger final : public engine::Component {
public:
    static void Describe(engine::Describer<UIDebugger>& type);
    void EachFrame() override;
    void ToggleDebugger();

private:
    engine::Ref<engine::Text> m_text;
    bool m_active = false;
};

// Shows and hides the safe area, with its figures.
class DevSafeArea final : public engine::Component {
public:
    // A screen whose safe part is known, for desks that can't tell.
    struct Resolutions {
        static void Describe(engine::Describer<Resolutions>& type);

        std::string m_name;
        engine::Vector2 m_screenSize{0, 0};
        engine::Vector2 m_safeAreaSize{0, 0};
        engine::Vector2 m_safeAreaPosition{0, 0};
    };
    static void Describe(engine::Describer<DevSafeArea>& type);
    void ApplySafeArea();

private:
    void CheckForSpecialResolutions(engine::Vector2 screen, engine::Rect& safe) const;

    std::vector<Resolutions> m_specialResolutions;
    engine::Ref<engine::RectTransform> m_safeArea;
    engine::Ref<engine::Text> m_screenSizeText;
    engine::Ref<engine::Text> m_screenSafeAreaText;
};

// Shows one of two logos of the start, with nothing else on the screen until it has gone.
class TestLogoSpawner final : public engine::Component {
public:
    static void Describe(engine::Describer<TestLogoSpawner>& type);
    void EachFrame() override;
    void SpawnFirst() { Spawn(m_firstLogo.Get()); }
    void SpawnSecond() { Spawn(m_secondLogo.Get()); }
    void Remove() { engine::Destroy(m_spawned.Get()); }

private:
    void Spawn(engine::SceneObject* logo);

    engine::Ref<engine::SceneObject> m_firstLogo; // they go by themselves or have themselves removed
    engine::Ref<engine::SceneObject> m_secondLogo;
    engine::Ref<engine::SceneObject> m_ui;
    engine::Ref<engine::SceneObject> m_spawned;
    bool m_isShowing = false;
};

} // namespace game
