// Finds the files of the content bundles "Economy" and "Match3". Every reader of such files asks here, each time anew.
#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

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

// The file with that path inside the bundle, letter case ignored; none when the bundle has no such file.
std::optional<std::filesystem::path> GetBundleFilePath(std::string_view bundle, std::string_view path);
// The copy that came with the game: for when a newer one turns out to be broken.
std::optional<std::filesystem::path> GetBuiltInBundleFilePath(std::string_view bundle, std::string_view path);
// The first file of that name in any folder of the bundle, letter case ignored.
std::optional<std::filesystem::path> GetBundleFilePathFromFilename(std::string_view bundle, std::string_view filename);
// Empty when unknown.
std::string GetCurrentBundleVersion(std::string_view bundle);

} // namespace game
