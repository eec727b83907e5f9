/*
 * Tests how files of a bundle are found by name and read into settings. The fixture writes a small
 * content folder and points the engine's global content path at it, then removes it and sets the
 * path back, so later tests in the process are not affected.
 */
#include "engine/data/Files.h"
#include "framework/JSONBundle.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>
#include <unistd.h>

using testing::ElementsAre;
using testing::StartsWith;

namespace {

struct Settings {
    // The defaults show which fields a file has filled in and which it left alone.
    int StartMaxLives = 5;
    float Rate = 2;
    static void Describe(engine::Describer<Settings>& type) {
        type.Field<&Settings::StartMaxLives>("StartMaxLives").Field<&Settings::Rate>("Rate");
    }
};

class BundleFiles : public test::Game {
protected:
    BundleFiles() {
        engine::Folders::SetContent(m_content);
        const std::filesystem::path bundles = m_content / "packed/updater-bundles";
        engine::WriteFile(bundles / "Economy.manifest", R"({"BundleVersion": "12"})");
        engine::WriteFile(bundles / "Economy/diary/Day_1.json", R"({"Rate": 3, "Unknown": []})");
        engine::WriteFile(bundles / "Economy/broken.json", "{");
        engine::WriteFile(bundles / "secret.json", R"({"Rate": 9})");
    }
    ~BundleFiles() override {
        std::filesystem::remove_all(m_content);
        engine::Folders::SetContent("content");
    }
    // The process id keeps test runs side by side out of each other's files. As a member it is
    // ready before the constructor's body uses it.
    const std::filesystem::path m_content = std::filesystem::temp_directory_path() / ("bundles" + std::to_string(::getpid()));
};

TEST_F(BundleFiles, AreFoundWhateverTheLetterCase) {
    const auto day = m_content / "packed/updater-bundles/Economy/diary/Day_1.json";
    EXPECT_EQ(game::GetBundleFilePath("Economy", "diary\\day_1.JSON"), day);
    // Searches the folders of the bundle for a bare file name; a name with a folder in it matches
    // nothing.
    EXPECT_THAT(game::GetBundleFileCopiesFromFilename("Economy", "DAY_1.json"), ElementsAre(day));
    EXPECT_THAT(game::GetBundleFileCopiesFromFilename("Economy", "diary/Day_1.json"), ElementsAre());
    // The file exists beside the bundle's folder, so it is refused for leading out of the bundle,
    // not for being absent.
    EXPECT_FALSE(game::GetBundleFilePath("Economy", "../secret.json"));
    EXPECT_FALSE(game::GetBundleFilePath("Match3", "Day_1.json"));
    EXPECT_EQ(game::GetCurrentBundleVersion("Economy"), "12");
    EXPECT_EQ(game::GetCurrentBundleVersion("Match3"), "");
}

TEST_F(BundleFiles, FillSettings) {
    Settings settings;
    EXPECT_TRUE(game::JSONBundle("Economy", "diary/Day_1.json").LoadBundle(settings));
    // The file has Rate only, so StartMaxLives keeps its default, and the key that Settings
    // doesn't have is passed over.
    EXPECT_EQ(settings.Rate, 3);
    EXPECT_EQ(settings.StartMaxLives, 5);
    EXPECT_FALSE(game::JSONBundle("Economy", "missing.json").LoadBundle(settings));
    // Covers both loads above: neither an unknown key nor a missing file is worth a message, while
    // a file that can't be parsed is.
    EXPECT_THAT(TakeLog(), ElementsAre());
    EXPECT_FALSE(game::JSONBundle("Economy", "broken.json").LoadBundle(settings));
    EXPECT_THAT(TakeLog(), ElementsAre(StartsWith("error: ")));
}

} // namespace
