// The developers' menu: the key D or three fingers open it. Scene data says what is in it. Players' builds have none.
#pragma once
#include "engine/canvas/Slider.h"
#include "engine/data/DesignerEvent.h"
#include "engine/data/Template.h"
#include "engine/text/Text.h"
#include "framework/Singleton.h"
#include "ui/DevTweakType.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

namespace game {

// The line of a switch: a slider, and its value beside it.
class DevOptionButton final : public engine::Component {
public:
    static void Describe(engine::Describer<DevOptionButton>& type);
    void SetupIntValue(float minimum, float maximum, float value) { SetupValue(minimum, maximum, value, 0); }
    void SetupFloatValue(float minimum, float maximum, float value) { SetupValue(minimum, maximum, value, 3); }
    engine::Slider& GetSlider() const { return *m_slider; }

private:
    void SetupValue(float minimum, float maximum, float value, int decimals);
    void ShowValue(float value);

    engine::Ref<engine::Slider> m_slider;
    engine::Ref<engine::Text> m_valueText;
    int m_decimals = 0;
};

class DevTools final : public SceneSingleton<DevTools> {
public:
    enum class DevEventType { Button, Bool, Int, Float };
    // A switch: a bool is 0 or 1.
    struct DevTweak {
        DevTweakType m_name = DevTweakType::InfiniteMatch3;
        float m_value = 0;
        float m_minValue = 0;
        float m_maxValue = 1;

        static void Describe(engine::Describer<DevTweak>& type);
    };
    // A line of a page: something to do, or the switch of that name.
    struct DevEvent {
        std::string m_name;
        DevEventType m_type = DevEventType::Button;
        engine::DesignerEvent<> m_event;

        static void Describe(engine::Describer<DevEvent>& type);
    };
    struct DevMenu {
        std::string m_itemName;
        std::vector<DevEvent> m_events;

        static void Describe(engine::Describer<DevMenu>& type);
    };
    static void Describe(engine::Describer<DevTools>& type);
    void WhenCreated() override;
    void EachFrame() override;

    // What is not listed reads as off, or 0.
    static bool GetDevBool(DevTweakType name) { return GetDevFloat(name) != 0; }
    static int GetDevInt(DevTweakType name) { return int(GetDevFloat(name)); }
    static float GetDevFloat(DevTweakType name);
    void SetDevBool(DevTweakType name, bool value) { SetDevFloat(name, value); }
    void SetDevFloat(DevTweakType name, float value);

    static bool IsActive();
    void Hide();
    void ToggleCanvas();

    // Of the page that is open; none when it has no such line.
    engine::SceneObject* FindLine(std::string_view name) const { return m_rows ? m_rows->FindChild(name) : nullptr; }
    // For a line that is touched until the wanted pool comes: the switch of its name is on while there is one, and its words say
    // which. Answers the name of the switch, or none.
    std::optional<std::string> FillInPoolResponse(engine::SceneObject& line, const std::string& pool,
                                                  const std::string& falseText, const std::string& truePrefix);

private:
    static DevTweak* FindTweak(DevTweakType name);
    void ShowPages();
    void ClearRows();
    void ShowPage(int index);
    void AddButton(const std::string& text, engine::Delegate<> whenClicked);
    void AddTweak(const DevEvent& line);
    void Choose(const std::pair<int, int>& line);
    void Slide(float value, DevTweakType name);
    void ShowStatistics();
    std::string GetFrameTimes() const;

    engine::Ref<engine::SceneObject> m_devToolsCanvas;
    engine::Ref<engine::SceneObject> m_rows; // gets a line of the present page each
    engine::Asset<engine::Template> m_devButton;
    engine::Asset<engine::Template> m_devSliderButton;
    engine::Ref<engine::Text> m_statistics;
    std::vector<DevMenu> m_devMenu;
    std::vector<DevTweak> m_tweaks;
    float m_deltaTime = 0; // of the last frames, smoothed
};

// While anybody blocks them, the keys of the developer menu do nothing.
class DevOptionsInputBlocker final : public engine::Component {
public:
    static void Describe(engine::Describer<DevOptionsInputBlocker>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;

    void BlockDebugInput() { ++ms_blockDebugInputLevel; }
    void UnblockDebugInput() { ms_blockDebugInputLevel = std::max(ms_blockDebugInputLevel - 1, 0); }
    static bool IsInputBlocked() { return ms_blockDebugInputLevel > 0; }

private:
    bool m_blockWhileEnabled = true;
    static inline int ms_blockDebugInputLevel = 0;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::DevTools::DevEventType> {
    static constexpr EnumerationValue values[] = {{"Button", 0}, {"Bool", 1}, {"Int", 2}, {"Float", 3}};
};
