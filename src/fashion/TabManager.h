// The wardrobe's row of tabs: categories, and the kinds within each.
#pragma once
#include "engine/data/DesignerEvent.h"
#include "engine/data/Template.h"
#include "engine/display/Sprite.h"
#include "fashion/CatalogueTypes.h"
#include "framework/Singleton.h"

#include <map>

namespace engine {
class Button;
class Image;
class Toggle;
} // namespace engine

namespace game {

class Tab final : public engine::Component {
public:
    static void Describe(engine::Describer<Tab>& type);

    void Setup();
    void SetOn(bool isOn, bool triggerActive);
    void SetImage(const engine::Colour& colour, const engine::Asset<engine::Sprite>& sprite);
    // What choosing the tab does.
    void SetEvent(const engine::DesignerEvent<>& listener) { m_event = listener; }
    void BlurIcon();
    bool GetOn() const;
    bool IsLocked() const { return m_locked; }
    void Unlock();
    void SetLocked(std::string chapterId);
    void EnableNotificationIcon(bool on);
    engine::Toggle* GetToggle() const;

private:
    void Changed(bool isOn);
    void ExplainLock();

    engine::Ref<engine::Toggle> m_toggle;
    engine::Ref<engine::SceneObject> m_imageObject;
    engine::Ref<engine::SceneObject> m_highlight;
    engine::Ref<engine::SceneObject> m_notificationIcon;
    engine::Ref<engine::SceneObject> m_lockedMark;
    engine::Colour m_highlightedColour;
    engine::Colour m_defaultColour;
    engine::Colour m_disabledIconColour{0.45f, 0.55f, 0.58f, 1};
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Button> m_lockedButton;
    engine::DesignerEvent<> m_event;
    std::string m_lockedChapter; // that unlocks it; empty: nobody knows
    bool m_locked = false;
};

class TabManager final : public SceneSingleton<TabManager> {
public:
    enum class TabState : int32_t { Default, Shoes, Hair, Accessories, Head, Outfit, Makeup };
    struct TabActions {
        static void Describe(engine::Describer<TabActions>& type);

        engine::Asset<engine::Sprite> m_sprite;
        engine::Asset<engine::Sprite> m_hisSprite; // while the partner is dressed; none: the same
        engine::Colour m_colour;                   // transparent: no icon
        std::string m_subType;                     // what it leads to, for its mark
        engine::DesignerEvent<> m_event;
        std::string m_chapterType; // closed until the diary has come to it
    };
    struct TabVariant {
        static void Describe(engine::Describer<TabVariant>& type);

        std::vector<TabActions> m_tabs;
        engine::DesignerEvent<> m_tabsEnabled;
        engine::DesignerEvent<> m_tabsDisabled;
        int32_t m_defaultTab = -1;
    };
    static void Describe(engine::Describer<TabManager>& type);
    void WhenStarted() override;

    void ChangeState(TabState state);
    void PreviousState(bool clicked);
    void ClearPreviousStates();
    void RefreshTabNotificationIcons();
    void BlurTabs();
    TabState GetState() const { return m_currentState; }
    const std::vector<engine::Ref<Tab>>& GetTabs() const { return m_tabs; }

private:
    void SetupTabs(TabState newState, int setIndexActive, bool triggerActive, bool previous, bool triggerEvents);
    void SetupTab(Tab& tab, const TabActions& actions);
    // The chapter that opens the tab, also an empty one when nobody knows it; none for an open tab.
    static std::optional<std::string> FindLock(const std::string& chapterType);
    // What a tab leads to; nothing for a tab that shows all of its row.
    using Kind = std::pair<ItemType, std::optional<ItemSubType>>;
    static std::vector<Kind> FindKinds(TabState state, const std::string& subType);

    engine::Asset<engine::Template> m_tab;
    engine::Ref<engine::SceneObject> m_tabContainer;
    engine::Ref<engine::SceneObject> m_backButton; // shown below the first row
    std::map<TabState, TabVariant> m_events;
    TabState m_currentState = TabState::Default;
    std::vector<TabState> m_previousStates;
    std::vector<engine::Ref<Tab>> m_tabs;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::TabManager::TabState> {
    static constexpr EnumerationValue values[] = {{"Default", 0}, {"Shoes", 1},  {"Hair", 2},  {"Accessories", 3},
                                                  {"Head", 4},    {"Outfit", 5}, {"Makeup", 6}};
};
