// The bar below the menu, with a button for each screen.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/canvas/PointerEvents.h"
#include "framework/Singleton.h"

#include <vector>

namespace game {

// What happens to it is wired to its pointer events.
class BottomBarButton final : public engine::PointerEvents {
public:
    static void Describe(engine::Describer<BottomBarButton>& type);
    void WhenCreated() override { Setup(); }
    void WhenPointerEntered(engine::PointerEvent& event) override;
    void WhenPointerLeft(engine::PointerEvent& event) override;
    void WhenPointerDown(engine::PointerEvent& event) override;

    void Setup();
    void SelectThis();
    void ShowPressed(bool isPressed);

private:
    engine::Ref<engine::Animator> m_anim;
};

class BottomBarController final : public SceneSingleton<BottomBarController> {
public:
    // Who asks for a mark that something is new.
    enum class NotificationEnvironment { DailyChallengePanel, DanceProgress, Achievementspanel, StarProgress };
    struct BottomBarContainer {
        engine::Ref<BottomBarButton> Button;
        engine::Ref<engine::SceneObject> Exclaim;
        std::vector<NotificationEnvironment> Notifications;

        static void Describe(engine::Describer<BottomBarContainer>& type);
    };
    static void Describe(engine::Describer<BottomBarController>& type);
    void WhenEnabled() override;

    // Indices are those of the menu's screens.
    BottomBarButton* GetButton(int index) const;
    const std::vector<BottomBarContainer>& GetButtons() const { return m_buttonContainers; }
    BottomBarButton* GetCurrentButton() const { return m_currentButton.Get(); }
    int GetCurrentButtonIndex() const { return m_currentButtonIndex; }
    double GetTimeOfChoice() const { return m_timeOfChoice; } // real time, of the current button
    void SetCurrentButton(BottomBarButton* button);
    void SetCurrentButtonByValue(int index);
    int FindCurrentButtonIndex() const;
    // The mark shows while anybody asks for it.
    void EnableExclaim(int index, bool enable, NotificationEnvironment source);

private:
    engine::Ref<BottomBarButton> m_currentButton;
    std::vector<BottomBarContainer> m_buttonContainers;
    int m_currentButtonIndex = 0;
    double m_timeOfChoice = -1;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::BottomBarController::NotificationEnvironment> {
    static constexpr EnumerationValue values[] = {
        {"DailyChallengePanel", 0}, {"DanceProgress", 1}, {"Achievementspanel", 2}, {"StarProgress", 3}};
};
