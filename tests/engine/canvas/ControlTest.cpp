/*
 * Works the controls the way a finger does and checks their values, their looks and how often they
 * call their listeners. Push queues one pointer event and runs a frame to handle it, and Tap is a
 * press and a release, so each event has a frame of its own. Counter objects are bound to the
 * controls' events and read between steps. The scroll tests build on the same fixture and add a
 * window with content taller than itself.
 */
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CanvasTypes.h"
#include "engine/canvas/ScrollBar.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Toggle.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Button;
using engine::DesignerEvent;
using engine::Edge;
using engine::Image;
using engine::InputQueue;
using engine::PointerInput;
using engine::Rect;
using engine::SceneObject;
using engine::ScrollView;
using engine::Slider;
using engine::Toggle;
using engine::Vector2;
using Kind = engine::PointerInput::Kind;
using testing::ElementsAre;
using testing::FloatNear;

namespace {

class Counter : public engine::Object {
public:
    void Count() { ++count; }
    // Keeps both directions apart, so a test can tell which way a toggle went.
    void CountOn(bool isOn) { (isOn ? count : offCount)++; }
    // Returns the count and sets it back to 0, so each check sees only the calls since the one
    // before.
    int Take() { return std::exchange(count, 0); }
    int count = 0;
    int offCount = 0;
};

class ControlTest : public test::Game {
protected:
    ControlTest() {
        engine::RegisterCanvasTypes();
        root.AddComponent<engine::Canvas>();
    }
    // The place is measured from the parent's left and bottom edges, not from the screen. At the
    // test screen's scale of 1 it can be used directly for the positions of the finger.
    static SceneObject& Add(const char* name, SceneObject& parent, const Rect& place) {
        SceneObject& object = SceneObject::Create(name, &parent);
        object.AddComponent<Image>();
        object.FindRect()->SetInsetAndSize(Edge::Left, place.x, place.width);
        object.FindRect()->SetInsetAndSize(Edge::Bottom, place.y, place.height);
        return object;
    }
    void Push(Kind kind, Vector2 position) {
        InputQueue::Push(PointerInput{kind, 0, position});
        RunFrames(1);
    }
    void Tap(Vector2 position) {
        Push(Kind::Pressed, position);
        Push(Kind::Released, position);
    }

    SceneObject& root = SceneObject::CreateWithRect("root");
    Counter counter;
};

TEST_F(ControlTest, ADisabledButtonSwallowsTapsAndOneSwitchedOffLetsThemThrough) {
    SceneObject& panel = Add("panel", root, {0, 0, 500, 500});
    panel.AddComponent<Button>().OnClick().Add(engine::Bind<&Counter::Count>(&counter));
    auto& button = Add("button", panel, {0, 0, 100, 100}).AddComponent<Button>();
    Counter clicks;
    button.OnClick().Add(engine::Bind<&Counter::Count>(&clicks));
    struct Case {
        const char* name;
        void (*change)(Button&);
        int clicks, panelClicks;
    };
    // The cases build on one another, since all of them change the same button. Their order
    // matters: the group that is off in the fourth case is still there in the last, and yet the
    // tap reaches the panel, because a button that is switched off takes no part at all.
    const Case cases[] = {
        {"usual", [](Button&) {}, 1, 0},
        {"not interactable", [](Button& it) { it.SetInteractable(false); }, 0, 0},
        {"interactable again", [](Button& it) { it.SetInteractable(true); }, 1, 0},
        {"below a group that is off",
         [](Button& it) { it.GetObject().AddComponent<engine::CanvasGroup>().SetInteractable(false); }, 0, 0},
        {"switched off", [](Button& it) { it.SetEnabled(false); }, 0, 1},
    };
    for (const Case& expected : cases) {
        expected.change(button);
        Tap({50, 50});
        EXPECT_EQ(clicks.Take(), expected.clicks) << expected.name;
        EXPECT_EQ(counter.Take(), expected.panelClicks) << expected.name;
    }
}

TEST_F(ControlTest, ButtonsCanShareAClickEventAndGetTheirOwnBack) {
    auto& button = Add("button", root, {0, 0, 100, 100}).AddComponent<Button>();
    auto& copy = Add("copy", root, {200, 0, 100, 100}).AddComponent<Button>();
    // Fetched before the next line replaces it, so it can be given back later.
    const auto own = copy.GetClickEvent();
    copy.SetClickEvent(button.GetClickEvent());
    // Added only after the event is shared, and still called for both buttons: they hold one
    // event, not two equal ones.
    button.OnClick().Add(engine::Bind<&Counter::Count>(&counter));
    Tap({50, 50});
    Tap({250, 50});
    EXPECT_EQ(counter.Take(), 2);
    copy.SetClickEvent(own);
    Tap({250, 50});
    EXPECT_EQ(counter.Take(), 0);
}

TEST_F(ControlTest, APressedButtonGivesWayAndSpringsBack) {
    SceneObject& object = Add("button", root, {0, 0, 100, 100});
    object.AddComponent<Button>();
    const auto getScale = [&] { return object.GetTransform().GetLocalScale().x; };
    Push(Kind::Pressed, {50, 50});
    RunSeconds(0.2);
    // Pressed, the button settles at 0.95 of its size and its tint darkens.
    EXPECT_FLOAT_EQ(getScale(), 0.95f);
    EXPECT_LT(object.GetComponent<Image>()->GetTint().r, 1);
    Push(Kind::Released, {50, 50});
    float largest = 0;
    // The way back overshoots, so the largest scale of all frames is kept: it must pass 1.01
    // before the button comes to rest at exactly 1.
    for (int frame = 0; frame < 20; ++frame) {
        RunFrames(1);
        largest = std::max(largest, getScale());
    }
    EXPECT_GT(largest, 1.01f);
    EXPECT_EQ(getScale(), 1);
    EXPECT_EQ(object.GetComponent<Image>()->GetTint(), engine::Colour());

    // Animations of the whole button go first.
    Push(Kind::Pressed, {50, 50});
    // A scale set from outside during the press wins: the release must not pull it back to 1.
    object.GetTransform().SetLocalScale({2, 2, 2});
    Push(Kind::Released, {50, 50});
    RunSeconds(0.2);
    EXPECT_EQ(getScale(), 2);
}

TEST_F(ControlTest, OneToggleOfAGroupIsOn) {
    auto& group = root.AddComponent<engine::ToggleGroup>();
    Toggle* toggles[3];
    Counter counters[3];
    for (int i = 0; i < 3; ++i) {
        toggles[i] = &Add("toggle", root, {float(i) * 100, 0, 100, 100}).AddComponent<Toggle>();
        toggles[i]->SetGroup(&group);
        toggles[i]->OnChanged().Add(engine::Bind<&Counter::CountOn>(&counters[i]));
    }
    // The second argument leaves the listeners out, so the count stays 0.
    toggles[0]->SetOn(true, false);
    EXPECT_EQ(counters[0].count, 0);
    // This is on the second toggle, which spans 100 to 200. Turning it on turns the first one off,
    // and both tell their listeners.
    Tap({150, 50});
    EXPECT_FALSE(toggles[0]->IsOn());
    EXPECT_TRUE(toggles[1]->IsOn());
    EXPECT_EQ(counters[0].offCount, 1);
    EXPECT_EQ(counters[1].count, 1);
    Tap({150, 50}); // the last one stays on
    EXPECT_TRUE(toggles[1]->IsOn());
    // From now on a tap on the toggle that is on may leave the group with none.
    group.SetAllowsNone(true);
    Tap({150, 50});
    EXPECT_FALSE(toggles[1]->IsOn());
}

TEST_F(ControlTest, ASliderFollowsTheFinger) {
    auto& slider = Add("slider", root, {100, 0, 200, 50}).AddComponent<Slider>();
    slider.SetRange(0, 10);
    slider.SetWholeNumbers(true);
    slider.OnChanged().Add(engine::Bind<&Counter::Count>(&counter));
    // 54 of 200 units along a range of 10 is 2.7, which rounds to 3.
    Push(Kind::Pressed, {154, 25});
    EXPECT_EQ(slider.GetValue(), 3);
    // Far beyond the end, so the value stops at 10. The release changes nothing, which leaves two
    // calls in all.
    Push(Kind::Moved, {900, 25});
    EXPECT_EQ(slider.GetValue(), 10);
    Push(Kind::Released, {900, 25});
    EXPECT_EQ(counter.Take(), 2);
    // Limited to the range as well, but without a call to the listeners.
    slider.SetValue(-5, false);
    EXPECT_EQ(slider.GetValue(), 0);
    EXPECT_EQ(counter.Take(), 0);
}

// A window of 400 over content of 1400 leaves 1000 units to scroll, so one unit is 0.001 of the
// position. Position 1 shows the top of the content and 0 its bottom.
class ScrollTest : public ControlTest {
protected:
    ScrollTest() {
        content.FindRect()->SetPivot({0.5f, 1});
        view.SetContent(content.FindRect());
        view.SetVerticalPosition(1);
    }
    float GetPlace() const { return view.GetVerticalPosition(); }

    // The order of these members matters: the view and the content are both made from the window,
    // and the window from the root of the base class.
    SceneObject& window = Add("window", root, {0, 0, 400, 400});
    ScrollView& view = window.AddComponent<ScrollView>();
    SceneObject& content = Add("content", window, {0, 0, 400, 1400});
};

TEST_F(ScrollTest, TheContentFollowsTheFingerAndGlidesOn) {
    EXPECT_EQ(GetPlace(), 1);
    Push(Kind::Pressed, {200, 100});
    Push(Kind::Moved, {200, 125}); // the drag begins here
    // Only what follows the start of the drag counts: 5 * 20 = 100 units upwards take the position
    // from 1 to 0.9.
    for (int i = 1; i <= 5; ++i)
        Push(Kind::Moved, {200, 125 + float(i) * 20});
    EXPECT_THAT(GetPlace(), FloatNear(0.9f, 0.001f));
    Push(Kind::Released, {200, 225});
    RunSeconds(0.5);
    // The content has glided at least another 100 units since the finger was lifted.
    EXPECT_LT(GetPlace(), 0.8f);
    RunSeconds(5);
    const float end = GetPlace();
    RunFrames(1);
    // At rest the position no longer changes at all, and the velocity is exactly 0 rather than
    // very small.
    EXPECT_EQ(GetPlace(), end);
    EXPECT_EQ(view.GetVelocity(), Vector2(0, 0));
}

TEST_F(ScrollTest, AFingerThatRestsBeforeItIsLiftedStopsTheContent) {
    Push(Kind::Pressed, {200, 100});
    for (int i = 1; i <= 5; ++i)
        Push(Kind::Moved, {200, 100 + float(i) * 30});
    // The pause lets the speed of the drag die away. Without it the release would send the content
    // gliding.
    RunSeconds(1);
    const float place = GetPlace();
    Push(Kind::Released, {200, 250});
    RunSeconds(1);
    EXPECT_THAT(GetPlace(), FloatNear(place, 0.001f));
}

TEST_F(ScrollTest, BeyondItsEndTheContentResistsAndSpringsBack) {
    Push(Kind::Pressed, {200, 300});
    Push(Kind::Moved, {200, 270});
    // The finger pulls 200 units past the top, which would be 1.2 if the content followed freely.
    // Resistance keeps it well below that.
    Push(Kind::Moved, {200, 70});
    EXPECT_GT(GetPlace(), 1.02f);
    EXPECT_LT(GetPlace(), 1.15f);
    Push(Kind::Released, {200, 70});
    RunSeconds(2);
    EXPECT_THAT(GetPlace(), FloatNear(1, 0.0001f));
}

TEST_F(ScrollTest, ABarShowsThePartThatIsSeenAndScrolls) {
    SceneObject& rail = Add("rail", root, {450, 0, 40, 400});
    SceneObject& handle = Add("handle", rail, {0, 0, 40, 400});
    handle.FindRect()->Stretch();
    auto& bar = rail.AddComponent<engine::ScrollBar>();
    bar.SetHandle(handle.FindRect());
    bar.SetView(&view);
    RunFrames(1);
    // The handle is to the rail as the window to the content: 400 / 1400 of 400, about 114. At
    // position 1 it touches the top of the rail.
    EXPECT_THAT(handle.FindRect()->GetHeight(), FloatNear(400 * 400 / 1400.f, 0.1f));
    EXPECT_EQ(handle.FindRect()->GetAnchorMax().y, 1);
    Push(Kind::Pressed, {470, 380}); // on the handle: it stays under the finger
    EXPECT_EQ(GetPlace(), 1);
    // The handle has 400 - 114.3 = 285.7 units to travel. Moving 143 down is half of that, which
    // gives 0.5.
    Push(Kind::Moved, {470, 237});
    EXPECT_THAT(GetPlace(), FloatNear(0.5f, 0.01f));
    Push(Kind::Released, {470, 237});
    // The handle now covers about 143 to 257, so this is below it. Centred on the finger it would
    // leave the rail, so it stops at the end.
    Push(Kind::Pressed, {470, 5}); // beside it: it comes
    EXPECT_EQ(GetPlace(), 0);
    Push(Kind::Released, {470, 5});
}

TEST_F(ScrollTest, ARowIsCentredAsFarAsTheEndsAllow) {
    struct Case {
        float fromTop, position;
    };
    // To centre a row of 100 in a window of 400, the content scrolls by fromTop - 150. For 650
    // that is 500 of 1000, so 0.5. For 0 and 1300 it would be -150 and 1150, which are held at the
    // ends.
    for (const Case& expected : {Case{0, 1}, Case{650, 0.5f}, Case{1300, 0}}) {
        SceneObject& row = Add("row", content, {0, 1300 - expected.fromTop, 400, 100});
        view.CentreOn(*row.FindRect());
        EXPECT_THAT(GetPlace(), FloatNear(expected.position, 0.0001f));
    }
    // Taller than the window, it is not centred, which would give 0.3. Its top lies 400 below that
    // of the content, so the position is 1 - 0.4.
    view.CentreOn(*Add("tall", content, {0, 0, 400, 1000}).FindRect());
    EXPECT_THAT(GetPlace(), FloatNear(0.6f, 0.0001f)) << "its top is at the top";
}

TEST_F(ScrollTest, ASidewaysDragGoesToTheViewAround) {
    SceneObject& pages = Add("pages", root, {0, 0, 400, 400});
    auto& outer = pages.AddComponent<ScrollView>();
    SceneObject& strip = Add("strip", pages, {0, 0, 1200, 400});
    outer.SetContent(strip.FindRect());
    outer.SetScrolls(engine::Axis::Horizontal, true);
    outer.SetScrolls(engine::Axis::Vertical, false);
    window.SetParent(&strip);
    Push(Kind::Pressed, {300, 200});
    // This first move is more sideways than upwards, and that decides who gets the drag: the outer
    // view, although the press was on the inner window.
    Push(Kind::Moved, {270, 205});
    // The outer view has 1200 - 400 = 800 units to scroll and follows the 100 sideways. The 95
    // upwards move neither view.
    Push(Kind::Moved, {170, 300});
    EXPECT_THAT(outer.GetNormalisedPosition().x, FloatNear(100 / 800.f, 0.001f));
    EXPECT_EQ(GetPlace(), 1);
    Push(Kind::Released, {170, 300});
    EXPECT_FALSE(outer.IsDragged());

    // Nobody ends the drag of a view that is gone.
    Push(Kind::Pressed, {170, 200});
    Push(Kind::Moved, {140, 200});
    EXPECT_TRUE(outer.IsDragged());
    // The strip has moved 100 to the left, so the press at 170 was still on the window. Switching
    // the window off must end the outer view's drag without a release.
    window.SetActive(false);
    EXPECT_FALSE(outer.IsDragged());
}

} // namespace
