#include "menu/MenuController.h"
#include "engine/EngineTypes.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/core/RectTransform.h"
#include "menu/BottomBarController.h"
#include "menu/MenuTypes.h"
#include "services/ServiceTypes.h"
#include "support/SceneText.h"
#include "support/TestGame.h"
#include "ui/UiTypes.h"

using engine::FindObjectByName;
using game::MenuController;

namespace {

// Five screens without anything on them.
class Hub : public test::Game {
protected:
    MenuController& Open() {
        engine::RegisterEngineTypes();
        game::RegisterServiceTypes();
        game::RegisterUiTypes();
        game::RegisterMenuTypes();
        test::LoadSceneText(R"([{
            "name": "Hub", "rect": "stretch", "Canvas": {},
            "MenuController": {"m_rect": "Strip", "m_bottomBar": "BottomBar", "m_screentEvents": [
                {"ScreenType": "Progress", "Container": "Strip/Progress"},
                {"ScreenType": "Tournament", "Container": "Strip/Tournament"},
                {"ScreenType": "Play", "Container": "Strip/Play", "LeaveEvent": {"target": "Left", "action": "SetActive", "argument": true}},
                {"ScreenType": "Wardrobe", "Container": "Strip/Wardrobe", "EnterEvent": {"target": "Entered", "action": "SetActive", "argument": true}},
                {"ScreenType": "Shop", "Container": "Strip/Shop"}]},
            "children": [
                {"name": "Strip", "rect": {"anchor": "stretch-left", "width": 5400}, "children": [
                    {"name": "Progress"}, {"name": "Tournament"}, {"name": "Play"}, {"name": "Wardrobe"}, {"name": "Shop"}]},
                {"name": "Left", "active": false}, {"name": "Entered", "active": false},
                {"template": "BottomBar", "at": {
                    "Buttons/Play": {"BottomBarButton": {"down": {"target": "/Hub", "action": "HomeButtonClicked"}}},
                    "Buttons/Shop": {"BottomBarButton": {"down": {"target": "/Hub", "action": "LerpToScreen", "argument": "Shop"}}}}}
            ]}])");
        RunFrames(2);
        return *MenuController::Instance();
    }

    float GetStrip() const { return FindObjectByName("Strip")->FindRect()->GetAnchoredPosition().x; }
    static std::string GetActiveScreens() {
        std::string names;
        for (const engine::SceneObject* screen : FindObjectByName("Strip")->GetChildren())
            names += screen->IsActiveSelf() ? screen->GetName() + " " : "";
        return names;
    }
    void Press(const char* button) {
        engine::PointerEvent event;
        FindObjectByName("BottomBar")->FindChild(std::string("Buttons/") + button)->GetComponent<game::BottomBarButton>()->WhenPointerDown(event);
        RunSeconds(0.4);
    }

    MenuController& menu = Open();
};

TEST_F(Hub, BeginsOnThePlayScreenOrWhereItIsTold) {
    EXPECT_EQ(menu.GetCurrentScreen(), MenuController::SCREEN_HOME);
    EXPECT_EQ(GetStrip(), -2160);
    EXPECT_EQ(GetActiveScreens(), "Play ");
}

TEST_F(Hub, RestsOnTheScreenThatASwipeLeadsTo) {
    struct Case {
        const char* what;
        float way;      // of the finger, in pixels
        float lastStep; // to the right
        int expected;
    };
    // A finger that crosses the screen moves the strip by 1500.
    const Case cases[] = {{"far to the left", -400, -5, 3},   {"far to the right", 400, 5, 1}, {"a little to the right", 160, 5, 1},
                          {"and back a little", 160, -5, 2}, {"hardly at all", 60, 5, 2},     {"to the right and at rest", 160, 0, 2}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        menu.SnapToScreen(MenuController::SCREEN_HOME, true);
        RunFrames(2);
        engine::PointerEvent event;
        event.delta = {each.way, 0};
        menu.SetPosition(event);
        event.delta = {each.lastStep, 0};
        menu.SnapToClosest(event);
        RunSeconds(0.4);
        EXPECT_EQ(menu.GetCurrentScreen(), each.expected);
        EXPECT_EQ(GetStrip(), -1080.f * float(each.expected));
        EXPECT_FALSE(menu.IsLerping());
    }
}

TEST_F(Hub, TellsScreensThatThePlayerComesAndGoes) {
    menu.LerpToScreen(MenuController::SCREEN_WARDROBE);
    RunSeconds(0.1);
    EXPECT_EQ(GetActiveScreens(), "Play Wardrobe ");
    RunSeconds(0.3);
    EXPECT_EQ(GetActiveScreens(), "Wardrobe ");
    EXPECT_TRUE(FindObjectByName("Left") && FindObjectByName("Entered"));
    menu.LerpToScreen(17);
    EXPECT_EQ(menu.GetCurrentScreen(), MenuController::SCREEN_WARDROBE);
}

TEST_F(Hub, IsLedByItsBar) {
    Press("Shop");
    EXPECT_EQ(menu.GetCurrentScreen(), MenuController::SCREEN_SHOP);
    Press("Shop"); // the selected one leads back
    EXPECT_EQ(menu.GetCurrentScreen(), MenuController::SCREEN_HOME);
    EXPECT_EQ(game::BottomBarController::Instance()->GetCurrentButtonIndex(), MenuController::SCREEN_HOME);

    const engine::RectTransform& bar = *FindObjectByName("BottomBar")->FindRect();
    const float shown = bar.GetAnchoredPosition().y;
    menu.EnableBottomBar(false);
    menu.EnableBottomBar(false);
    EXPECT_EQ(bar.GetAnchoredPosition().y, shown - 450);
    menu.LockBottomBar(true);
    menu.EnableBottomBar(true);
    RunSeconds(1);
    EXPECT_TRUE(menu.IsBottomBarHidden());
    menu.LockBottomBar(false);
    menu.EnableBottomBar(true);
    RunSeconds(1);
    EXPECT_EQ(bar.GetAnchoredPosition().y, shown);
}

TEST_F(Hub, MarksAScreenWhileAnybodyAsksForIt) {
    using From = game::BottomBarController::NotificationEnvironment;
    game::BottomBarController& bar = *game::BottomBarController::Instance();
    const auto isMarked = [&] { return bar.GetButtons()[0].Exclaim->IsActiveSelf(); };
    bar.EnableExclaim(0, true, From::DanceProgress);
    bar.EnableExclaim(0, true, From::DanceProgress);
    bar.EnableExclaim(0, true, From::StarProgress);
    bar.EnableExclaim(0, false, From::DanceProgress);
    EXPECT_TRUE(isMarked());
    bar.EnableExclaim(0, false, From::StarProgress);
    EXPECT_FALSE(isMarked());
    bar.EnableExclaim(9, true, From::StarProgress);
}

} // namespace
