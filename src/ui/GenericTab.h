// Tabs: one page at a time.
#pragma once
#include "engine/canvas/Canvas.h"
#include "services/PlayAudio.h"

#include <vector>

namespace game {

// One page, as lists of objects and components that go on and off together. It doesn't know about
// other tabs; that only one is open is up to the manager.
class GenericTab final : public engine::Component {
public:
    static void Describe(engine::Describer<GenericTab>& type);
    void Select() { Show(true); }
    void Deselect() { Show(false); }

private:
    void Show(bool isShown);

    std::vector<engine::Ref<engine::SceneObject>> m_objects; // its page
    std::vector<engine::Ref<engine::Component>> m_components;
};

class GenericTabManager final : public engine::Component {
public:
    // Decides about the sound: only UserInput plays it, so the first tab opens silently.
    enum class TabSelectReason { Startup, UserInput };
    static void Describe(engine::Describer<GenericTabManager>& type);
    void WhenCreated() override;
    void WhenStarted() override;

    // Calling Select or Deselect on a tab directly would leave m_currentTab out of date.
    void SelectTab(GenericTab* tab, TabSelectReason reason);
    void UserSelectTab(engine::Ref<GenericTab> tab) { SelectTab(tab.Get(), TabSelectReason::UserInput); }

private:
    engine::Routine SelectFirst();

    std::vector<engine::Ref<GenericTab>> m_tabs;
    engine::Ref<GenericTab> m_defaultTab; // shown once the story is loaded and the canvas is there
    engine::Ref<engine::Canvas> m_parentCanvas;
    engine::Ref<PlayGeneralAudio> m_audio;
    // None until the first selection, which is how SelectFirst knows that nobody was quicker.
    engine::Ref<GenericTab> m_currentTab;
};

} // namespace game
