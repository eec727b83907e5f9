// Levels of tests: their files stand in the folder "levels" beside this one.
#pragma once
#include "framework/BundleFiles.h"
#include "match3/play/LevelReplay.h"
#include "support/PlayerFolder.h"

namespace test {

class LevelTest : public PlayerFolder, private game::BundleFileSource {
protected:
    LevelTest();
    ~LevelTest() override;

    static std::filesystem::path GetFolder() { return "tests/match3/play/levels"; }

private:
    std::optional<std::filesystem::path> GetFilePath(std::string_view bundle, std::string_view path) override;
    std::optional<std::filesystem::path> GetFilePathFromFilename(std::string_view bundle, std::string_view filename) override;
    std::string GetCurrentVersion(std::string_view) override { return {}; }
};

} // namespace test
