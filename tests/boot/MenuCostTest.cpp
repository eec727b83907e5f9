// What the menu takes of the device while nobody touches it.
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "diary/DiaryNarrative.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Window.h"
#include "menu/MenuController.h"
#include "support/Allocations.h"
#include "support/PlayerFolder.h"

namespace {

// The menu is drawn in a small hidden window. Draw runs a frame and shows it, so the counters have
// something to count.
class MenuCost : public test::PlayerFolder {
protected:
    MenuCost() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
        EXPECT_TRUE(engine::Window::Open({.width = 54, .height = 96, .isHidden = true}));
        game::StartAt("Menu");
    }
    ~MenuCost() override {
        engine::DestroyEverything();
        engine::Window::Close();
    }
    void Draw(int frames, double seconds = 1.0 / 60) {
        for (int i = 0; i < frames; ++i) {
            RunFrames(1, seconds);
            engine::Window::Show();
        }
    }
};

TEST_F(MenuCost, IsFewDrawCallsAndNoMemoryAtRest) {
    // Steps of a tenth of a second bring the menu to rest in fewer frames than the usual sixtieth.
    for (test::Patience patience; patience && !game::MenuController::IsFree();)
        Draw(1, 0.1);
    ASSERT_TRUE(game::MenuController::IsFree());
    game::DiaryNarrative::Instance()->StopNarrative(); // the two may be talking by now
    // Four seconds at 60 frames each, for what still moves or loads to come to its end.
    Draw(240);
    EXPECT_LE(engine::GraphicsDevice::GetCounters().drawCalls, 35);
    // Layers are counted only on request, so this comes before the frame whose number is read.
    engine::GraphicsDevice::CountLayers();
    Draw(1);
    EXPECT_LE(engine::GraphicsDevice::GetCounters().layers, 4) << "what is near hides the rest before it is drawn";
    // Taken after the layers were counted, so that whatever this costs stays out of the 20 frames
    // measured.
    const uint64_t before = test::CountAllocations();
    Draw(20);
    EXPECT_EQ(test::CountAllocations() - before, 0);
}

} // namespace
