/*
 * Drives a Dropdown the way a player would: the scene comes from JSON text, taps and keys go into
 * InputQueue, and a frame is run to have them handled. The fixture connects a Listener to
 * OnChanged before the first tap, so the tests can tell a new choice from a list that merely
 * closed. The places that are tapped follow from the rectangles in the scene text, so a change
 * there moves them too.
 */
#include "engine/text/Dropdown.h"

#include "engine/canvas/CanvasTypes.h"
#include "engine/canvas/Input.h"
#include "engine/text/TextTypes.h"
#include "support/SceneText.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Dropdown;
using engine::InputQueue;
using engine::PointerInput;
using engine::SceneObject;
using testing::ElementsAre;

namespace {

// A box of 200 x 50 with rows of 40, and a button that lies where its list opens.
constexpr auto kScene = R"([{"name": "Root", "Canvas": {}, "children": [
  {"name": "Below", "rect": {"anchor": "bottom-left", "position": [0, 0], "size": [1080, 990]}, "PointerArea": {}, "Button": {"onClick": {"action": "SetActive", "argument": false}}},
  {"name": "Box", "rect": {"anchor": "bottom-left", "position": [100, 1000], "size": [200, 50]}, "PointerArea": {},
   "Dropdown": {"label": "Label", "list": "List", "options": ["Waltz", "Tango", "Rumba"], "value": 1}, "children": [
    {"name": "Label", "Text": {"takesPointer": false}},
    {"name": "List", "active": false, "rect": {"anchor": "stretch-bottom", "pivot": [0.5, 1], "height": 300}, "ScrollView": {"content": "Rows"}, "children": [
      {"name": "Rows", "rect": "stretch-top", "VerticalGroup": {}, "ContentSizeFitter": {"vertical": "PreferredSize"}, "children": [
        {"name": "Row", "rect": {"size": [200, 40]}, "PointerArea": {}, "Toggle": {}, "children": [{"name": "Name", "Text": {"takesPointer": false}}]}]}]}]}]}])";

class Listener : public engine::Object {
public:
    void Choose(int value) { values.push_back(value); }
    std::vector<int> values;
};

class DropdownTest : public test::Game {
protected:
    DropdownTest() {
        // The types come first, since the scene text names their components, and the search for
        // the Dropdown needs the loaded scene.
        engine::RegisterCanvasTypes();
        engine::RegisterTextTypes();
        test::LoadSceneText(kScene);
        box = engine::FindComponentOfType<Dropdown>();
        box->OnChanged().Add(engine::Bind<&Listener::Choose>(&listener));
        RunFrames(1);
    }
    // Press and release are queued together at one place for pointer 0, and a single frame handles
    // both.
    void Tap(engine::Vector2 place) {
        InputQueue::Push(PointerInput{PointerInput::Kind::Pressed, 0, place});
        InputQueue::Push(PointerInput{PointerInput::Kind::Released, 0, place});
        RunFrames(1);
    }
    std::string GetShown() const { return box->GetObject().FindChild("Label")->GetComponent<engine::Text>()->GetText(); }

    Dropdown* box;
    Listener listener;
};

TEST_F(DropdownTest, ATapOnARowChooses) {
    EXPECT_EQ(GetShown(), "Tango");
    // The box spans x 100 to 300 and y 1000 to 1050, so this is its middle.
    Tap({200, 1025});
    ASSERT_TRUE(box->IsOpen());
    // The list hangs from y 1000 in rows of 40: 960 to 1000, 920 to 960, then 880 to 920, which
    // holds 900 and stands for value 2.
    Tap({200, 900}); // the third row
    EXPECT_FALSE(box->IsOpen());
    EXPECT_EQ(GetShown(), "Rumba");
    EXPECT_THAT(listener.values, ElementsAre(2));
    Tap({200, 1025});
    // Choosing the value that is already set closes the list but reports nothing, so the listener
    // still has a single entry.
    Tap({200, 900}); // the same once more
    EXPECT_FALSE(box->IsOpen());
    EXPECT_THAT(listener.values, ElementsAre(2));
}

TEST_F(DropdownTest, ATapBesideItTheBackKeyAndItsOwnEndCloseTheListAndDoNothingElse) {
    SceneObject* const below = engine::FindObjectByName("Below");
    Tap({200, 1025});
    // Below reaches up to y 990 across the whole width, so this tap lies on its button. Had it
    // come through, Below would have been switched off, which the end of the test rules out.
    Tap({800, 500});
    EXPECT_FALSE(box->IsOpen());
    Tap({200, 1025});
    InputQueue::Push(engine::KeyInput{.key = engine::Key::Back});
    RunFrames(1);
    EXPECT_FALSE(box->IsOpen());
    // The open list uses up the Back key, so other code that asks for it in this frame doesn't see
    // it.
    EXPECT_FALSE(engine::Input::WasKeyPressed(engine::Key::Back));
    Tap({200, 1025});
    box->GetObject().SetActive(false);
    // The list counts as closed at once, without a frame in between; the search for a leftover
    // Choices object waits for one.
    EXPECT_FALSE(box->IsOpen());
    RunFrames(1);
    EXPECT_EQ(engine::FindObjectByName("Choices"), nullptr);
    EXPECT_TRUE(below->IsActiveSelf());
    EXPECT_THAT(listener.values, testing::IsEmpty());
}

TEST_F(DropdownTest, TheListOpensUpwardsWhereThereIsNoRoomBelow) {
    // The box now spans y 60 to 110. Three rows need 120 and only 60 are left below, so the rows
    // stand from 110 to 230, with the first option on top at 190 to 230.
    box->GetRect().SetAnchoredPosition({100, 60});
    Tap({200, 85});
    Tap({200, 60 + 50 + 100}); // the first of three rows above it
    EXPECT_EQ(GetShown(), "Waltz");
}

TEST_F(DropdownTest, FewerOptionsKeepAValidChoice) {
    // The false keeps the listener out of it. Value 2 no longer exists once a single option is
    // left, so the choice falls back to 0, again without a report.
    box->SetValue(2, false);
    box->SetOptions({"Waltz"});
    EXPECT_EQ(box->GetValue(), 0);
    EXPECT_EQ(GetShown(), "Waltz");
    EXPECT_THAT(listener.values, testing::IsEmpty());
}

} // namespace
