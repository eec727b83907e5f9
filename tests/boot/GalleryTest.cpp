/*
 * Opens the gallery in a small hidden window and holds its pages to a few draw calls, and to no
 * allocations once they have settled. The fixture connects the services, opens the window and
 * waits for the archives before it loads any scene that may need them. Both tests then go on by
 * Draw, which runs a frame and shows it, so the counters they read come from frames that were
 * really drawn. The second test adds the hall with the dancing couple, and also looks whether they
 * move.
 */
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "engine/canvas/Toggle.h"
#include "engine/core/Transform.h"
#include "engine/data/SceneLoading.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Window.h"
#include "services/AssetBundleManager.h"
#include "support/Allocations.h"
#include "support/SceneText.h"
#include "support/TestGame.h"

namespace {

class GalleryTest : public test::Game {
protected:
    GalleryTest() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
        EXPECT_TRUE(engine::Window::Open({.width = 54, .height = 96, .isHidden = true}));
        test::LoadSceneText(R"([{"name": "Archives", "AssetBundleManager": {"m_preloadAssetBundles": ["meshes", "textures"]}}])");
        while (!game::AssetBundleManager::Initialised())
            RunFrames();
        engine::LoadScene("Interface");
        engine::LoadScene("Gallery");
        Draw(2);
    }
    ~GalleryTest() override {
        // The objects go first, while the window they were drawn in is still open.
        engine::DestroyEverything();
        engine::Window::Close();
    }

    void Draw(int frames) {
        for (int i = 0; i < frames; ++i) {
            RunFrames();
            engine::Window::Show();
        }
    }
    static void Open(const char* page) {
        // The bar has a toggle for each page, under the page's name, so a name in the table of
        // cases must match one there.
        const engine::SceneObject* bar = engine::FindObjectByName("Gallery")->FindChild("Bar");
        bar->FindChild(page)->GetComponent<engine::Toggle>()->SetOn(true);
    }
};

TEST_F(GalleryTest, PagesTakeFewDrawCallsAndNoMemoryAtRest) {
    struct Case {
        const char* page;
        uint32_t drawCalls;
    };
    constexpr Case kCases[] = {{"Pictures", 20}, {"Texts", 20},   {"Controls", 20}, {"List", 20}, {"Popups", 20},
                               {"Effects", 20},  {"Motions", 20}, {"Sounds", 20},   {"Dance", 45}};
    for (const Case& each : kCases) {
        SCOPED_TRACE(each.page);
        Open(each.page);
        // Opening a page may allocate and draw more, so it gets 80 frames to settle before
        // anything is measured.
        Draw(80);
        EXPECT_LT(engine::GraphicsDevice::GetCounters().drawCalls, each.drawCalls);
        // Only the difference over the next 20 frames counts; a single allocation in them fails
        // the page.
        const uint64_t before = test::CountAllocations();
        Draw(20);
        EXPECT_EQ(test::CountAllocations() - before, 0);
    }
}

TEST_F(GalleryTest, TheCoupleDancesInTheHallWithFewCalls) {
    engine::LoadScene("Waltz");
    Draw(40);
    const engine::SceneObject* const hand = engine::FindObjectByName("Woman")->FindBelow("hand.L");
    const engine::Vector3 before = hand->GetTransform().GetPosition();
    Draw(20);
    // A dance that stands still would be cheap too, so the hand has to be elsewhere after 20
    // frames.
    EXPECT_GT(glm::distance(hand->GetTransform().GetPosition(), before), 0.05f);
    EXPECT_LE(engine::GraphicsDevice::GetCounters().drawCalls, 40);
    EXPECT_EQ(engine::GraphicsDevice::GetCounters().uploads, 0);
}

} // namespace
