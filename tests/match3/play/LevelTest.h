// Levels of tests: their files stand in the folder "levels" beside this one. Those of the game itself play in tests/boot.
#pragma once
#include "diary/LevelReplay.h"
#include "framework/BundleFiles.h"
#include "support/PlayerFolder.h"

namespace test {

class LevelTest : public PlayerFolder, private game::BundleFileSource {
protected:
    LevelTest();
    ~LevelTest() override;

    // A file of that folder: the record of a level, then what tells the boards apart that followed, one after each action.
    struct Recorded {
        std::string code;
        game::LevelRecord record;
        std::vector<uint64_t> boards;
    };
    static Recorded ReadRecorded(std::string_view name);
    // The next scene or driver plays it with the same seed.
    static void ChooseLevel(const game::LevelRecord& record);

private:
    std::optional<std::filesystem::path> GetFilePath(std::string_view bundle, std::string_view path) override;
    std::optional<std::filesystem::path> GetFilePathFromFilename(std::string_view bundle, std::string_view filename) override;
    std::string GetCurrentVersion(std::string_view) override { return {}; }
};

} // namespace test
