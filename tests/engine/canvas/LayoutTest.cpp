/*
 * Builds small trees of rect objects, lets layout groups and fitters arrange them, and compares
 * where the children end up. Settings come as JSON text and are read into the components' fields,
 * so the tests also cover the names those fields have in data. Arranging happens at the end of a
 * frame, so a test changes something, runs a frame and only then measures; a rebuild by hand is
 * the one way round that. Places are compared as short strings of whole numbers, counted from the
 * parent's upper left corner.
 */
#include "engine/canvas/CanvasTypes.h"
#include "engine/canvas/LayoutFitters.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/data/JsonFields.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::LayoutElement;
using engine::Rect;
using engine::SceneObject;
using engine::Vector2;
using testing::ElementsAre;

namespace {

class LayoutTest : public test::Game {
protected:
    LayoutTest() { engine::RegisterCanvasTypes(); }

    template <class T>
    static T& Add(SceneObject& object, const char* settings = "{}") {
        // The component is attached first and its fields are filled afterwards, so AfterChange has
        // to follow to tell it that they are new.
        T& component = object.AddComponent<T>();
        engine::Json json;
        std::string error;
        EXPECT_TRUE(engine::Json::Parse(settings, json, error)) << error;
        engine::JsonReader reader("test", engine::JsonReader::Unknown::Reported);
        EXPECT_TRUE(reader.ReadFields(json, &component, component.GetType())) << testing::PrintToString(reader.GetProblems());
        component.GetType().AfterChange(&component);
        return component;
    }
    static SceneObject& AddChild(SceneObject& parent, Vector2 size, const char* element = nullptr) {
        // Without element text the child gets no LayoutElement, and a group has only its rect to
        // go by.
        SceneObject& child = SceneObject::Create("child", &parent);
        child.FindRect()->SetSize(size);
        if (element)
            Add<LayoutElement>(child, element);
        return child;
    }
    // Left, top, width and height of a child, from the parent's upper left corner.
    static std::string PlaceOf(const SceneObject& object) {
        // Both rects are relative to their own object's pivot, and y points up. With centred
        // pivots, a 50 by 20 child at (-115, 35) in a 300 by 100 parent gives -115 - 25 + 150 = 10
        // from the left and 50 - 35 - 10 = 5 from the top.
        const Rect parent = object.GetParent()->FindRect()->GetRect();
        const Rect rect = object.FindRect()->GetRect();
        const engine::Vector3 place = object.GetTransform().GetLocalPosition();
        // Rounding to the nearest whole number keeps small float errors out of the compared text.
        const auto number = [](float value) { return std::to_string(int(std::lround(value))); };
        return number(place.x + rect.x - parent.x) + " " + number(parent.Top() - place.y - rect.Top()) + " " +
               number(rect.width) + " " + number(rect.height);
    }
    static std::vector<std::string> PlacesIn(const SceneObject& group) {
        std::vector<std::string> places;
        for (const SceneObject* child : group.GetChildren())
            places.push_back(PlaceOf(*child));
        return places;
    }

    // Made anew for each test, before the constructor's body registers the canvas types.
    SceneObject& root = SceneObject::CreateWithRect("root");
};

TEST_F(LayoutTest, GroupsPlaceTheirChildren) {
    struct Child {
        Vector2 size;
        const char* element = nullptr;
    };
    struct Case {
        const char* name;
        // A plain function pointer, so the table can choose the group's type; the lambdas below
        // convert to it because they capture nothing.
        void (*add)(SceneObject&, const char*);
        const char* settings;
        Vector2 size;
        std::vector<Child> children;
        std::vector<std::string> places;
    };
    constexpr auto row = [](SceneObject& object, const char* settings) { Add<engine::HorizontalGroup>(object, settings); };
    constexpr auto column = [](SceneObject& object, const char* settings) { Add<engine::VerticalGroup>(object, settings); };
    // Cells take their size from the settings, so the children need none. Three cells of 40 with
    // gaps of 10 fill a width of 140, and the fourth wraps to 30 + 5 = 35. Alignment moves the
    // block as a whole: two columns take 80 of 140 and start at 30, and so does the lone cell in
    // the last row.
    constexpr auto grid = [](SceneObject& object, const char* settings) { Add<engine::GridGroup>(object, settings); };
    // Centred: 50 + 20 + 30 leaves 200 of 300, so the row starts at 100. Shared room without
    // control of the width: the spare 220 gives slots of 160 and 140, and each child sits in the
    // middle of its slot, at 55 and 160 + 55 = 215. Flexible: 300 - 90 = 210 is split 2 to 1 into
    // 140 and 70. Too little room: 100 lies halfway between the minimum total of 40 and the
    // preferred 160, so each child gets half its own way, 60 and 40.
    const Case cases[] = {
        {"side by side",
         row,
         R"({"padding": {"left": 10, "top": 5}, "spacing": 4})",
         {300, 100},
         {{{50, 20}}, {{30, 40}}},
         {"10 5 50 20", "64 5 30 40"}},
        {"centred",
         row,
         R"({"alignment": "MiddleCentre", "spacing": 20})",
         {300, 100},
         {{{50, 20}}, {{30, 40}}},
         {"100 40 50 20", "170 30 30 40"}},
        {"at the lower right",
         column,
         R"({"alignment": "LowerRight", "padding": {"right": 10, "bottom": 10}})",
         {300, 100},
         {{{50, 20}}, {{30, 40}}},
         {"240 30 50 20", "260 50 30 40"}},
        {"own sizes in shared room",
         row,
         R"({"expandsWidth": true, "alignment": "UpperCentre"})",
         {300, 100},
         {{{50, 20}}, {{30, 40}}},
         {"55 0 50 20", "215 0 30 40"}},
        {"sizes as asked for",
         column,
         R"({"controlsWidth": true, "controlsHeight": true})",
         {300, 100},
         {{{1, 1}, R"({"preferred": {"x": 80, "y": 30}})"}, {{1, 1}, R"({"preferred": {"x": 400, "y": 10}})"}},
         {"0 0 80 30", "0 30 300 10"}},
        {"flexible ones share what is left",
         row,
         R"({"controlsWidth": true})",
         {300, 100},
         {{{1, 9}, R"({"preferred": {"x": 90}})"}, {{1, 9}, R"({"flexible": {"x": 2}})"}, {{1, 9}, R"({"flexible": {"x": 1}})"}},
         {"0 0 90 9", "90 0 140 9", "230 0 70 9"}},
        {"too little room",
         row,
         R"({"controlsWidth": true})",
         {100, 100},
         {{{1, 9}, R"({"minimum": {"x": 40}, "preferred": {"x": 80}})"}, {{1, 9}, R"({"preferred": {"x": 80}})"}},
         {"0 0 60 9", "60 0 40 9"}},
        {"ignored", row, "{}", {100, 100}, {{{10, 10}, R"({"ignored": true})"}, {{10, 10}}}, {"45 45 10 10", "0 0 10 10"}},
        {"as many columns as fit",
         grid,
         R"({"cellSize": {"x": 40, "y": 30}, "spacing": {"x": 10, "y": 5}})",
         {140, 100},
         {{}, {}, {}, {}},
         {"0 0 40 30", "50 0 40 30", "100 0 40 30", "0 35 40 30"}},
        {"two columns in the middle",
         grid,
         R"({"cellSize": {"x": 40, "y": 30}, "constraint": "Columns", "alignment": "UpperCentre"})",
         {140, 100},
         {{}, {}, {}},
         {"30 0 40 30", "70 0 40 30", "30 30 40 30"}},
        {"two rows",
         grid,
         R"({"cellSize": {"x": 40, "y": 30}, "constraint": "Rows"})",
         {140, 100},
         {{}, {}, {}},
         {"0 0 40 30", "40 0 40 30", "0 30 40 30"}},
    };
    for (const Case& layout : cases) {
        // Names the case in a failure, since the loop goes on to the next one.
        SCOPED_TRACE(layout.name);
        SceneObject& object = SceneObject::CreateWithRect("group");
        object.FindRect()->SetSize(layout.size);
        for (const Child& child : layout.children)
            AddChild(object, child.size, child.element);
        // The group comes after the children, so it has to find those already there.
        layout.add(object, layout.settings);
        RunFrames(1);
        EXPECT_EQ(PlacesIn(object), layout.places);
    }
}

// Each step changes one thing that should move the children. Nothing is measured until a frame has
// run, except at the end, where the rebuild is called by hand.
TEST_F(LayoutTest, ChangesAreArrangedAtTheEndOfTheFrameUnlessTheGroupIsOff) {
    auto& group = Add<engine::HorizontalGroup>(root);
    SceneObject& first = AddChild(root, {10, 10});
    SceneObject& second = AddChild(root, {10, 10});
    RunFrames(1);
    EXPECT_THAT(PlacesIn(root), ElementsAre("0 0 10 10", "10 0 10 10"));

    first.FindRect()->SetSize({30, 10});
    RunFrames(1);
    EXPECT_EQ(PlaceOf(second), "30 0 10 10");
    // An inactive child takes up no room, so the second one moves to the start.
    first.SetActive(false);
    RunFrames(1);
    EXPECT_EQ(PlaceOf(second), "0 0 10 10");
    first.SetActive(true);
    // A child that is made and destroyed within the same frame must leave no gap. The new order
    // then puts the 10 wide child before the 30 wide one.
    engine::Destroy(&AddChild(root, {50, 10}));
    second.SetAsFirstSibling();
    RunFrames(1);
    EXPECT_THAT(PlacesIn(root), ElementsAre("0 0 10 10", "10 0 30 10"));

    // With the group off, the loss of its neighbour must not move the first child, which stays at
    // 10.
    group.SetEnabled(false);
    engine::Destroy(&second);
    RunFrames(1);
    EXPECT_EQ(PlaceOf(first), "10 0 30 10");
    group.SetEnabled(true);
    // Arranges at once: no frame runs between this and the check.
    engine::RebuildLayout(root);
    EXPECT_EQ(PlaceOf(first), "0 0 30 10");
}

TEST_F(LayoutTest, ListsGrowWithWhatTheyHold) {
    root.FindRect()->SetSize({200, 1000});
    Add<engine::VerticalGroup>(root, R"({"controlsWidth": true, "expandsWidth": true, "controlsHeight": true})");
    // The list has no LayoutElement. The outer group learns its height from the group inside it,
    // so sizes must be worked out from the innermost level outwards.
    SceneObject& list = AddChild(root, {0, 0});
    SceneObject& below = AddChild(root, {0, 0}, R"({"preferred": {"y": 50}})");
    Add<engine::VerticalGroup>(list, R"({"padding": {"top": 10, "bottom": 10}, "controlsHeight": true})");
    SceneObject& row = AddChild(list, {0, 0}, R"({"preferred": {"y": 40}})");
    Add<engine::ContentSizeFitter>(root, R"({"vertical": "PreferredSize"})");
    RunFrames(1);
    // The row's 40 and a padding of 20 make the list 60 high; with the 50 below it, the root
    // shrinks from 1000 to 110.
    EXPECT_EQ(PlaceOf(below), "0 60 200 50");
    EXPECT_EQ(root.FindRect()->GetHeight(), 110);

    // A change two levels down has to reach the root within one frame: 100 + 20 = 120, and 120 +
    // 50 = 170.
    row.GetComponent<LayoutElement>()->SetPreferred({-1, 100});
    RunFrames(1);
    EXPECT_EQ(PlaceOf(below), "0 120 200 50");
    EXPECT_EQ(root.FindRect()->GetHeight(), 170);
}

TEST_F(LayoutTest, WhatAViewScrollsFillsItAndItsRowsShareTheRoom) {
    root.FindRect()->SetSize({100, 400});
    SceneObject& list = AddChild(root, {100, 0});
    Add<engine::ContentSizeFitter>(list, R"({"vertical": "AtLeastParent"})");
    Add<engine::GridGroup>(
        list,
        R"({"cellSize": [100, 90], "spacing": [0, 20], "constraint": "Columns", "constraintCount": 1, "expandsHeight": true})");
    AddChild(list, {});
    SceneObject& last = AddChild(list, {});
    // Two cells of 90 and a gap of 20 need 200. A view of 400 leaves (400 - 20) / 2 = 190 for each
    // row; one of 150 is too small, so the cells keep their 90 and the list is higher than the
    // view. Going on to 300 shows that the rows grow again, to 140.
    for (const auto& [height, place] : {std::pair(400, "0 210 100 190"), {150, "0 110 100 90"}, {300, "0 160 100 140"}}) {
        root.FindRect()->SetSize({100, float(height)});
        RunFrames(1);
        EXPECT_EQ(PlaceOf(last), place) << height;
    }
}

TEST_F(LayoutTest, FittersKeepProportions) {
    struct Case {
        const char* mode;
        Vector2 size;
    };
    root.FindRect()->SetSize({300, 100});
    // At a ratio of 2, a width of 40 gives a height of 20, and a height of 10 gives a width of 20.
    // In a parent of 300 by 100, the largest rect that fits is 200 by 100, and the smallest that
    // covers it is 300 by 150.
    for (const Case& expected : {Case{"WidthControlsHeight", {40, 20}}, Case{"HeightControlsWidth", {20, 10}},
                                 Case{"FitInParent", {200, 100}}, Case{"EnvelopeParent", {300, 150}}}) {
        SceneObject& child = AddChild(root, {40, 10});
        Add<engine::AspectRatioFitter>(child, ("{\"ratio\": 2, \"mode\": \"" + std::string(expected.mode) + "\"}").c_str());
        RunFrames(1);
        EXPECT_EQ(child.FindRect()->GetSize(), expected.size) << expected.mode;
    }
}

} // namespace
