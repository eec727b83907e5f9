/*
 * Tells where the files of a bundle lie on disk and which version the bundle has. Questions go to
 * the source given to SetBundleFileSource or, without one, to the built-in source, which searches
 * the packed folder. The functions for copies ask both and put the current source's file first.
 * The built-in source remembers file lists and versions, so later questions about a bundle need no
 * new search of the disk.
 */
#include "framework/BundleFiles.h"

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "framework/FileUtil.h"
#include "framework/NumberText.h"

#include <algorithm>
#include <map>

namespace game {

namespace {

namespace fs = std::filesystem;

class BuiltInFiles final : public BundleFileSource {
public:
    std::optional<fs::path> GetFilePath(std::string_view bundle, std::string_view path) override {
        std::string wanted(path);
        // The listed names have '/' between folders, so "UI\a.png" must become "UI/a.png" to
        // match. The path returned has the spelling found on disk, which matters where file names
        // are case-sensitive.
        std::replace(wanted.begin(), wanted.end(), '\\', '/');
        return Find(bundle, [&](const std::string& file) { return EqualsIgnoringCase(file, wanted); });
    }

    std::optional<fs::path> GetFilePathFromFilename(std::string_view bundle, std::string_view filename) override {
        // Several folders may hold the same name; the first in sorted order wins.
        return Find(bundle, [&](const std::string& file) { return EqualsIgnoringCase(FileUtil::StripFilePath(file), filename); });
    }

    std::string GetCurrentVersion(std::string_view bundle) override {
        // Versions are stored by bundle name alone, so they are void once the packed folder
        // changes. File lists need no such step, as their key is the whole folder path.
        if (m_packed != engine::Folders::GetPacked()) {
            m_packed = engine::Folders::GetPacked();
            m_versions.clear();
        }
        if (const auto known = m_versions.find(bundle); known != m_versions.end()) // some ask in every frame
            return known->second;
        engine::Json manifest;
        std::string error;
        const auto text = engine::ReadFile(GetRoot() / (std::string(bundle) + ".manifest"));
        const bool isRead = text && engine::Json::Parse(*text, manifest, error);
        // A manifest that is missing or can't be parsed gives an empty version, which is
        // remembered as well and not tried again while the packed folder stays the same.
        return m_versions[std::string(bundle)] = isRead ? manifest["BundleVersion"].GetText() : std::string();
    }

private:
    static fs::path GetRoot() { return engine::Folders::GetPacked() / "updater-bundles"; }

    template <class Fits>
    std::optional<fs::path> Find(std::string_view bundle, Fits&& fits) {
        const fs::path folder = GetRoot() / bundle;
        const std::vector<std::string>& files = GetFiles(folder);
        const auto found = std::find_if(files.begin(), files.end(), fits);
        return found == files.end() ? std::nullopt : std::optional(folder / *found);
    }

    // What came with the game does not change while it runs.
    const std::vector<std::string>& GetFiles(const fs::path& folder) {
        const auto [entry, isNew] = m_files.try_emplace(folder);
        std::vector<std::string>& files = entry->second;
        if (!isNew)
            return files;
        std::error_code error;
        // With an error_code nothing is thrown for a missing folder: its list is empty, and is
        // kept like the others.
        for (fs::recursive_directory_iterator each(folder, error), end; !error && each != end; each.increment(error))
            if (each->is_regular_file(error))
                files.push_back(each->path().lexically_relative(folder).generic_string());
        // Directories are walked in no set order; sorting makes the first match the same each
        // time.
        std::sort(files.begin(), files.end());
        return files;
    }

    std::map<fs::path, std::vector<std::string>> m_files;
    fs::path m_packed; // whose versions these are
    std::map<std::string, std::string, std::less<>> m_versions;
};

// Not owned: a source must live until another one or null is set. Null means the built-in files.
BundleFileSource* g_source = nullptr;

BundleFileSource& GetSource() {
    return g_source ? *g_source : GetBuiltInBundleFiles();
}

// Newest A and built-in B give A, then B. If both are A, it is listed once. With B alone the list
// is empty.
std::vector<fs::path> GetCopies(const std::optional<fs::path>& newest, const std::optional<fs::path>& builtIn) {
    std::vector<fs::path> copies;
    if (newest)
        copies.push_back(*newest);
    if (newest && builtIn && *builtIn != *newest) // what the newest version no longer has is gone
        copies.push_back(*builtIn);
    return copies;
}

} // namespace

void SetBundleFileSource(BundleFileSource* source) {
    g_source = source;
}
BundleFileSource& GetBuiltInBundleFiles() {
    // It is not deleted, so it can still be asked while static objects are destroyed at exit.
    static auto* builtIn = new BuiltInFiles;
    return *builtIn;
}

std::optional<fs::path> GetBundleFilePath(std::string_view bundle, std::string_view path) {
    return GetSource().GetFilePath(bundle, path);
}
std::vector<fs::path> GetBundleFileCopies(std::string_view bundle, std::string_view path) {
    return GetCopies(GetSource().GetFilePath(bundle, path), GetBuiltInBundleFiles().GetFilePath(bundle, path));
}
// Both sources search by name alone, so the two copies may lie in different folders.
std::vector<fs::path> GetBundleFileCopiesFromFilename(std::string_view bundle, std::string_view filename) {
    return GetCopies(GetSource().GetFilePathFromFilename(bundle, filename),
                     GetBuiltInBundleFiles().GetFilePathFromFilename(bundle, filename));
}
std::string GetCurrentBundleVersion(std::string_view bundle) {
    return GetSource().GetCurrentVersion(bundle);
}

} // namespace game
