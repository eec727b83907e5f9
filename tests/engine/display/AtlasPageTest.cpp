/*
 * Checks when an atlas page reads its pixels anew. A counting reader stands behind the page, and
 * the tests call Expect between frames until it has run twice: once because the window grew, once
 * because the page went unasked for too long.
 */
#include "engine/display/AtlasPage.h"

#include "engine/core/Frame.h"
#include "engine/display/Screen.h"
#include "engine/display/Window.h"
#include "support/TestGame.h"

#include <SDL.h>
#include <atomic>
#include <gtest/gtest.h>

namespace {

class AtlasPages : public test::Game {
protected:
    AtlasPages() {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        EXPECT_TRUE(engine::Window::Open({.width = 540, .height = 960}));
        // FreeUnseen runs in the Draw step, so only RunFrames lets pages go.
        engine::AddFrameStep(engine::FrameStep::Draw, &engine::AtlasPage::FreeUnseen);
    }
    ~AtlasPages() override {
        engine::Window::Close();
        engine::Screen::Set({1080, 1920});
    }
};

TEST_F(AtlasPages, StayInUseAfterTheWindowHasGrownUntilFinerOnesAreRead) {
    constexpr int kSize = 512;
    std::atomic<int> reads = 0;
    const engine::AtlasPage page(kSize, kSize, [&reads] {
        ++reads;
        return std::vector<uint8_t>(size_t(kSize) * kSize * 4, 255);
    });
    for (test::Patience patience; patience && !engine::AtlasPage::Expect(&page);)
        RunFrames();
    ASSERT_TRUE(engine::AtlasPage::Expect(&page));
    engine::Window::SetSize(1080, 1920);
    // The page is asked for before each frame, so it counts as seen while the finer pixels are
    // read, and the coarse ones must serve until then.
    for (test::Patience patience; patience && reads < 2; RunFrames())
        EXPECT_TRUE(engine::AtlasPage::Expect(&page));
    EXPECT_EQ(reads, 2) << "it was small before";
    for (int i = 0; i < 20; ++i, RunFrames())
        EXPECT_TRUE(engine::AtlasPage::Expect(&page));
}

TEST_F(AtlasPages, AreForgottenWhenTheyComeToTheCardTooLate) {
    constexpr int kSize = 512;
    std::atomic<int> reads = 0;
    const engine::AtlasPage page(kSize, kSize, [&reads] {
        ++reads;
        return std::vector<uint8_t>(size_t(kSize) * kSize * 4, 255);
    });
    for (test::Patience patience; patience && reads < 2;) {
        EXPECT_FALSE(engine::AtlasPage::Expect(&page)) << "it was seen for a frame each time";
        // With 200 frames between two calls the page arrives unseen and is dropped.
        for (int i = 0; i < 200; ++i)
            RunFrames();
    }
    EXPECT_EQ(reads, 2);
}

} // namespace
