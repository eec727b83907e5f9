/*
 * Builds a menu of five empty screens on one wide strip and moves it by direct calls, drag events,
 * queued touches and the bottom bar. The strip's position, the active screens and two marker
 * objects switched by enter and leave events show what happened. Screen n rests at -1080 * n, so
 * most checks are plain arithmetic on that. Movements take time, and a test has to run the game on
 * before it looks at where they end.
 */
#include "menu/MenuController.h"
#include "engine/EngineTypes.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/ScrollView.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Transform.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/FashionTypes.h"
#include "menu/BottomBarController.h"
#include "menu/MenuDragController.h"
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
    // Registers the types before the scene text names them, and runs two frames so that the
    // components have started when a test gets the menu.
    MenuController& Open() {
        engine::RegisterEngineTypes();
        game::RegisterServiceTypes();
        game::RegisterUiTypes();
        game::RegisterMenuTypes();
        // The strip is 5400 wide, 5 * 1080, and its drag events go to the controller on its
        // parent. Play turns Left on when it is left, Wardrobe turns Entered on and off, and both
        // start inactive. Shop has a scrolling list and fills the last fifth of the strip, from
        // 0.8 to 1, so drags there have two takers.
        test::LoadSceneText(R"([{
            "name": "Hub", "rect": "stretch", "Canvas": {},
            "MenuController": {"m_rect": "Strip", "m_bottomBar": "BottomBar", "m_screentEvents": [
                {"ScreenType": "Progress", "Container": "Strip/Progress"},
                {"ScreenType": "Tournament", "Container": "Strip/Tournament"},
                {"ScreenType": "Play", "Container": "Strip/Play", "LeaveEvent": {"target": "Left", "action": "SetActive", "argument": true}},
                {"ScreenType": "Wardrobe", "Container": "Strip/Wardrobe", "EnterEvent": {"target": "Entered", "action": "SetActive", "argument": true}, "LeaveEvent": {"target": "Entered", "action": "SetActive", "argument": false}},
                {"ScreenType": "Shop", "Container": "Strip/Shop"}]},
            "children": [
                {"name": "Strip", "rect": {"anchor": "stretch-left", "width": 5400}, "MenuDragController": {
                    "beginDrag": {"target": "..", "action": "EnableNeighbourScreens"}, "drag": {"target": "..", "action": "SetPosition"}, "endDrag": {"target": "..", "action": "SnapToClosest"}},
                 "children": [
                    {"name": "Progress"}, {"name": "Tournament"}, {"name": "Play"}, {"name": "Wardrobe"},
                    {"name": "Shop", "rect": {"anchor": [[0.8, 0], [1, 1]]}, "PointerArea": {}, "ScrollView": {"content": "Rows"}, "MultiScroller": {},
                     "children": [{"name": "Rows", "rect": {"anchor": "stretch-top", "height": 4000}}]}]},
                {"name": "Left", "active": false}, {"name": "Entered", "active": false},
                {"template": "BottomBar", "at": {
                    "Buttons/Play": {"BottomBarButton": {"down": {"target": "/Hub", "action": "HomeButtonClicked"}}},
                    "Buttons/Shop": {"BottomBarButton": {"down": {"target": "/Hub", "action": "LerpToScreen", "argument": "Shop"}}}}}
            ]}])");
        RunFrames(2);
        return *MenuController::Instance();
    }

    float GetStrip() const { return FindObjectByName("Strip")->FindRect()->GetAnchoredPosition().x; }
    // Names stand in the order of the strip with a blank after each, as in "Play Wardrobe ". The
    // screen's own flag is read, not whether its parents are active.
    static std::string GetActiveScreens() {
        std::string names;
        for (const engine::SceneObject* screen : FindObjectByName("Strip")->GetChildren())
            names += screen->IsActiveSelf() ? screen->GetName() + " " : "";
        return names;
    }
    // Calls the button's handler directly and so skips the hit test. An unknown name would end in
    // a null dereference.
    void Press(const char* button) {
        engine::PointerEvent event;
        FindObjectByName("BottomBar")
            ->FindChild(std::string("Buttons/") + button)
            ->GetComponent<game::BottomBarButton>()
            ->WhenPointerDown(event);
    }

    // Initialised after the base class has set up the game, so each test body starts with an open
    // menu.
    MenuController& menu = Open();
};

TEST_F(Hub, BeginsOnThePlayScreenOrWhereItIsTold) {
    EXPECT_EQ(menu.GetCurrentScreen(), MenuController::SCREEN_HOME);
    // Play is the third screen, index 2, and 2 * -1080 = -2160.
    EXPECT_EQ(GetStrip(), -2160);
    EXPECT_EQ(GetActiveScreens(), "Play ");
}

TEST_F(Hub, RestsOnTheScreenThatASwipeLeadsTo) {
    // On a screen 1080 pixels wide, 400 pixels move the strip by 400 * 1500 / 1080, about 556.
    // That is past half a screen, 540, so the neighbour is the closest. 160 pixels give about 222,
    // too little for that, and there the last step decides: to the right leads on to screen 1,
    // back or at rest returns to 2. With 60 pixels even a step to the right doesn't count.
    struct Case {
        const char* what;
        float way;      // of the finger, in pixels
        float lastStep; // to the right
        int expected;
    };
    // A finger that crosses the screen moves the strip by 1500.
    const Case cases[] = {{"far to the left", -400, -5, 3},     {"far to the right", 400, 5, 1},
                          {"a little to the right", 160, 5, 1}, {"and back a little", 160, -5, 2},
                          {"hardly at all", 60, 5, 2},          {"to the right and at rest", 160, 0, 2}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        // Each case starts from home at rest, else it would inherit the position of the one
        // before.
        menu.SnapToScreen(MenuController::SCREEN_HOME, true);
        RunFrames(2);
        engine::PointerEvent event;
        event.delta = {each.way, 0};
        menu.SetPosition(event);
        // The same event again, with the last step in place of the whole way: its direction tells
        // a flick from a drag that was taken back.
        event.delta = {each.lastStep, 0};
        menu.SnapToClosest(event);
        RunSeconds(0.4);
        EXPECT_EQ(menu.GetCurrentScreen(), each.expected);
        EXPECT_EQ(GetStrip(), -1080.f * float(each.expected));
        EXPECT_FALSE(menu.IsLerping());
    }
}

TEST_F(Hub, StaysWhileThePlayerLooksAround) {
    auto& drags = *game::MenuDragController::Instance();
    engine::PointerEvent event;
    // The drag begins with 40 across and 100 along the other axis and so counts as vertical. The
    // 300 sideways that follow must not move the strip.
    event.position = {40, 100};
    drags.WhenDragBegan(event);
    event.delta = {300, 600};
    drags.WhenDragged(event);
    EXPECT_EQ(GetStrip(), -2160);
    // The same step of 300 as before, but after a beginning of 100 across against 40, so now the
    // strip follows.
    event.position = {100, 40};
    drags.WhenDragBegan(event);
    drags.WhenDragged(event);
    EXPECT_GT(GetStrip(), -2160);
}

TEST_F(Hub, TellsScreensThatThePlayerComesAndGoes) {
    menu.LerpToScreen(MenuController::SCREEN_WARDROBE);
    // After 0.1 seconds the strip is between the two, and both screens have to be active to be
    // seen. After 0.4 it has arrived and the one left behind is switched off.
    RunSeconds(0.1);
    EXPECT_EQ(GetActiveScreens(), "Play Wardrobe ");
    RunSeconds(0.3);
    EXPECT_EQ(GetActiveScreens(), "Wardrobe ");
    // The search finds active objects, and both markers began inactive, so finding them proves
    // that Play was left and Wardrobe entered.
    EXPECT_TRUE(FindObjectByName("Left") && FindObjectByName("Entered"));
    // There are five screens, so 17 is out of range and must leave the current one as it is.
    menu.LerpToScreen(17);
    EXPECT_EQ(menu.GetCurrentScreen(), MenuController::SCREEN_WARDROBE);
    menu.SnapToScreen(MenuController::SCREEN_HOME, true);
    RunFrames(2);
    // Enters and leaves within one frame. The leave event has to follow although the strip never
    // arrived, or Entered would stay on.
    menu.LerpToScreen(MenuController::SCREEN_WARDROBE);
    menu.LerpToScreen(MenuController::SCREEN_HOME);
    RunSeconds(0.4);
    EXPECT_FALSE(FindObjectByName("Entered")) << "left before the strip had come to rest";
}

TEST_F(Hub, FollowsSwipesAcrossItsLists) {
    using Kind = engine::PointerInput::Kind;
    // Goes through the input queue, so hit tests and the choice between list and strip take part.
    // One frame for each input keeps two of them from falling into the same frame.
    const auto touch = [&](Kind kind, int finger, float x, float y) {
        engine::InputQueue::Push(engine::PointerInput{kind, finger, {x, y}});
        RunFrames(1);
    };
    // Moves in two halves, so that there is a step left to follow once the first has settled which
    // way the drag goes. The finger stays down, and the caller has to release it.
    const auto begin = [&](int finger, float wayX, float wayY) {
        touch(Kind::Pressed, finger, 500, 900);
        touch(Kind::Moved, finger, 500 + wayX / 2, 900 + wayY / 2);
        touch(Kind::Moved, finger, 500 + wayX, 900 + wayY);
    };
    menu.SnapToScreen(MenuController::SCREEN_SHOP, true);
    RunFrames(2);
    const auto& list = *FindObjectByName("Shop")->GetComponent<engine::ScrollView>();
    begin(0, 0, 400);
    // 400 along the list scroll its rows and leave the strip at -4320.
    EXPECT_GT(FindObjectByName("Rows")->FindRect()->GetAnchoredPosition().y, 100);
    EXPECT_EQ(GetStrip(), -4 * 1080);
    touch(Kind::Released, 0, 500, 1300);

    begin(0, 300, 10);
    EXPECT_GT(GetStrip(), -4 * 1080);
    // While the strip follows the finger the list is switched off, so that it doesn't scroll as
    // well.
    EXPECT_FALSE(list.IsEnabled());
    // The finger that began the swipe goes first. The strip has to snap to the neighbour, and the
    // list has to be on again once both are up.
    begin(1, 0, 400); // a second finger, which leaves later
    touch(Kind::Released, 0, 800, 910);
    touch(Kind::Released, 1, 500, 1300);
    RunSeconds(0.4);
    EXPECT_EQ(menu.GetCurrentScreen(), MenuController::SCREEN_WARDROBE);
    EXPECT_TRUE(list.IsEnabled());

    menu.SnapToScreen(MenuController::SCREEN_SHOP, true);
    RunFrames(2);
    begin(0, 300, 10);
    // Shop goes inactive under a finger that is still down, so the release comes when the screen
    // is gone. The list must not stay switched off for the next visit.
    menu.LerpToScreen(MenuController::SCREEN_HOME); // by the bar: the list goes before the finger does
    RunSeconds(0.4);
    touch(Kind::Released, 0, 800, 910);
    EXPECT_TRUE(list.IsEnabled());
}

TEST_F(Hub, ArrivesThoughTheCameraIsSentElsewhereMeanwhile) {
    menu.LerpToScreen(MenuController::SCREEN_WARDROBE);
    RunSeconds(0.1);
    const float halfWay = GetStrip();
    // Sends the camera off while the strip still moves. The strip goes from -2160 to -3240, so a
    // value not above halfWay means that it hasn't turned back, and in the end it must stand
    // exactly on the screen.
    menu.LerpToDialogueView();
    RunFrames(1);
    EXPECT_LE(GetStrip(), halfWay);
    RunSeconds(0.4);
    EXPECT_EQ(GetStrip(), -3 * 1080);
}

TEST_F(Hub, ShowsAllOfHerThoughTheWardrobeLooksAtShoesWhenThePlayerHasLeft) {
    game::RegisterFashionTypes();
    // Each place has its own depth: 1 to 5 for the screens, 9 for the shoes. The position alone
    // then tells which one the camera went to.
    test::LoadSceneText(R"([{"name": "Camera", "transform": {}, "CharacterCameraController": {
        "m_camPosPerScreen": [[0, 0, 1], [0, 0, 2], [0, 0, 3], [0, 0, 4], [0, 0, 5]],
        "m_wardrobeCameraPositions": {"None": {"m_femalePosition": [0, 0, 4]}, "Shoes": {"m_femalePosition": [0, -1, 9]}}}}])");
    // Asks for the shoes from whatever screen the menu is on and gives the camera a second to get
    // there.
    const auto lookAtShoes = [this] {
        menu.SetupWardrobeLerpPositions(game::ItemType::Shoes);
        RunSeconds(1);
        return FindObjectByName("Camera")->GetTransform().GetLocalPosition();
    };
    menu.LerpToScreen(MenuController::SCREEN_WARDROBE);
    RunSeconds(1);
    EXPECT_EQ(lookAtShoes(), engine::Vector3(0, -1, 9));
    menu.LerpToScreen(MenuController::SCREEN_HOME);
    // Asked again right after leaving, before the strip is home. The camera must end at the place
    // of Play, index 2 and so depth 3, not at the shoes.
    EXPECT_EQ(lookAtShoes(), engine::Vector3(0, 0, 3));
}

TEST_F(Hub, IsLedByItsBar) {
    Press("Shop");
    RunSeconds(0.4);
    // A press on the selected button 0.4 seconds after the first is ignored, so a double tap
    // doesn't throw the player back. The one at 0.8 seconds counts and leads home.
    Press("Shop"); // a hasty thumb
    RunSeconds(0.4);
    EXPECT_EQ(menu.GetCurrentScreen(), MenuController::SCREEN_SHOP);
    Press("Shop"); // the selected one leads back
    RunSeconds(0.4);
    EXPECT_EQ(menu.GetCurrentScreen(), MenuController::SCREEN_HOME);
    EXPECT_EQ(game::BottomBarController::Instance()->GetCurrentButtonIndex(), MenuController::SCREEN_HOME);

    const engine::RectTransform& bar = *FindObjectByName("BottomBar")->FindRect();
    const float shown = bar.GetAnchoredPosition().y;
    menu.EnableBottomBar(false);
    // Hiding twice must move the bar by 450 once, not by 900.
    menu.EnableBottomBar(false);
    EXPECT_EQ(bar.GetAnchoredPosition().y, shown - 450);
    // While the bar is locked a wish to show it has no effect, and it has to be repeated after the
    // unlocking.
    menu.LockBottomBar(true);
    menu.EnableBottomBar(true);
    RunSeconds(1);
    EXPECT_TRUE(menu.IsBottomBarHidden());
    menu.LockBottomBar(false);
    menu.EnableBottomBar(true);
    // Hides the bar while it is still on its way up. It has to end 450 below its shown place, not
    // 450 below wherever it was, or it would sink further with each interruption.
    RunSeconds(0.2);
    menu.EnableBottomBar(false);
    RunSeconds(1);
    EXPECT_EQ(bar.GetAnchoredPosition().y, shown - 450);
    menu.EnableBottomBar(true);
    RunSeconds(1);
    EXPECT_EQ(bar.GetAnchoredPosition().y, shown);
}

// The mark belongs to the set of those who ask for it, not to a count. DanceProgress asks twice
// and withdraws once, which is enough, and StarProgress alone then keeps the mark until it
// withdraws too.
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
    // There is no button 9. It is enough that the call returns.
    bar.EnableExclaim(9, true, From::StarProgress);
}

} // namespace
