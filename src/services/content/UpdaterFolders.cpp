/*
 * Decides where each kind of updater file lies and which names may become paths there. Downloaded
 * content is kept in a folder per game version, so another version starts without it, and
 * RemoveOldUpdaterDirs deletes what the others left. A bundle's manifest lies beside the bundle's
 * folder, not in it, which keeps it out of the way when UpdateInstaller lists and clears that
 * folder.
 */
#include "services/content/UpdaterFolders.h"

#include "engine/data/BuildFacts.h"
#include "engine/data/Files.h"
#include "framework/FileUtil.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

namespace fs = std::filesystem;

namespace {

fs::path GetOwn(std::string_view folder) {
    // With version "2.4.1" the blobs are in "updater/2.4.1/blobs".
    return UpdaterFolders::GetRoot() / engine::BuildFacts::GetVersion() / folder;
}

std::string GetManifestName(std::string_view bundle) {
    return fmt::format("{}.manifest", bundle);
}

bool IsSafePart(std::string_view part) {
    constexpr size_t kLongest = 150;
    // Bytes are compared as unsigned: those of a UTF-8 letter beyond ASCII are above 0x7F and
    // pass, where a signed char would make them negative and so less than a space.
    return !part.empty() && part.size() <= kLongest && part != "." && part != ".." &&
           std::ranges::none_of(part, [](unsigned char c) { return c < ' ' || c == 0x7F || c == '\\' || c == ':'; });
}

} // namespace

fs::path UpdaterFolders::GetRoot() {
    return engine::Folders::GetPersistent() / "updater";
}
fs::path UpdaterFolders::GetDownloadManifests() {
    return GetOwn("manifests");
}
fs::path UpdaterFolders::GetBlobs() {
    return GetOwn("blobs");
}
fs::path UpdaterFolders::GetNext() {
    return GetOwn("next");
}
fs::path UpdaterFolders::GetCurrent() {
    return GetOwn("current");
}

fs::path UpdaterFolders::GetBuiltInManifestFilePath(std::string_view bundle) {
    return engine::Folders::GetPackedByBuild() / "updater-bundles" / GetManifestName(bundle);
}
fs::path UpdaterFolders::GetUpdatedManifestFilePath(std::string_view bundle) {
    return GetCurrent() / GetManifestName(bundle);
}
fs::path UpdaterFolders::GetNextManifestFilePath(std::string_view bundle) {
    return GetNext() / GetManifestName(bundle);
}
fs::path UpdaterFolders::GetDownloadManifestFilePath(std::string_view bundle, std::string_view version) {
    return GetDownloadManifests() / fmt::format("{}-{}.manifest", bundle, version);
}
fs::path UpdaterFolders::GetBuiltInFilePath(std::string_view bundle, const File& file) {
    return engine::Folders::GetPacked() / "updater-bundles" / bundle / file.ClientPath;
}
fs::path UpdaterFolders::GetUpdatedFilePath(std::string_view bundle, const File& file) {
    return GetCurrent() / bundle / file.ClientPath;
}
fs::path UpdaterFolders::GetNextFilePath(std::string_view bundle, const File& file) {
    return GetNext() / bundle / file.ClientPath;
}
fs::path UpdaterFolders::GetFile(std::string_view bundle, const File& file) {
    return file.ClientLoc == GameUpdaterManifestData::EClientLocation::BuiltIn ? GetBuiltInFilePath(bundle, file)
                                                                               : GetUpdatedFilePath(bundle, file);
}

std::string UpdaterFolders::GetDownloadFilenameOnly(const File& file) {
    // The digest keeps different contents of the same name apart, while "a/x.png" and "b/x.png"
    // with the same digest share one download.
    return fmt::format("{}_{}", FileUtil::StripFilePath(file.ClientPath), file.GetHash());
}

bool UpdaterFolders::IsSafePath(std::string_view path) {
    // Runs up to and including path.size(), so an empty path or one that ends in "/" yields an
    // empty part and is refused: "a/" gives "a" and "". A leading "/" fails likewise.
    for (size_t from = 0; from <= path.size();) {
        const size_t to = std::min(path.find('/', from), path.size());
        if (!IsSafePart(path.substr(from, to - from)))
            return false;
        from = to + 1;
    }
    return true;
}

// "1.2.3" passes, "1.2" and "1..2.3" don't. RemoveOldUpdaterDirs thereby leaves folders with other
// names alone.
bool UpdaterFolders::IsAnAppVersion(std::string_view name) {
    return !name.empty() && name.front() != '.' && name.find("..") == name.npos && std::ranges::count(name, '.') >= 2 &&
           name.find_first_not_of("0123456789.") == name.npos;
}

void UpdaterFolders::RemoveOldUpdaterDirs() {
    std::error_code error;
    // Collected first and removed afterwards, so the root isn't changed while it is being walked.
    std::vector<fs::path> old;
    for (fs::directory_iterator each(GetRoot(), error), end; !error && each != end; each.increment(error)) {
        const std::string name = each->path().filename().string();
        if (IsAnAppVersion(name) && name != engine::BuildFacts::GetVersion())
            old.push_back(each->path());
    }
    for (const fs::path& folder : old)
        fs::remove_all(folder, error);
}

void UpdaterFolders::EnsureUpdaterDirsExist() {
    std::error_code ignored;
    // The folder of the next update isn't among them; to FinishInterrupted its absence means there
    // is nothing to finish.
    for (const fs::path& folder : {GetDownloadManifests(), GetBlobs(), GetCurrent()})
        fs::create_directories(folder, ignored);
}

} // namespace game
