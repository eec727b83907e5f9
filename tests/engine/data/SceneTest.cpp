/*
 * Tests how scene text becomes live objects and how these are copied, linked and reported on. The
 * fixture registers two small components, Label and Panel, whose Describe functions say which
 * members and actions the text may name. Labels note their callbacks in g_calls, which shows the
 * order of events. References are written as paths, and much here is about when a path finds its
 * object: after the whole scene is built, anew for a copy, and again when another scene is loaded.
 */
#include "engine/core/RectTransform.h"
#include "engine/data/Clone.h"
#include "engine/data/DesignerEvent.h"
#include "support/SceneText.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Asset;
using engine::Component;
using engine::Ref;
using engine::SceneObject;
using engine::Template;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Shared by the tests and by all labels, so it is cleared before the calls that are to be
// compared.
std::vector<std::string> g_calls;

enum class Mood { Calm, Merry };

class Label : public Component {
public:
    // Only the text is a member for the data. The mood and the followed label are reached through
    // actions, so a change in them shows that an event passed on its argument in the right type.
    static void Describe(engine::Describer<Label>& type) {
        type.Base<Component>()
            .Field<&Label::m_text>("text")
            .Action("SetText", &Label::SetText)
            .Action("SetMood", &Label::SetMood)
            .Action("Follow", &Label::Follow);
    }
    void WhenCreated() override { g_calls.push_back(GetName() + " created"); }
    // Notes the text as well, to show that members are set before an object is enabled.
    void WhenEnabled() override { g_calls.push_back(GetName() + " enabled: " + m_text); }
    void SetText(const std::string& text) { m_text = text; }
    void SetMood(Mood mood) { m_mood = mood; }
    void Follow(Ref<Label> other) { m_followed = other; }

    std::string m_text = "-";
    Mood m_mood = Mood::Calm;
    Ref<Label> m_followed;
};

// A plain structure and not a component, to show that references inside the elements of a list are
// linked too.
struct Row {
    Ref<Label> m_label;
    int m_count = 0;
    static void Describe(engine::Describer<Row>& type) { type.Field<&Row::m_label>("m_label").Field<&Row::m_count>("m_count"); }
};

class Panel : public Component {
public:
    static void Describe(engine::Describer<Panel>& type) {
        type.Base<Component>()
            .Field<&Panel::m_title>("m_title")
            .Field<&Panel::m_button>("m_button")
            .Field<&Panel::m_rows>("m_rows")
            .Field<&Panel::m_onClick>("m_onClick")
            .Field<&Panel::m_shared>("m_shared")
            .Field<&Panel::m_onSlide>("m_onSlide")
            .AfterLoad<&Panel::Loaded>();
    }
    void Loaded() { ++m_loads; }

    Ref<Label> m_title;
    Ref<SceneObject> m_button;
    std::vector<Row> m_rows;
    engine::DesignerEvent<> m_onClick;
    // Held by a pointer, so a copy needs an event of its own. With a shared one, raising it on the
    // copy would change the label of the original.
    std::shared_ptr<engine::DesignerEvent<>> m_shared;
    engine::DesignerEvent<int> m_onSlide;
    // Not described, so scene text can't set it. It counts the runs of Loaded.
    int m_loads = 0;
};

} // namespace

// Turns the argument "Merry" in the panel's text into a Mood. A name that is not listed, such as
// "Angry", is reported.
template <>
struct engine::EnumerationNames<Mood> {
    static constexpr EnumerationValue values[] = {{"Calm", 0}, {"Merry", 1}};
};

namespace {

class Scenes : public test::Game {
protected:
    Scenes() {
        // Scene text finds components by name, so the types are registered before a test loads
        // anything.
        engine::RegisterTypes<Label, Panel>();
        g_calls.clear();
    }
    // The path must lead to an object that has a Label, as both results are dereferenced at once.
    static Label& LabelAt(const SceneObject& object, std::string_view path) {
        return *object.FindChild(path)->GetComponent<Label>();
    }
};

// Paths start at the object that holds the panel. An event takes a list of calls or a single one
// without the list. The call of m_onSlide brings its own argument, a path to a Label, which is
// passed on in place of the number the event is raised with.
constexpr std::string_view kPanel = R"({
    "rect": {"size": [600, 400]},
    "Panel": {
        "m_title": "Title", "m_button": "Box/Button", "m_rows": [{"m_label": "Box/Button/Text", "m_count": 2}],
        "m_onClick": [{"target": "Title", "action": "SetText", "argument": "clicked"}, {"target": "Box", "action": "SetActive", "argument": false}],
        "m_shared": {"target": "Title", "action": "SetMood", "argument": "Merry"},
        "m_onSlide": {"target": "Title", "action": "Follow", "argument": "Box/Button/Text"}
    },
    "children": [
        {"name": "Title", "Label": {"text": "Hello"}},
        {"name": "Box", "children": [{"name": "Button", "children": [{"name": "Text", "Label": {}}]}]}
    ]
})";

TEST_F(Scenes, ObjectsComeToLifeTogetherWithTheirMembersSet) {
    const engine::Scene& scene = test::LoadSceneText(R"([
        {"name": "First", "Label": {"text": "one"}, "children": [{"name": "Below", "Label": {"text": "two"}}]},
        {"name": "Off", "active": false, "tag": "Hidden", "layer": 5, "Label": {}},
        {"Label": [{"text": "three"}, {"text": "four", "enabled": false}], "transform": {"position": [1, 2, 3], "rotation": 90, "scale": 2}}
    ])");
    // The active objects are all created, parents before children, before the first is enabled.
    // "Off" is inactive and gets neither call. The object without a name is called after its
    // component, and its second label is disabled, so it is created but not enabled.
    EXPECT_THAT(g_calls, ElementsAre("First created", "Below created", "Label created", "Label created", "First enabled: one",
                                     "Below enabled: two", "Label enabled: three"));
    ASSERT_EQ(scene.GetRoots().size(), 3u);
    EXPECT_EQ(scene.GetRoots()[1]->GetTag(), "Hidden");
    EXPECT_EQ(scene.GetRoots()[1]->GetLayer(), 5);
    const engine::Transform& place = scene.GetRoots()[2]->GetTransform();
    EXPECT_EQ(place.GetLocalPosition(), engine::Vector3(1, 2, 3));
    // A single number as rotation turns around z, and one as scale counts for all three axes. The
    // angle may come back slightly rounded.
    EXPECT_NEAR(place.GetLocalAngles().z, 90, 1e-3);
    EXPECT_EQ(place.GetLocalScale(), engine::Vector3(2, 2, 2));
}

TEST_F(Scenes, RectanglesAreLaidOutByAnchors) {
    struct Case {
        const char* rect;
        engine::Rect expected; // in a parent of 1000 x 500, from its lower left
    };
    // Without an anchor the rectangle is centred: (1000 - 200) / 2 = 400 and (500 - 100) / 2 =
    // 200. At "top-left" its own upper left corner is placed, so the lower edge is at 500 - 20 -
    // 100 = 380. Four margins are left, top, right and bottom: 1000 - 10 - 30 = 960 wide and 500 -
    // 20 - 40 = 440 high. Two are horizontal and vertical: in the right half, x is 500 + 10 = 510
    // and the width 500 - 2 * 10 = 480.
    const Case cases[] = {
        {R"({"size": [200, 100]})", {400, 200, 200, 100}},
        {R"({"anchor": "top-left", "position": [10, -20], "size": [200, 100]})", {10, 380, 200, 100}},
        {R"({"anchor": "top", "pivot": [0.5, 0.5], "size": [200, 100]})", {400, 450, 200, 100}},
        {R"("stretch")", {0, 0, 1000, 500}},
        {R"({"anchor": "stretch", "margins": [10, 20, 30, 40]})", {10, 40, 960, 440}},
        {R"({"anchor": "stretch-bottom", "margins": 50, "height": 120})", {50, 0, 900, 120}},
        {R"({"anchor": [[0.5, 0], [1, 1]], "margins": [10, 0]})", {510, 0, 480, 500}},
    };
    for (const Case& each : cases) {
        // The parent has its pivot at the lower left, so the corners of the child can be compared
        // with the expected numbers directly.
        const engine::Scene& scene = test::LoadSceneText(
            R"({"rect": {"size": [1000, 500], "pivot": [0, 0]}, "children": [{"rect": )" + std::string(each.rect) + "}]}");
        const auto corners = scene.GetRoots()[0]->GetChild(0).FindRect()->GetWorldCorners();
        const engine::Rect& r = each.expected;
        // Corner 0 is the lower left and corner 2 the upper right. Together they fix both place
        // and size.
        EXPECT_EQ(engine::Vector2(corners[0]), engine::Vector2(r.x, r.y)) << each.rect;
        EXPECT_EQ(engine::Vector2(corners[2]), engine::Vector2(r.Right(), r.Top())) << each.rect;
    }
}

TEST_F(Scenes, TemplatesArePlacedWithOverrides) {
    const auto button = test::MakeTemplate(
        "GoldButton", R"({"rect": {"size": [300, 90]}, "children": [{"name": "Text", "Label": {"text": "?"}}]})");
    const auto popup = test::MakeTemplate("Popup", R"({"active": false, "rect": {}, "children": [
        {"template": "GoldButton", "name": "Yes", "at": {"Text": {"Label": {"text": "Yes"}}}},
        {"template": "GoldButton", "name": "No", "rect": {"position": [0, -100]}}]})");
    // Overrides meet on two levels here, as Popup already changes the buttons it contains. An
    // entry under "at" finds its part by path, even inside the nested template, and may change
    // members or add children.
    const engine::Scene& scene = test::LoadSceneText(R"([{"rect": {}, "children": [
        {"template": "Popup", "active": true, "Panel": {"m_title": "No/Text"}, "at": {"No/Text": {"Label": {"text": "Never"}},
         "Yes": {"children": [{"name": "Star"}]}}}]}])");
    const SceneObject& placed = scene.GetRoots()[0]->GetChild(0);
    EXPECT_EQ(placed.GetName(), "Popup");
    EXPECT_EQ(LabelAt(placed, "Yes/Text").m_text, "Yes");
    EXPECT_EQ(LabelAt(placed, "No/Text").m_text, "Never");
    EXPECT_EQ(placed.GetComponent<Panel>()->m_title, &LabelAt(placed, "No/Text"));
    // The override names only a position, so the size still comes from GoldButton.
    EXPECT_EQ(placed.FindChild("No")->FindRect()->GetSize(), engine::Vector2(300, 90));
    EXPECT_EQ(placed.FindChild("No")->FindRect()->GetAnchoredPosition(), engine::Vector2(0, -100));
    EXPECT_TRUE(placed.FindChild("Yes/Star"));

    // Made from the template itself, so nothing the scene overrides shows: it is inactive and "No"
    // still has the text of the button.
    SceneObject& made = popup->Instantiate();
    EXPECT_FALSE(made.IsActiveSelf());
    EXPECT_EQ(LabelAt(made, "No/Text").m_text, "?");
    // Two labels in the placed popup and two in the made one. As the made one is inactive, the
    // search has to include such objects.
    EXPECT_EQ(engine::FindComponentsOfType(engine::TypeOf<Label>(), true).size(), 4u); // the originals are found by nobody
}

TEST_F(Scenes, CopiesPointToTheirOwnParts) {
    const engine::Scene& scene = test::LoadSceneText(kPanel);
    Panel& original = *scene.GetRoots()[0]->GetComponent<Panel>();
    // Changed after loading, to show that a copy takes the present state and not the one in the
    // text.
    original.m_title->m_text = "changed";
    // Added in code and not by the text, so a copy must not have it. Carried over and bound to the
    // copy, it would move that from index 1 to 0 when the event is raised.
    original.m_onClick.Add(engine::Bind<&SceneObject::SetAsFirstSibling>(&original.GetObject()));
    g_calls.clear();

    Panel& copy = engine::Clone(original);
    EXPECT_THAT(g_calls, ElementsAre("Title created", "Text created", "Title enabled: changed", "Text enabled: -"));
    const SceneObject& object = copy.GetObject();
    EXPECT_EQ(copy.m_loads, 1);
    EXPECT_EQ(copy.m_title, &LabelAt(object, "Title"));
    EXPECT_EQ(copy.m_button, object.FindChild("Box/Button"));
    EXPECT_EQ(copy.m_rows[0].m_label, &LabelAt(object, "Box/Button/Text"));
    EXPECT_EQ(copy.m_rows[0].m_count, 2);
    EXPECT_EQ(object.FindRect()->GetSize(), engine::Vector2(600, 400));

    // The calls have to land on the Title and Box of the copy. The checks on the original show
    // that its label was left alone.
    copy.m_onClick.Raise();
    copy.m_shared->Raise();
    copy.m_onSlide.Raise(3);
    EXPECT_EQ(copy.m_title->m_text, "clicked");
    EXPECT_EQ(copy.m_title->m_mood, Mood::Merry);
    EXPECT_EQ(copy.m_title->m_followed, &LabelAt(object, "Box/Button/Text"));
    EXPECT_FALSE(object.FindChild("Box")->IsActiveSelf());
    EXPECT_EQ(original.m_title->m_text, "changed");
    EXPECT_EQ(original.m_title->m_mood, Mood::Calm);
    EXPECT_EQ(object.GetSiblingIndex(), 1u); // the listener stayed with the original
}

TEST_F(Scenes, ReferencesReachOtherScenesWhileTheyAreLoaded) {
    const engine::Scene& control = test::LoadSceneText(R"([
        {"name": "Here", "Panel": {"m_title": "Menu:/Root/Title", "m_button": "/There/Below",
                                   "m_onClick": {"target": "Menu:/Root/Title", "action": "SetText", "argument": "hi"}}},
        {"name": "There", "children": [{"name": "Below", "Panel": {"m_button": "../../Here"}}]}])",
                                                       "Control");
    Panel& panel = *control.GetRoots()[0]->GetComponent<Panel>();
    // Copied while the path into Menu is still open, so the copy has to be linked later as well.
    Panel& copy = engine::Clone(panel);
    // A path into a scene that is not loaded stays empty without a message. The one message is
    // about "../../Here": from Below the first step leads to There, which is a root, and the
    // second leads out.
    EXPECT_EQ(panel.m_title, nullptr);
    EXPECT_EQ(panel.m_button, control.GetRoots()[1]->FindChild("Below"));
    EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("leads out of the objects")));

    // Done twice, since a reference is emptied when the other scene goes and has to find the new
    // Title when it comes back. That one starts with "-" again, so "hi" must come from this visit.
    for (int visit = 0; visit < 2; ++visit) {
        engine::Scene& menu = test::LoadSceneText(R"({"name": "Root", "children": [{"name": "Title", "Label": {}}]})", "Menu");
        Label& title = LabelAt(*menu.GetRoots()[0], "Title");
        EXPECT_EQ(panel.m_title, &title);
        EXPECT_EQ(copy.m_title, &title);
        panel.m_onClick.Raise();
        EXPECT_EQ(title.m_text, "hi");
        menu.Unload();
        EXPECT_EQ(panel.m_title, nullptr);
    }
}

TEST_F(Scenes, TemplatesMayPointIntoTheSceneThatPlacesThem) {
    const auto sign = test::MakeTemplate("Sign", R"({"Panel": {"m_title": "Hall:/Last/Title"}})");
    // The sign stands before "Last", so its path can be resolved only when all roots of the hall
    // are there.
    const engine::Scene& hall = test::LoadSceneText(
        R"([{"name": "First"}, {"template": "Sign"}, {"name": "Last", "children": [{"name": "Title", "Label": {}}]}])", "Hall");
    EXPECT_EQ(hall.GetRoots()[1]->GetComponent<Panel>()->m_title, &LabelAt(*hall.GetRoots()[2], "Title"));
}

TEST_F(Scenes, WhatDoesNotFitIsReportedWithItsLineAndTheRestGoesOn) {
    const auto loop = test::MakeTemplate("Loop", R"({"children": [{"template": "Loop"}]})");
    const engine::Scene& scene = test::LoadSceneText(R"([
        {"name": "Panel", "Picture": {}, "colour": 1,
         "Panel": {"m_title": "Nobody", "m_typo": 1,
                   "m_button": "Twin",
                   "m_rows": [{"m_label": "Last"}],
                   "m_onClick": [{"action": "Explode"}, {"target": "Last", "action": "SetEnabled"},
                                 {"target": "Label", "action": "SetMood", "argument": "Angry"}, "Close"]},
         "children": [{"name": "Twin"}, {"name": "Twin"}, {"name": "Last", "Panel": {}}, {"Label": {"text": "fine"}}]},
        {"template": "Nothing", "at": {"Child": {}}, "active": "yes"},
        {"template": "Loop"}, 5
    ])");
    EXPECT_THAT(
        TakeLog(),
        ElementsAre("error: Test:2: there is no component \"Picture\"", "error: Test:2: an object has no member \"colour\"",
                    "error: Test:9: there is no template \"Nothing\"", "error: Test:9: there is no object \"Child\"",
                    "error: Test:9: \"yes\" is no Boolean", "error: Loop:1: the template \"Loop\" contains itself",
                    "error: Test:10: an object stands in braces", "error: Test:3: there is no object \"Nobody\"",
                    "error: Test:3: Panel has no member \"m_typo\"", "error: Test:4: there are several \"Twin\" side by side",
                    "error: Test:5: \"Last\" has no Label", "error: Test:6: \"Panel\" has no action \"Explode\"",
                    "error: Test:6: several components of \"Last\" have the action \"SetEnabled\": name the \"component\"",
                    "error: Test:7: \"Angry\" is no Mood", "error: Test:7: a call stands in braces"));
    // A mistake costs only the part it is in, so this label is loaded beside the faulty entries.
    EXPECT_EQ(LabelAt(*scene.GetRoots()[0], "Label").m_text, "fine");
}

} // namespace
