// Level files of tests: pools and layouts as text, in place of the content bundle "Match3".
#pragma once
#include "framework/BundleFiles.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/rules/TextBoard.h"

#include <map>
#include <string>
#include <string_view>

namespace test {

class LevelFiles : public Match3Game, private game::BundleFileSource {
protected:
    LevelFiles();
    ~LevelFiles() override;

    // "abc,def" are two rows; entries as well, when there are any.
    void AddLayout(std::string_view name, std::string_view rows, std::string_view entries = {}, std::string_view attributes = {});
    void AddFile(std::string_view name, std::string_view text);

    // Makes the level of a recipe that is given as XML. False when it is refused.
    bool Generate(std::string_view recipe, std::string_view poolAttributes = {});
    // The same, laid on the board.
    bool Start(std::string_view recipe, int seed = 1);
    // "T1:20 BK:8 in 25 moves"
    std::string GetObjectives() const;

    game::BoardGenerator generator;

private:
    std::optional<std::filesystem::path> GetFilePath(std::string_view bundle, std::string_view path) override;
    std::optional<std::filesystem::path> GetFilePathFromFilename(std::string_view bundle, std::string_view filename) override;
    std::string GetCurrentVersion(std::string_view) override { return {}; }

    std::filesystem::path m_folder;
};

} // namespace test
