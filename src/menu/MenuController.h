// The menu: five screens side by side on a strip that the player swipes or moves by the bottom bar.
#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/core/RectTransform.h"
#include "engine/data/DesignerEvent.h"
#include "fashion/WardrobeMenu.h"
#include "player/CurrencyType.h"
#include "ui/MenuScreenType.h"

#include <optional>
#include <vector>

namespace game {

class CanvasGroupFader;
class CharacterCameraController;

class MenuController final : public engine::Component, private WardrobeMenu {
public:
    static constexpr int SCREEN_SOCIAL = 0;
    static constexpr int SCREEN_TOURNAMENTS = 1;
    static constexpr int SCREEN_HOME = 2;
    static constexpr int SCREEN_WARDROBE = 3;
    static constexpr int SCREEN_SHOP = 4;

    // What shows and hides a screen.
    enum class SwitchMode { Canvas, Container, Both };
    struct ScreenController {
        MenuScreenType ScreenType = MenuScreenType::Any;
        engine::Ref<engine::Canvas> Canvas;
        engine::Ref<engine::SceneObject> Container;
        SwitchMode Mode = SwitchMode::Both;
        engine::DesignerEvent<> EnterEvent;
        engine::DesignerEvent<> LeaveEvent;

        static void Describe(engine::Describer<ScreenController>& type);
        void SetState(bool enabled) const;
    };

    static void Describe(engine::Describer<MenuController>& type);

    // The menu that is there, or none.
    static MenuController* Instance() { return ms_instance.Get(); }
    // The menu that opens next begins on this screen instead of the play screen.
    static void SetInitialScreen(int screen) { ms_initialScreen = screen; }
    static engine::Event<>& OnInstantiated();
    static engine::Event<>& OnLerpStarted(); // a screen was chosen, by other means than a swipe

    // Goes to that screen; to the shop, also for a currency that the player lacks.
    void LerpToScreen(int screen) { LerpToScreen(screen, std::nullopt); }
    void LerpToScreen(MenuScreenType screen) { LerpToScreen(int(screen)); }
    void LerpToScreen(int screen, std::optional<CurrencyType> currency);
    void SnapToScreen(int screen, bool instant);
    int GetCurrentScreen() const { return m_currentScreen; }
    bool IsLerping() const { return m_isLerping; }
    // The button in the middle of the bar: back to the play screen, and there the next level.
    void HomeButtonClicked();

    // The strip follows the finger, and rests on the nearest screen when it is let go.
    void SetPosition(engine::PointerEvent& event);
    void SnapToClosest(engine::PointerEvent& event);
    // Whether swipes move the strip.
    void Enable(bool enable) { m_enabled = enable; }

    // While the story is told the bars are off, whoever would like them on.
    void EnableBars();
    void DisableBars() { SetBars(false); }
    void EnableBottomBar(bool enable);
    // A locked bar stays as it is.
    void LockBottomBar(bool lock) { m_bottomBarLocked = lock; }
    bool IsBottomBarHidden() const { return m_bottomBarIsHidden; }
    // Whether nothing hides the menu's interface, such as the story's transitions.
    bool IsMenuVisible() const;
    // The menu is at rest: the story waits for the player, and nothing covers any of its pages. Who needs more than that asks on.
    static bool IsFree();

    std::vector<ScreenController>& GetScreenEvents() { return m_screentEvents; }
    const ScreenController* GetScreenEvent(MenuScreenType type) const;
    // The component of the screen of that type, such as GetScreen<ShopScreen>(MenuScreenType::Shop); or none.
    template <class T>
    T* GetScreen(MenuScreenType type) const {
        const ScreenController* const screen = GetScreenEvent(type);
        return screen && screen->Container ? screen->Container->GetComponentInChildren<T>(true) : nullptr;
    }
    void EnableTransitioningScreen(int screen);
    void EnableNeighbourScreens();
    void DisableHiddenScreens();

    void EnableWardrobeNotification(bool enable) override;
    // Moves of the camera alone.
    static CharacterCameraController* GetCharacterCamera();
    void SetCurrentScreen();
    void LerpForDressRecommendation(RecommendationEnvironment environment) override;
    void LerpOutOfDressRecommendation(RecommendationEnvironment environment) override;
    void SetupWardrobeLerpPositions(ItemType type) override;
    void LerpToDialogueView(); // to a place that the caller has set up
    void WardrobeAnimationStart();
    void WardrobeAnimationEnd();
    bool IsWardrobeAnimationInProgress() const;
    // What is tried on and not paid for goes back: a popup says so.
    void StopWardrobe();

    void WhenCreated() override;
    void WhenStarted() override;
    // The open screen fills the display, at once.
    void FitToScreen();
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    bool IsLeavingWardrobe() const override { return m_currentScreen != int(MenuScreenType::Wardrobe); }
    void PlacePartner();
    void FollowStory();
    void SetBars(bool enable);
    void SetScreen(int screen);
    engine::Routine TellDancers(int screen, int before);
    void Snap(bool instant);
    void GetClosest(const engine::PointerEvent& event);
    void CheckIfLeavingScreen();
    void SendSwapScreenAnalytic(bool isTap, std::optional<CurrencyType> currency) const;
    void PlaceStrip(float x);
    void EnableScreensInSight();
    void MoveOn();
    void SlideBottomBar();

    static inline engine::Ref<MenuController> ms_instance;
    static inline int ms_initialScreen = -1;

    engine::Ref<engine::RectTransform> m_rect; // the strip
    float m_lerpTime = 0.25f;
    float m_lbottomBarAppearTime = 0.5f;
    float m_scrollSpeed = 1500; // how far the strip moves for a finger that crosses the screen
    float m_snapDistance = 3;
    engine::Ref<engine::SceneObject> m_wardrobeNotification;
    engine::Ref<CanvasGroupFader> m_canvasGroupFader;
    engine::Ref<engine::RectTransform> m_bottomBar;
    std::vector<ScreenController> m_screentEvents;

    bool m_enabled = true;
    float m_width = 900; // of a screen
    engine::Vector2 m_startPos{0, 0};
    engine::Vector2 m_endPos{0, 0};
    double m_timeStartedLerp = 0;
    double m_timeStartedWardrobeAnim = -100;
    bool m_partnerIsAside = false;
    bool m_isLerping = false;  // the camera moves
    bool m_isSnapping = false; // and the strip with it
    double m_timeStartedShowingBottomBar = 0;
    int m_previousScreen = 0; // where the latest finished move ended
    int m_enteredScreen = 0;  // the one that was told last that the player came
    int m_currentScreen = 0;
    engine::Vector2 m_oldBottomBarAnchoredPosition{0, 0};
    engine::Vector2 m_newBottomBarAnchoredPosition{0, 0};
    bool m_isStoryTold = false; // and the player waits
    bool m_bottomBarIsHidden = false;
    bool m_showBottomBar = false; // it slides in
    bool m_bottomBarLocked = false;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::MenuController::SwitchMode> {
    static constexpr EnumerationValue values[] = {{"Canvas", 0}, {"Container", 1}, {"Both", 2}};
};
