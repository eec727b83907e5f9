/*
 * Moves the menu's screens, which lie side by side on one strip, by tap or by swipe. Both ways set
 * m_currentScreen, let Snap set up the move and raise the leave and enter events at once;
 * EachFrame then carries strip, camera and dancers along until MoveOn finds the move finished.
 * m_currentScreen is the goal, m_enteredScreen the last one entered and m_previousScreen the last
 * one arrived at, and they differ while the strip moves. The same frame loop holds the bars back
 * while a story is told and has the partner step aside for the wardrobe.
 */
#include "menu/MenuController.h"

#include "dance/AnimControlMain.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/core/Clock.h"
#include "engine/display/Screen.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/WardrobeController.h"
#include "framework/GeneralHelpers.h"
#include "framework/ParseEnum.h"
#include "menu/BottomBarController.h"
#include "menu/TopBarController.h"
#include "menu/UIInteraction.h"
#include "player/DiaryServices.h"
#include "services/SceneController.h"
#include "ui/CanvasGroupFader.h"
#include "ui/PopupManager.h"

#include <limits>

namespace game {

using engine::Clock;
using engine::Vector2;

void MenuController::ScreenController::Describe(engine::Describer<ScreenController>& type) {
    type.Field<&ScreenController::ScreenType>("ScreenType")
        .Field<&ScreenController::Canvas>("Canvas")
        .Field<&ScreenController::Container>("Container")
        .Field<&ScreenController::Mode>("Mode")
        .Field<&ScreenController::EnterEvent>("EnterEvent")
        .Field<&ScreenController::LeaveEvent>("LeaveEvent");
}

// The mode names the one part to be switched; any mode other than these two switches both.
void MenuController::ScreenController::SetState(bool enabled) const {
    if (Mode != SwitchMode::Container)
        GeneralHelpers::Enable(Canvas.Get(), enabled);
    if (Mode != SwitchMode::Canvas)
        GeneralHelpers::Enable(Container.Get(), enabled);
}

// LerpToScreen has overloads, and the cast picks the one that takes a MenuScreenType.
void MenuController::Describe(engine::Describer<MenuController>& type) {
    type.Base<Component>()
        .Field<&MenuController::m_rect>("m_rect")
        .Field<&MenuController::m_lerpTime>("m_lerpTime")
        .Field<&MenuController::m_lbottomBarAppearTime>("m_lbottomBarAppearTime")
        .Field<&MenuController::m_scrollSpeed>("m_scrollSpeed")
        .Field<&MenuController::m_snapDistance>("m_snapDistance")
        .Field<&MenuController::m_wardrobeNotification>("m_wardrobeNotification")
        .Field<&MenuController::m_canvasGroupFader>("m_canvasGroupFader")
        .Field<&MenuController::m_bottomBar>("m_bottomBar")
        .Field<&MenuController::m_screentEvents>("m_screentEvents")
        .Action("LerpToScreen", static_cast<void (MenuController::*)(MenuScreenType)>(&MenuController::LerpToScreen))
        .Action("HomeButtonClicked", &MenuController::HomeButtonClicked)
        .Action("EnableNeighbourScreens", &MenuController::EnableNeighbourScreens)
        .Action("SetCurrentScreen", &MenuController::SetCurrentScreen)
        .Action("SetPosition", &MenuController::SetPosition)
        .Action("SnapToClosest", &MenuController::SnapToClosest)
        .Action("StopWardrobe", &MenuController::StopWardrobe)
        .Action("Enable", &MenuController::Enable)
        .Action("EnableBottomBar", &MenuController::EnableBottomBar);
}

// Made at the first call and never destroyed, so listeners can come before any menu exists and
// leave as late as the end of the program.
engine::Event<>& MenuController::OnInstantiated() {
    static auto* const event = new engine::Event<>;
    return *event;
}
engine::Event<>& MenuController::OnLerpStarted() {
    static auto* const event = new engine::Event<>;
    return *event;
}

void MenuController::WhenCreated() {
    // A second menu removes itself before it registers anywhere.
    if (ms_instance)
        return engine::Destroy(static_cast<Component*>(this));
    ms_instance = this;
    WardrobeMenu::Set(this);
    EnableWardrobeNotification(false);
    // The wish is only read here; WhenStarted needs it again and clears it.
    const size_t first = size_t(ms_initialScreen < 0 ? SCREEN_HOME : ms_initialScreen);
    m_currentScreen = int(first); // whoever hears of it may ask
    OnInstantiated().Raise();
    if (first < m_screentEvents.size())
        m_screentEvents[first].EnterEvent.Raise();
}

void MenuController::WhenDestroyed() {
    // A surplus menu never registered, and must not unregister the one in use.
    if (&WardrobeMenu::Get() == this)
        WardrobeMenu::Set(nullptr);
}

void MenuController::WhenStarted() {
    if (!m_rect || m_screentEvents.empty())
        return;
    // Comes before the first snap, which needs the width to find its goal.
    FitToScreen();
    SetupWardrobeLerpPositions(ItemType::None);
    m_currentScreen = m_enteredScreen; // for the dancers the first one is a change too
    // The wish holds for one start; without a new one the next menu opens at home.
    const int first = std::exchange(ms_initialScreen, -1);
    SnapToScreen(first < 0 ? SCREEN_HOME : first, true);
    FollowStory();
}

void MenuController::FitToScreen() {
    if (!m_rect)
        return;
    if (auto* const canvas = m_rect->GetObject().GetComponentInParent<engine::Canvas>())
        m_width = canvas->GetRoot().GetRect().GetWidth();
    // Screen i is in view when the strip stands at -width * i: with a width of 1080, screen 2 is
    // at -2160. Start and end are both set there, so a move under way does not pull the strip back
    // to places of the old width.
    PlaceStrip(-m_width * float(m_currentScreen));
    m_startPos = m_endPos = m_rect->GetAnchoredPosition();
}

void MenuController::LerpToScreen(int screen, std::optional<CurrencyType> currency) {
    if (screen < 0 || screen >= int(m_screentEvents.size()))
        return;
    OnLerpStarted().Raise();
    SnapToScreen(screen, false);
    // Sent after the change: the goal is the new m_currentScreen, while the origin is
    // m_previousScreen, which changes only on arrival.
    SendSwapScreenAnalytic(true, currency);
}

// SetScreen goes first, as the steps after it read the goal from m_currentScreen. The new screen
// is switched on here because it may have been hidden after an earlier move.
void MenuController::SnapToScreen(int screen, bool instant) {
    SetScreen(screen);
    Snap(instant);
    CheckIfLeavingScreen();
    EnableTransitioningScreen(screen);
}

void MenuController::SetScreen(int screen) {
    const int before = std::exchange(m_currentScreen, screen);
    if (BottomBarController* const bar = BottomBarController::Instance())
        bar->SetCurrentButtonByValue(screen);
    // The routine gets both numbers by value, so a change made while the scene still loads is
    // reported as it was, whatever is chosen meanwhile.
    StartRoutine(TellDancers(screen, before));
}

engine::Routine MenuController::TellDancers(int screen, int before) {
    while (SceneController::IsLoading())
        co_yield engine::NextFrame();
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->SetMenuScreen(screen, before);
}

void MenuController::Snap(bool instant) {
    m_startPos = m_rect->GetAnchoredPosition();
    m_endPos = {-m_width * float(m_currentScreen), m_startPos.y};
    SetCurrentScreen();
    // An instant move is one whose time has already passed: it too ends in MoveOn, in the next
    // frame, with the same tidying up.
    m_timeStartedLerp = Clock::GetGameTime() - (instant ? double(m_lerpTime) : 0);
    // Snapping means that the strip itself moves. Lerping alone, as LerpToDialogueView sets it,
    // moves the camera and leaves the strip in place.
    m_isLerping = m_isSnapping = true;
}

// Quick players choose the next screen while the strip still moves: each one that was entered is left all the same.
void MenuController::CheckIfLeavingScreen() {
    const int left = std::exchange(m_enteredScreen, m_currentScreen);
    // A swipe that falls back to its own screen neither leaves nor enters anything.
    if (left == m_currentScreen)
        return;
    m_screentEvents[size_t(left)].LeaveEvent.Raise();
    m_screentEvents[size_t(m_currentScreen)].EnterEvent.Raise();
}

void MenuController::SendSwapScreenAnalytic(bool isTap, std::optional<CurrencyType> currency) const {
    std::string name = "To" + GetEnumName(UIInteraction::GetMenuScreen(m_currentScreen));
    if (currency)
        name += GetEnumName(*currency);
    UIInteraction::SendEvent(isTap ? UIInteraction::UIAction::Tap : UIInteraction::UIAction::Swipe,
                             UIInteraction::GetMenuScreen(m_previousScreen), name,
                             isTap ? UIInteraction::UIType::Button : UIInteraction::UIType::Swipeable);
}

void MenuController::HomeButtonClicked() {
    // The same button leads home from elsewhere and starts play once home is the current screen.
    if (m_currentScreen != SCREEN_HOME)
        return LerpToScreen(SCREEN_HOME);
    UIInteraction::SendEvent(UIInteraction::UIAction::Tap, UIInteraction::UILocation::Home, "PlayButton",
                             UIInteraction::UIType::Button);
    DiaryServices::Get().PlayButtonPressed();
}

void MenuController::PlaceStrip(float x) {
    m_rect->SetAnchoredPosition({x, m_rect->GetAnchoredPosition().y});
}

// Long swipes reach beyond the neighbours, and a move that ended under the finger has switched these off again.
void MenuController::EnableScreensInSight() {
    // With a width of 1000 and the strip at -1300, screens 1 and 2 are in sight. Past the last
    // screen the second call does nothing.
    const int first = int(-m_rect->GetAnchoredPosition().x / m_width);
    EnableTransitioningScreen(first);
    EnableTransitioningScreen(first + 1);
}

void MenuController::SetPosition(engine::PointerEvent& event) {
    if (!m_enabled || m_isLerping || !m_rect)
        return;
    // Four screens of width 1000 let the strip move between -3000 and 0, so it cannot be dragged
    // past either end.
    const float furthest = -m_width * float(m_screentEvents.size() - 1);
    const float x = m_rect->GetAnchoredPosition().x + event.delta.x * (m_scrollSpeed / engine::Screen::GetSize().x);
    PlaceStrip(std::clamp(x, furthest, 0.f));
    // The distance from the current screen's resting place; negative means towards the next
    // screen. With a width of 1000, -250 gives the camera the next screen, 0.25 and direction 1.
    const float offset = m_rect->GetAnchoredPosition().x + m_width * float(m_currentScreen);
    if (offset == 0)
        return;
    EnableScreensInSight();
    const int direction = offset < 0 ? 1 : -1;
    if (CharacterCameraController* const camera = GetCharacterCamera())
        camera->SetCameraPositionMenu(m_currentScreen + direction, offset / -m_width, float(direction));
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->ResetCharacterRotation(std::abs(offset / m_width), false);
}

void MenuController::SnapToClosest(engine::PointerEvent& event) {
    if (m_isSnapping)
        return; // it is on its way already, and begins no new one
    // While only the camera moves this chooses nothing, and the strip snaps back to the current
    // screen.
    GetClosest(event);
    Snap(false);
    CheckIfLeavingScreen();
    SendSwapScreenAnalytic(false, std::nullopt);
}

void MenuController::GetClosest(const engine::PointerEvent& event) {
    if (m_isLerping)
        return;
    // Favours the direction of the swipe, so less than half a screen is enough. With width 1000,
    // snap distance 4 and the strip dragged left to -300, the bias is -250: screen 0 is 550 away
    // and screen 1 only 450, so screen 1 wins. No movement at the end counts as leftwards.
    const float bias = m_width / m_snapDistance * (event.delta.x > 0 ? 1.f : -1.f);
    int closest = 0;
    float shortest = std::numeric_limits<float>::max();
    for (int i = 0; i < int(m_screentEvents.size()); ++i) {
        const float distance = std::abs(m_width * float(i) + m_rect->GetAnchoredPosition().x + bias);
        if (distance >= shortest)
            continue;
        shortest = distance;
        closest = i;
    }
    SetScreen(closest);
}

void MenuController::EachFrame() {
    PlacePartner();
    // The flag should be the opposite of being at rest, so equal values mean that the story has
    // begun or ended since. While a scene loads the bars are left as they are.
    if (m_isStoryTold == DiaryServices::Get().IsMenuAtRest() && !SceneController::IsLoading())
        FollowStory();
    if (m_isLerping)
        MoveOn();
    if (m_showBottomBar)
        SlideBottomBar();
}

void MenuController::MoveOn() {
    const float t = m_lerpTime > 0 ? float(Clock::GetGameTime() - m_timeStartedLerp) / m_lerpTime : 1;
    if (m_isSnapping)
        m_rect->SetAnchoredPosition(engine::Lerp(m_startPos, m_endPos, t));
    if (CharacterCameraController* const camera = GetCharacterCamera())
        camera->LerpCamera(t);
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->ResetCharacterRotation(t, true);
    if (t < 1)
        return;
    m_isLerping = m_isSnapping = false;
    // Only on arrival does the goal become the origin for the next analytics event. Until then the
    // screens passed on the way stay switched on.
    m_previousScreen = m_currentScreen;
    DisableHiddenScreens();
}

void MenuController::FollowStory() {
    m_isStoryTold = !DiaryServices::Get().IsMenuAtRest();
    SetBars(!m_isStoryTold);
}

void MenuController::EnableBars() {
    // Others may ask for the bars at any time, but a story that is being told keeps them away.
    if (!m_isStoryTold)
        SetBars(true);
}

void MenuController::SetBars(bool enable) {
    if (TopBarController* const bar = TopBarController::Instance())
        bar->EnableTopBarInteractable(enable);
    EnableBottomBar(enable);
}

// Hiding is immediate, showing is a slide that SlideBottomBar carries out. The bar counts as
// hidden until the slide is over, and a repeated call matches no case, so the resting place is
// never overwritten with the hidden one. While the bar is locked nothing changes.
void MenuController::EnableBottomBar(bool enable) {
    static constexpr float kHiddenBelow = 450;
    if (m_bottomBarLocked || !m_bottomBar)
        return;
    if (enable && m_bottomBarIsHidden && !m_showBottomBar) {
        m_showBottomBar = true;
        m_timeStartedShowingBottomBar = Clock::GetGameTime();
    } else if (!enable && m_showBottomBar) { // it has only begun to come
        m_showBottomBar = false;
        m_bottomBar->SetAnchoredPosition(m_newBottomBarAnchoredPosition);
    } else if (!enable && !m_bottomBarIsHidden) {
        m_bottomBarIsHidden = true;
        m_oldBottomBarAnchoredPosition = m_bottomBar->GetAnchoredPosition();
        m_newBottomBarAnchoredPosition = m_oldBottomBarAnchoredPosition - Vector2(0, kHiddenBelow);
        m_bottomBar->SetAnchoredPosition(m_newBottomBarAnchoredPosition);
    }
}

void MenuController::SlideBottomBar() {
    // The start is put off as long as the bar is inactive, so that the slide is not over before
    // anyone can see it.
    if (!m_bottomBar->GetObject().IsActiveInHierarchy()) {
        m_timeStartedShowingBottomBar = Clock::GetGameTime();
        return;
    }
    const float passed = float(Clock::GetGameTime() - m_timeStartedShowingBottomBar);
    const float t = m_lbottomBarAppearTime > 0 ? passed / m_lbottomBarAppearTime : 1;
    m_bottomBar->SetAnchoredPosition(engine::Lerp(m_newBottomBarAnchoredPosition, m_oldBottomBarAnchoredPosition, t));
    if (t >= 1)
        m_bottomBarIsHidden = m_showBottomBar = false;
}

bool MenuController::IsMenuVisible() const {
    return !(m_canvasGroupFader && m_canvasGroupFader->FadingOrFadedOut()) && !DiaryServices::Get().IsShowingTransition();
}

// Also answers no when there is no menu at all.
bool MenuController::IsFree() {
    return Instance() && Instance()->IsMenuVisible() && DiaryServices::Get().IsReadyToPlayLevel() &&
           !PopupManager::IsSceneCovered();
}

const MenuController::ScreenController* MenuController::GetScreenEvent(MenuScreenType type) const {
    for (const ScreenController& screen : m_screentEvents)
        if (screen.ScreenType == type)
            return &screen;
    return nullptr;
}

// Ignores numbers out of range, so callers may ask for neighbours at either end of the strip.
void MenuController::EnableTransitioningScreen(int screen) {
    if (screen >= 0 && screen < int(m_screentEvents.size()))
        m_screentEvents[size_t(screen)].SetState(true);
}

void MenuController::EnableNeighbourScreens() {
    EnableTransitioningScreen(m_currentScreen - 1);
    EnableTransitioningScreen(m_currentScreen + 1);
}

void MenuController::DisableHiddenScreens() {
    for (size_t i = 0; i < m_screentEvents.size(); ++i)
        m_screentEvents[i].SetState(int(i) == m_currentScreen);
}

void MenuController::EnableWardrobeNotification(bool enable) {
    GeneralHelpers::Enable(m_wardrobeNotification.Get(), enable);
}

CharacterCameraController* MenuController::GetCharacterCamera() {
    return CharacterCameraController::Instance();
}

// Does not change m_currentScreen, but prepares the camera for it; MoveOn then leads the camera
// there.
void MenuController::SetCurrentScreen() {
    if (CharacterCameraController* const camera = GetCharacterCamera())
        camera->SetupLerpPositions(m_currentScreen);
}

void MenuController::LerpForDressRecommendation(RecommendationEnvironment environment) {
    // The camera gets its goal before LerpToDialogueView restarts the clock. The dancers' step
    // starts along with it.
    if (CharacterCameraController* const camera = GetCharacterCamera())
        camera->SetupLerpForDressRecommendation(int(environment));
    LerpToDialogueView();
    WardrobeAnimationStart();
}

void MenuController::LerpOutOfDressRecommendation(RecommendationEnvironment environment) {
    if (CharacterCameraController* const camera = GetCharacterCamera())
        camera->SetupLerpOutOfDressRecommendation(int(environment));
    LerpToDialogueView();
    WardrobeAnimationEnd();
}

void MenuController::SetupWardrobeLerpPositions(ItemType type) {
    CharacterCameraController* const camera = GetCharacterCamera();
    if (!camera)
        return;
    camera->SetupWardrobeLerpPositions(type);
    if (m_currentScreen != SCREEN_WARDROBE) // the player has left already: it looks there the next time
        camera->SetupLerpPositions(m_currentScreen);
    LerpToDialogueView();
}

// A strip that is on its way goes on from where it is.
void MenuController::LerpToDialogueView() {
    if (m_rect)
        m_startPos = m_rect->GetAnchoredPosition();
    // Restarts the time for everything that moves, the strip included; m_isSnapping stays as it
    // was, so a resting strip does not begin to move.
    m_timeStartedLerp = Clock::GetGameTime();
    m_isLerping = true;
}

void MenuController::WardrobeAnimationStart() {
    AnimControlMain* const dancers = AnimControlMain::Instance();
    if (!dancers)
        return;
    dancers->WardrobeAnimationStart();
    m_timeStartedWardrobeAnim = Clock::GetGameTime();
}

void MenuController::WardrobeAnimationEnd() {
    AnimControlMain* const dancers = AnimControlMain::Instance();
    if (!dancers)
        return;
    dancers->WardrobeAnimationEnd();
    m_timeStartedWardrobeAnim = Clock::GetGameTime();
}

bool MenuController::IsWardrobeAnimationInProgress() const {
    static constexpr double kStepAside = 3;
    // A step begun at second 10 counts as under way until second 13. Steps in both directions
    // share this one time.
    return Clock::GetGameTime() - m_timeStartedWardrobeAnim < kStepAside;
}

// In the wardrobe each of the two has the picture to themselves. A step is finished before the next one.
void MenuController::PlacePartner() {
    const bool isWanted = !IsLeavingWardrobe();
    // A change of mind during a step is not lost: the comparison is made again each frame and acts
    // once the time is over. Steps begun for a dress recommendation hold it up as well.
    if (isWanted == m_partnerIsAside || IsWardrobeAnimationInProgress())
        return;
    m_partnerIsAside = isWanted;
    if (isWanted)
        WardrobeAnimationStart();
    else
        WardrobeAnimationEnd();
}

void MenuController::StopWardrobe() {
    if (WardrobeController* const wardrobe = WardrobeController::Instance())
        wardrobe->BuyPendingItems();
}

} // namespace game
