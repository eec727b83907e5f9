/*
 * Loads a whole screen from JSON text, plays taps and drags on it by script, and checks what the
 * widgets made of them. It ties together what other tests take singly: links between objects,
 * actions bound in data, layout, sliders and scrolling.
 */
#include "engine/canvas/CanvasTypes.h"
#include "engine/canvas/InputScript.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Slider.h"
#include "support/SceneText.h"
#include "support/TestGame.h"

using engine::FindObjectByName;
using engine::InputScript;
using engine::SceneObject;

namespace {

class SceneData : public test::Game {
protected:
    SceneData() { engine::RegisterCanvasTypes(); }
};

TEST_F(SceneData, AScreenWrittenAsTextWorks) {
    // Paths start from the object that holds them: "../Popup" is a sibling of Open, while ".." in
    // Close is the popup itself.
    test::LoadSceneText(R"([
      {"name": "Root", "rect": {}, "Canvas": {}, "children": [
        {"name": "Open", "Image": {}, "Button": {"onClick": {"target": "../Popup", "action": "SetActive", "argument": true}}},
        {"name": "Popup", "active": false, "rect": "stretch", "Image": {}, "children": [
          {"name": "Volume", "rect": {"position": [0, 500], "size": [400, 60]}, "PointerArea": {},
           "Slider": {"fill": "Fill", "maximum": 10, "value": 5, "onChanged": {"target": "../Bar", "component": "Slider", "action": "SetValue"}},
           "children": [{"name": "Fill", "rect": "stretch", "Image": {}}]},
          {"name": "Bar", "rect": {"position": [0, 700]}, "Slider": {"maximum": 10}},
          {"name": "List", "rect": {"position": [0, 100], "size": [400, 400]}, "PointerArea": {}, "Mask": {}, "ScrollView": {"content": "Rows"},
           "children": [{"name": "Rows", "rect": {"anchor": "stretch-top"},
             "VerticalGroup": {"spacing": 10, "padding": {"top": 20}, "alignment": "UpperCentre"}, "ContentSizeFitter": {"vertical": "PreferredSize"},
             "children": [{"name": "A", "rect": {"size": [300, 300]}, "Image": {}}, {"name": "B", "rect": {"size": [300, 300]}, "Image": {}}]}]},
          {"name": "Idle", "rect": {"position": [0, -700]}, "Image": {}, "Button": {"onClick": null}},
          {"name": "Close", "rect": {"position": [0, -500]}, "Image": {},
           "PointerEvents": {"down": {"target": "..", "action": "SetActive", "argument": false}}}
        ]}
      ]}
    ])");
    // The order matters: the other targets lie in the popup, which is inactive until Open is
    // tapped. Idle has a null action, and tapping it must do no harm.
    ASSERT_TRUE(InputScript::Play("tap Open\n"
                                  "tap Idle\n"
                                  "drag Volume 100 0\n"
                                  "drag List 0 150 0.5\n",
                                  "test"));
    RunSeconds(2);
    EXPECT_FALSE(InputScript::IsPlaying());
    EXPECT_FALSE(InputScript::HasFailed());
    // Padding, two rows and the gap: 20 + 300 + 10 + 300.
    EXPECT_EQ(FindObjectByName("Rows")->FindRect()->GetHeight(), 630);
    // Dragging 100 along a slider 400 wide adds a quarter of 10 to the 5 it had. The bar gets the
    // value through onChanged, and Fill covers three quarters of 400.
    EXPECT_FLOAT_EQ(FindObjectByName("Bar")->GetComponent<engine::Slider>()->GetValue(), 7.5f);
    EXPECT_FLOAT_EQ(FindObjectByName("Fill")->FindRect()->GetWidth(), 300);
    // The rows are 630 - 400 = 230 higher than the view, so a drag of 150 covers more than half
    // the way.
    EXPECT_LT(FindObjectByName("List")->GetComponent<engine::ScrollView>()->GetVerticalPosition(), 0.5f);
    InputScript::Play("tap Close", "test");
    RunSeconds(0.5);
    // The popup is only inactive, but a search by name passes over inactive objects.
    EXPECT_EQ(FindObjectByName("Popup"), nullptr);
}

} // namespace
