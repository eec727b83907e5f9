/*
 * Plays short input scripts against a small menu and checks what becomes of the popup, the log and
 * the running game. Play parses the text and returns whether it is well formed. The steps are then
 * carried out while RunSeconds lets frames pass, so a test starts the script first and looks at
 * the result afterwards.
 */
#include "engine/canvas/InputScript.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasTypes.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/core/Application.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Button;
using engine::InputScript;
using engine::SceneObject;
using testing::ElementsAre;

namespace {

// A popup that a button opens and another one closes.
class InputScriptTest : public test::Game {
protected:
    InputScriptTest() {
        engine::RegisterCanvasTypes();
        root.AddComponent<engine::Canvas>();
        Wire(AddButton("OpenButton", root), popup, true);
        Wire(AddButton("CloseButton", popup), popup, false);
        // The popup is created with the members, before OpenButton, so it has to be moved to the
        // end to lie in front of that button.
        popup.SetAsLastSibling();
        popup.SetActive(false);
    }
    static Button& AddButton(const char* name, SceneObject& parent) {
        SceneObject& object = SceneObject::Create(name, &parent);
        object.AddComponent<engine::Image>();
        return object.AddComponent<Button>();
    }
    static void Wire(Button& button, SceneObject& target, bool active) {
        const engine::Action* action = engine::TypeOf<SceneObject>().FindAction("SetActive");
        button.OnClick().GetCalls().push_back({.target = &target, .action = action, .argument = active});
    }

    SceneObject& root = SceneObject::CreateWithRect("Menu");
    SceneObject& popup = SceneObject::Create("Popup", &root);
};

TEST_F(InputScriptTest, PlaysAsAPlayerWould) {
    ASSERT_TRUE(InputScript::Play("# opens and closes\n"
                                  "tap Menu/OpenButton\n"
                                  "until \"Popup\"\n"
                                  "wait 0.5\n"
                                  "tap Popup/CloseButton\n"
                                  "tap 540 960\n"
                                  "key Back\n"
                                  "quit\n",
                                  "test"));
    RunSeconds(0.4);
    EXPECT_TRUE(popup.IsActiveSelf());
    RunSeconds(0.3);
    EXPECT_FALSE(popup.IsActiveSelf());
    // The tap at 540 960 hits the middle of the 1080 by 1920 screen, where OpenButton lies, so the
    // popup is open again.
    RunSeconds(0.3);
    EXPECT_TRUE(popup.IsActiveSelf());
    EXPECT_FALSE(InputScript::IsPlaying());
    EXPECT_FALSE(InputScript::HasFailed());
    EXPECT_TRUE(engine::Application::IsQuitting());
}

TEST_F(InputScriptTest, HitsWhatHasYetToFindItsPlace) {
    SceneObject& column = SceneObject::CreateWithRect("Column", &root);
    column.AddComponent<engine::VerticalGroup>();
    AddButton("First", column);
    Wire(AddButton("Second", column), popup, true);
    // The tap is the first thing to happen, before the group has had a frame to place its buttons.
    ASSERT_TRUE(InputScript::Play("tap Second", "test"));
    RunSeconds(0.3);
    EXPECT_TRUE(popup.IsActiveSelf());
}

TEST_F(InputScriptTest, GivesUpWhereAPlayerCouldNotGoOn) {
    popup.SetActive(true);
    // The time for workers is static, so the old value is kept and put back below.
    const auto forWorkers = std::exchange(engine::ScriptPatience::TimeForWorkers, std::chrono::seconds(0));
    ASSERT_TRUE(InputScript::Play("tap OpenButton\nquit", "test"));
    RunSeconds(11);
    engine::ScriptPatience::TimeForWorkers = forWorkers;
    EXPECT_TRUE(InputScript::HasFailed());
    // The button stays covered, so the script fails and its quit is not reached.
    EXPECT_FALSE(engine::Application::IsQuitting());
    // Both lines are reported, as parsing goes on after the first bad one.
    EXPECT_FALSE(InputScript::Play("tap\nfly 3", "bad"));
    EXPECT_THAT(TakeLog(), ElementsAre("error: test:1: \"OpenButton\" is covered by /Menu/Popup/CloseButton",
                                       "error: bad:1: something is missing: tap", "error: bad:2: unknown step: fly 3"));
}

} // namespace
