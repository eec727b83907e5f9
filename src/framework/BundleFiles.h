// Finds the files of the content bundles "Economy" and "Match3". Every reader of such files asks here, each time anew.
#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Knows where the files of the bundles are. The built-in one knows the copies that came with the game.
class BundleFileSource {
public:
    virtual ~BundleFileSource() = default;
    virtual std::optional<std::filesystem::path> GetFilePath(std::string_view bundle, std::string_view path) = 0;
    virtual std::optional<std::filesystem::path> GetFilePathFromFilename(std::string_view bundle, std::string_view filename) = 0;
    virtual std::string GetCurrentVersion(std::string_view bundle) = 0;
};
// For who keeps newer copies. None sets the built-in source back; the source must outlive its use.
void SetBundleFileSource(BundleFileSource* source);
// The files that came with the game, for a source that has only some of its own.
BundleFileSource& GetBuiltInBundleFiles();

// The file with that path inside the bundle, letter case ignored; none when the bundle has no such file.
std::optional<std::filesystem::path> GetBundleFilePath(std::string_view bundle, std::string_view path);
// For who reads such a file: the newest copy and, for when that one turns out to be damaged, the one that came with the game.
// Empty when the bundle has no such file.
std::vector<std::filesystem::path> GetBundleFileCopies(std::string_view bundle, std::string_view path);
// Of the first file of that name in any folder of the bundle, letter case ignored.
std::vector<std::filesystem::path> GetBundleFileCopiesFromFilename(std::string_view bundle, std::string_view filename);
// Empty when unknown.
std::string GetCurrentBundleVersion(std::string_view bundle);

} // namespace game
