/*
 * Loads scenes through the controller and looks for two objects by name, to see that the old scene
 * goes behind the curtain and that a second load keeps it up.
 */
#include "services/SceneController.h"
#include "boot/GameTypes.h"
#include "support/TestGame.h"

using engine::FindObjectByName;

namespace {

class SceneControllerTest : public test::Game {
protected:
    SceneControllerTest() {
        game::RegisterGameTypes();
        engine::LoadScene("Interface");
        engine::LoadScene("Popups");
        RunFrames(3);
    }
    ~SceneControllerTest() override { engine::DestroyEverything(); }

    static bool IsCurtainThere() { return FindObjectByName("Curtain"); }

    // Initialised before the constructor's body runs, so Instance() has to give a controller
    // before the scenes below are loaded.
    game::SceneController& scenes = *game::SceneController::Instance();
};

TEST_F(SceneControllerTest, ChangesScenesBehindTheCurtain) {
    scenes.LoadScene("Sample");
    RunSeconds(0.2);
    EXPECT_TRUE(IsCurtainThere());
    EXPECT_TRUE(FindObjectByName("Gallery"));
    while (scenes.CurrentlyLoading())
        RunFrames();
    EXPECT_FALSE(FindObjectByName("Gallery"));
    scenes.LoadScene("Popups"); // at once: the curtain stays for both
    RunFrames(10);
    EXPECT_TRUE(IsCurtainThere());
    RunSeconds(1);
    EXPECT_FALSE(IsCurtainThere());
    EXPECT_FALSE(scenes.CurrentlyLoading());
}

} // namespace
