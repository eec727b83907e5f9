/*
 * Starts the menu four times, each time with one file of the story cut in half or gone, and
 * expects that the shield over the menu lifts and that an error is logged. A replaced path on the
 * failing disk stands for the damage, so the real content is never touched.
 */
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "engine/canvas/Graphic.h"
#include "support/FailingDisk.h"
#include "support/PlayerFolder.h"

#include <algorithm>

namespace {

using DamagedStory = test::PlayerFolder;

// Whatever became of the story's files: the menu takes taps, and the log says what is missing.
TEST_F(DamagedStory, LeavesTheMenuOpen) {
    const std::string diary = "content/packed/updater-bundles/Economy/diary/";
    const struct {
        std::string file;
        const char* insteadOfIt;
    } cases[] = {{diary + "chapters.json", "half"},
                 {diary + "1/day_1.json", "missing"},
                 {"content/templates/MenuStory.json", "half"},
                 {"content/templates/DiaryTransitionScreen.json", "missing"}};
    game::RegisterGameTypes();
    game::ConnectGameServices();
    // Errors are what this test wants to see, so they must not fail it by themselves.
    failOnErrors = false;
    for (const auto& each : cases) {
        SCOPED_TRACE(each.file);
        const std::string whole = engine::ReadFile(each.file).value();
        // The whole file is read before the disk is made to fail, and its first half is written to
        // the test's own folder.
        ASSERT_TRUE(engine::WriteFile(m_folder / "half", whole.substr(0, whole.size() / 2)));
        test::FailingDisk disk;
        // Nothing is ever written under the name "missing", so reading there finds no file.
        disk.replaced[each.file] = m_folder / each.insteadOfIt;
        // Throws away earlier lines, so that an error found below comes from this start.
        TakeLog();
        game::StartAt("Menu");
        const auto isShielded = [] {
            const engine::SceneObject* const shield = engine::FindObjectByName("StoryShield");
            // A shield that is not there covers nothing, and counts as lifted.
            return !shield || shield->GetComponent<engine::Graphic>()->IsEnabled();
        };
        for (test::Patience patience; patience && isShielded();)
            RunFrames(1, 0.1);
        EXPECT_FALSE(isShielded());
        EXPECT_TRUE(std::ranges::any_of(TakeLog(), [](const std::string& line) { return line.starts_with("error: "); }));
        engine::DestroyEverything();
        RunFrames();
        // The next case should not begin with the file this one may have left.
        std::filesystem::remove(m_file);
    }
}

} // namespace
