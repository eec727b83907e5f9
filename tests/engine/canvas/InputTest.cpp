/*
 * Feeds made-up pointer and key input through InputQueue and checks which objects are told of it,
 * and in what order. Small components write the events they get into g_calls through Note.
 * InputTest::Play pushes one step per frame, then returns that list and empties it. Add gives each
 * object an image, because pointers find objects by their pictures, and positions count from the
 * lower left of a 1080 by 1920 screen.
 */
#include "engine/canvas/Input.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasTypes.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/PointerEvents.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Camera.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Input;
using engine::InputQueue;
using engine::InputTarget;
using engine::Key;
using engine::PointerEvent;
using engine::PointerInput;
using engine::PointerKind;
using engine::SceneObject;
using engine::Vector2;
using Kind = engine::PointerInput::Kind;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> g_calls;

void Note(const engine::Component& component, const char* what, const PointerEvent& event) {
    // The number is left out for pointer 0, so "b drag 1" comes from pointer 1 and "a up" from
    // pointer 0.
    g_calls.push_back(component.GetName() + " " + what + (event.pointer ? " " + std::to_string(event.pointer) : ""));
}

class Pressable : public InputTarget {
public:
    static void Describe(engine::Describer<Pressable>& type) { type.Base<InputTarget>(); }
    void WhenPointerDown(PointerEvent& event) override { Note(*this, "down", event); }
    void WhenPointerUp(PointerEvent& event) override { Note(*this, "up", event); }
    void WhenClicked(PointerEvent& event) override {
        Note(*this, event.clickCount == 2 ? "double click" : "click", event);
        if (closes)
            GetObject().GetParent()->SetActive(false);
    }
    bool closes = false;
};

class Draggable : public InputTarget {
public:
    static void Describe(engine::Describer<Draggable>& type) { type.Base<InputTarget>(); }
    void WhenDragBegan(PointerEvent& event) override { Note(*this, "begin", event); }
    void WhenDragged(PointerEvent& event) override { Note(*this, "drag", event); }
    void WhenDragEnded(PointerEvent& event) override { Note(*this, "end", event); }
};

class Hoverable : public InputTarget {
public:
    static void Describe(engine::Describer<Hoverable>& type) { type.Base<InputTarget>(); }
    void WhenPointerEntered(PointerEvent& event) override { Note(*this, "enter", event); }
    void WhenPointerLeft(PointerEvent& event) override { Note(*this, "exit", event); }
};

class Poller : public engine::Component {
public:
    static void Describe(engine::Describer<Poller>& type) { type.Base<Component>(); }
    void EachFrame() override { frames += Input::WasPressed(); }
    void EachFixedStep() override { fixedSteps += Input::WasPressed(); }
    int frames = 0;
    int fixedSteps = 0;
};

class InputTest : public test::Game {
protected:
    InputTest() {
        engine::RegisterCanvasTypes();
        root.AddComponent<engine::Canvas>();
        // The list is global and may still hold calls from the test before.
        g_calls.clear();
    }

    // A picture that covers that part of the parent, from its lower left corner.
    SceneObject& Add(const char* name, SceneObject& parent, const engine::Rect& place) {
        SceneObject& object = SceneObject::Create(name, &parent);
        object.AddComponent<engine::Image>();
        object.FindRect()->SetInsetAndSize(engine::Edge::Left, place.x, place.width);
        object.FindRect()->SetInsetAndSize(engine::Edge::Bottom, place.y, place.height);
        return object;
    }
    // Each step takes a frame. The calls that followed from all of them.
    std::vector<std::string> Play(std::initializer_list<PointerInput> steps) {
        for (const PointerInput& step : steps) {
            // One step per frame, so that a press and its release are not handled together.
            InputQueue::Push(step);
            RunFrames(1);
        }
        return std::exchange(g_calls, {});
    }

    SceneObject& root = SceneObject::CreateWithRect("root");
};

TEST_F(InputTest, ADragOnTheSameObjectStillClicksAndEndsAfterIt) {
    SceneObject& board = Add("board", root, {0, 0, 500, 500});
    board.AddComponent<Pressable>();
    board.AddComponent<Draggable>();
    // A move of 5 is too short to begin a drag, so this is a plain click.
    EXPECT_THAT(Play({{Kind::Pressed, 0, {100, 100}}, {Kind::Moved, 0, {105, 100}}, {Kind::Released, 0, {105, 100}}}),
                ElementsAre("board down", "board up", "board click"));
    // A move of 100 begins a drag, but the pressed object takes it itself and so keeps its click.
    // That click closely follows the first at the same place and counts as double.
    EXPECT_THAT(Play({{Kind::Pressed, 0, {100, 100}}, {Kind::Moved, 0, {200, 100}}, {Kind::Released, 0, {200, 100}}}),
                ElementsAre("board down", "board begin", "board drag", "board up", "board double click", "board end"));
}

TEST_F(InputTest, ADragThatAnotherObjectTakesIsNoClick) {
    SceneObject& list = Add("list", root, {0, 0, 500, 500});
    list.AddComponent<Draggable>();
    SceneObject& row = Add("row", list, {0, 0, 500, 100});
    row.AddComponent<Pressable>();
    SceneObject& label = Add("label", row, {0, 0, 100, 100});
    label.AddComponent<engine::PointerEvents>(); // nothing is wired to it
    // The label has no listeners and is passed over, so the press goes up to row and the drag to
    // list. Row gets its up before the drag begins and is not clicked.
    EXPECT_THAT(Play({{Kind::Pressed, 0, {50, 50}}, {Kind::Moved, 0, {50, 90}}, {Kind::Released, 0, {50, 90}}}),
                ElementsAre("row down", "row up", "list begin", "list drag", "list end"));
    // The release lies 250 away with no move before it, so it begins, moves and ends the drag in
    // one step.
    EXPECT_THAT(Play({{Kind::Pressed, 0, {50, 50}}, {Kind::Released, 0, {50, 300}}}),
                ElementsAre("row down", "row up", "list begin", "list drag", "list end"));
}

TEST_F(InputTest, PointersHaveTheirOwnGestures) {
    Add("a", root, {0, 0, 100, 100}).AddComponent<Pressable>();
    Add("b", root, {200, 0, 100, 100}).AddComponent<Draggable>();
    // The two gestures overlap. Pointer 1 goes on dragging b outside its picture, and Cancelled
    // still brings the end.
    EXPECT_THAT(Play({{Kind::Pressed, 1, {250, 50}},
                      {Kind::Pressed, 0, {50, 50}},
                      {Kind::Moved, 1, {250, 150}},
                      {Kind::Released, 0, {50, 50}},
                      {Kind::Cancelled, 1, {250, 150}}}),
                ElementsAre("a down", "b begin 1", "b drag 1", "a up", "a click", "b end 1"));
}

TEST_F(InputTest, APressEndsTheOneBeforeThatNobodyEnded) {
    SceneObject& board = Add("board", root, {0, 0, 500, 500});
    board.AddComponent<Pressable>();
    board.AddComponent<Draggable>();
    // The second press finds pointer 0 still down, so up and end are sent first, without a click.
    EXPECT_THAT(Play({{Kind::Pressed, 0, {100, 100}}, {Kind::Moved, 0, {200, 100}}, {Kind::Pressed, 0, {100, 100}}}),
                ElementsAre("board down", "board begin", "board drag", "board up", "board end", "board down"));
}

TEST_F(InputTest, WhatMovedAwayIsStillClickedAndWhatWasCoveredIsNot) {
    SceneObject& button = Add("button", root, {0, 0, 100, 100});
    button.AddComponent<Pressable>();
    // The returned "button down" is dropped here, so the next list holds the release alone.
    Play({{Kind::Pressed, 0, {99, 50}}});
    // At 0.9 the button is 90 wide and no longer reaches 99, but nothing else lies there, so the
    // click still counts.
    button.GetTransform().SetLocalScale({0.9f, 0.9f, 1});
    EXPECT_THAT(Play({{Kind::Released, 0, {99, 50}}}), ElementsAre("button up", "button click"));

    Play({{Kind::Pressed, 0, {50, 50}}});
    // The popup has no listeners, but its picture covers the button at the release: up is sent,
    // the click is not.
    Add("popup", root, {0, 0, 500, 500});
    EXPECT_THAT(Play({{Kind::Released, 0, {50, 50}}}), ElementsAre("button up"));
}

TEST_F(InputTest, PointersEnterAndLeaveAWholeBranch) {
    SceneObject& panel = Add("panel", root, {0, 0, 500, 500});
    panel.AddComponent<Hoverable>();
    Add("a", panel, {0, 0, 100, 100}).AddComponent<Hoverable>();
    Add("b", panel, {200, 0, 100, 100}).AddComponent<Hoverable>();
    // Enter goes from the inner object outwards. Between a and b the panel is not left, since both
    // lie in it.
    EXPECT_THAT(Play({{Kind::Moved, 0, {50, 50}}, {Kind::Moved, 0, {250, 50}}, {Kind::Moved, 0, {800, 50}}}),
                ElementsAre("a enter", "panel enter", "a exit", "b enter", "b exit", "panel exit"));
}

TEST_F(InputTest, TheFrontmostPictureThatTakesPointersIsHit) {
    struct Case {
        const char* name;
        void (*change)(SceneObject& front);
        const char* hit;
    };
    SceneObject& back = Add("back", root, {0, 0, 100, 100});
    const Case cases[] = {
        {"as it is", [](SceneObject&) {}, "front"},
        {"lets pointers through", [](SceneObject& front) { front.GetComponent<engine::Image>()->SetTakesPointer(false); },
         "back"},
        {"behind", [](SceneObject& front) { front.SetAsFirstSibling(); }, "back"},
        {"elsewhere",
         [](SceneObject& front) {
             front.FindRect()->SetAnchoredPosition({500, 500});
         },
         "back"},
        {"shrunk to nothing", [](SceneObject& front) { front.GetTransform().SetLocalScale({0, 0, 0}); }, "back"},
    };
    for (const Case& expected : cases) {
        // Made anew for each case and destroyed at its end, so that one change does not reach the
        // next. It is added after back and so starts in front.
        SceneObject& front = Add("front", root, {0, 0, 100, 100});
        expected.change(front);
        ASSERT_FALSE(Input::FindUnder({50, 50}).empty());
        EXPECT_EQ(Input::FindUnder({50, 50}).front().object->GetName(), expected.hit) << expected.name;
        engine::DestroyNow(&front);
    }
    back.SetActive(false);
    // The root canvas has no picture of its own, so nothing is left to hit.
    EXPECT_THAT(Input::FindUnder({50, 50}), IsEmpty());
}

TEST_F(InputTest, ACanvasInTheWorldIsTouchedThroughItsCamera) {
    SceneObject& eye = SceneObject::Create("eye");
    auto& camera = eye.AddComponent<engine::Camera>();
    SceneObject& sign = SceneObject::CreateWithRect("sign");
    sign.AddComponent<engine::Canvas>().SetSpace(engine::Canvas::Space::World);
    sign.FindRect()->SetSize({4, 2});
    sign.GetTransform().SetPosition({100, 0, 10});
    sign.GetTransform().SetLocalAngles({0, 180, 0}); // faces the camera
    Add("left", sign, {0, 0, 1, 2}).AddComponent<Pressable>();
    eye.GetTransform().SetPosition({100, 0, 0});
    // The left quarter of a sign 4 wide runs from -2 to -1, with -1.5 as its middle. The camera
    // must be in place before this is worked out.
    const Vector2 place = camera.WorldToScreen(sign.GetTransform().TransformPoint({-1.5f, 0, 0}));
    EXPECT_LT(place.x, 540);
    EXPECT_THAT(Play({{Kind::Pressed, 0, place}, {Kind::Released, 0, place}}), ElementsAre("left down", "left up", "left click"));

    Add("overlay", root, {0, 0, 1080, 1920});
    // The page on the screen lies in front of the world and takes the press, though it has no
    // listeners.
    EXPECT_THAT(Play({{Kind::Pressed, 0, place}}), IsEmpty());
}

TEST_F(InputTest, APressIsSeenInOneUpdateAndTheNextFixedStep) {
    auto& poller = SceneObject::Create("poller").AddComponent<Poller>();
    for (const double frame : {0.005, 0.05}) { // shorter and longer than a fixed step
        poller.frames = poller.fixedSteps = 0;
        InputQueue::Push(PointerInput{Kind::Pressed});
        // With short frames, some pass without a fixed step, so the press has to be kept for the
        // next one. With long frames, more than one step may fall into a frame, and just one of
        // them may see the press.
        RunFrames(10, frame);
        EXPECT_EQ(poller.frames, 1);
        EXPECT_EQ(poller.fixedSteps, 1);
    }
}

TEST_F(InputTest, DataAndCodeListenToPointerEventsAndMayEndThem) {
    SceneObject& area = Add("area", root, {0, 0, 100, 100});
    auto& events = area.AddComponent<engine::PointerEvents>();
    engine::DesignerCall hide{
        .target = &area, .action = engine::TypeOf<SceneObject>().FindAction("SetActive"), .argument = false};
    events.GetEvent(PointerKind::Down).GetCalls().push_back(hide);
    Play({{Kind::Pressed, 0, {50, 50}}});
    EXPECT_FALSE(area.IsActiveSelf());

    area.SetActive(true);
    events.Clear();
    // Without calls the component is no target, like the label in the drag test, and no parent
    // takes Down either.
    EXPECT_EQ(Input::FindTarget(&area, PointerKind::Down), nullptr);
}

TEST_F(InputTest, KeysAreSeenForOneFrame) {
    InputQueue::Push(engine::KeyInput{.key = Key::Back});
    RunFrames(1);
    EXPECT_TRUE(Input::WasKeyPressed(Key::Back));
    EXPECT_FALSE(Input::WasKeyPressed(Key::Enter));
    // A second frame without new input clears the key.
    RunFrames(1);
    EXPECT_FALSE(Input::WasKeyPressed(Key::Back));
}

} // namespace
