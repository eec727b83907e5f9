/*
 * Installs a downloaded update over the current content and, at the next start, ends an
 * installation that was cut off. Install works out the new manifest, Gather fills the folder of
 * the next update, the manifest is saved there, and MoveIntoPlace carries it all over. That
 * manifest is the sign that the update is whole, so it must be written after the files and moved
 * after them. FindInstalled looks for it before it picks the manifest that describes the device.
 */
#include "services/content/UpdateInstaller.h"

#include "engine/core/Log.h"
#include "framework/FileUtil.h"
#include "services/content/UpdaterFolders.h"

#include <fcntl.h>
#include <unistd.h>

namespace game {

namespace fs = std::filesystem;

namespace {

bool CopyDuplicate(const FileToUpdate& each, const fs::path& target) {
    const fs::path blob = UpdaterFolders::GetDownloadFilePath(each.file);
    std::error_code error;
    // An earlier bundle may have installed it already.
    return FileUtil::Copy(fs::exists(blob, error) ? blob : UpdaterFolders::GetCurrent() / each.duplicateOf, target);
}

// Copies come first: when the device is full, no download is lost.
bool Gather(const FilesToUpdate& update, GameUpdaterApplyStatus& status) {
    // The first pass may copy from blobs that the second gives to Replace, so the passes can't be
    // swapped.
    for (const EFileUpdateState state : {EFileUpdateState::ToDuplicate, EFileUpdateState::Downloaded})
        for (const FileToUpdate& each : update.Files) {
            if (each.state != state)
                continue;
            const fs::path target = UpdaterFolders::GetNextFilePath(update.ServerManifest.BundleBaseName, each.file);
            if (!(state == EFileUpdateState::ToDuplicate
                      ? CopyDuplicate(each, target)
                      : FileUtil::Replace(UpdaterFolders::GetDownloadFilePath(each.file), target)))
                return false;
            ++status.TotalNumFilesApplied;
        }
    return true;
}

// Names may reach the device before the bytes do.
void FlushDevice(const fs::path& folder) {
    // syncfs writes out the whole file system that holds the folder, so one handle covers all that
    // was gathered.
    const int handle = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0)
        return;
    ::syncfs(handle);
    ::close(handle);
}

std::vector<fs::path> ListFiles(const fs::path& folder) {
    // Listed in full before the caller moves or removes anything, as that would disturb a walk
    // still going on. A folder that doesn't exist gives an empty list.
    std::vector<fs::path> files;
    std::error_code error;
    for (fs::recursive_directory_iterator each(folder, error), end; !error && each != end; each.increment(error))
        if (!each->is_directory(error))
            files.push_back(each->path().lexically_relative(folder));
    return files;
}

// A name that was a file may be a folder now, and the other way round.
void ClearTheWay(const fs::path& folder, const fs::path& file) {
    std::error_code ignored;
    if (fs::is_directory(folder / file, ignored))
        fs::remove_all(folder / file, ignored);
    // For "a/b/c" it looks at "a/b", then at "a", and removes whichever is a file. For a parent
    // that doesn't exist yet, remove does nothing.
    for (fs::path parent = file.parent_path(); !parent.empty(); parent = parent.parent_path())
        if (!fs::is_directory(folder / parent, ignored))
            fs::remove(folder / parent, ignored);
}

// From the folder of the next update to that of the current one. The manifest goes last. It may be called again after a cut.
bool MoveIntoPlace(const GameUpdaterManifest& manifest) {
    const std::string& bundle = manifest.BundleBaseName;
    const fs::path next = UpdaterFolders::GetNext() / bundle;
    const fs::path current = UpdaterFolders::GetCurrent() / bundle;
    // After a cut the folder holds just what hasn't been moved yet, so a second call goes on from
    // there.
    for (const fs::path& file : ListFiles(next)) {
        ClearTheWay(current, file);
        if (!FileUtil::Replace(next / file, current / file))
            return false;
    }
    if (!FileUtil::Replace(UpdaterFolders::GetNextManifestFilePath(bundle), UpdaterFolders::GetUpdatedManifestFilePath(bundle)))
        return false;
    std::error_code ignored;
    fs::remove_all(next, ignored);
    // Clears out files that the new manifest doesn't list as downloaded, among them those Install
    // took off it. The manifest is in place by now, so a cut here leaves only strays for the next
    // update to remove.
    for (const fs::path& file : ListFiles(current)) {
        const GameUpdaterManifestData::File* const entry = manifest.GetFile(file.generic_string());
        if (!entry || entry->ClientLoc != GameUpdaterManifestData::EClientLocation::UpdaterDirs)
            fs::remove(current / file, ignored);
    }
    return true;
}

GameUpdaterManifest Load(const std::string& bundle, const fs::path& file) {
    GameUpdaterManifest manifest(bundle);
    if (manifest.LoadFromJSON(file) != GameUpdaterManifest::ELoadResult::Success)
        return GameUpdaterManifest::MakeEmpty(bundle);
    // Costs the manifest its version when a file is gone or has another size; by that
    // FindInstalled knows it isn't whole.
    manifest.CompareWithLocalFilesAndUpdate();
    return manifest;
}

// Ends what a run that was cut off began, or clears it away.
void FinishInterrupted(const std::string& bundle) {
    GameUpdaterManifest next(bundle);
    if (next.LoadFromJSON(UpdaterFolders::GetNextManifestFilePath(bundle)) == GameUpdaterManifest::ELoadResult::Success) {
        MoveIntoPlace(next);
        return;
    }
    std::error_code ignored;
    // Without a readable manifest there is no telling whether all the files got there, so what was
    // gathered is dropped.
    fs::remove_all(UpdaterFolders::GetNext() / bundle, ignored);
}

} // namespace

std::optional<GameUpdaterManifest> UpdateInstaller::Install(GameUpdaterManifest local, const FilesToUpdate& update,
                                                            GameUpdaterApplyStatus& status) {
    const std::string& bundle = local.BundleBaseName;
    for (const FileToUpdate& each : update.Files) {
        if (each.state == EFileUpdateState::ToDownload)
            return std::nullopt;
        if (each.state == EFileUpdateState::ToDelete) {
            // Only the entry goes now; MoveIntoPlace removes the file itself. It is counted here
            // because Gather passes over it.
            local.RemoveFile(each.file.ClientPath);
            ++status.TotalNumFilesApplied;
        } else {
            local.UpdateFileInfo(each.file);
        }
    }
    local.BundleVersion = update.ServerManifest.BundleVersion;
    const bool isGathered = Gather(update, status);
    // Has to come before SaveToJSON: a manifest that reached the device ahead of the files would
    // pass a torn update off as whole.
    if (isGathered)
        FlushDevice(UpdaterFolders::GetRoot());
    if (isGathered && local.SaveToJSON(UpdaterFolders::GetNextManifestFilePath(bundle)) && MoveIntoPlace(local))
        return local;
    engine::LogError("Can't install the update of " + bundle);
    return std::nullopt;
}

GameUpdaterManifest UpdateInstaller::FindInstalled(const std::string& bundle) {
    FinishInterrupted(bundle);
    GameUpdaterManifest updated = Load(bundle, UpdaterFolders::GetUpdatedManifestFilePath(bundle));
    if (!updated.BundleVersion.empty())
        return updated;
    GameUpdaterManifest builtIn = Load(bundle, UpdaterFolders::GetBuiltInManifestFilePath(bundle));
    // An update with 9 of its 10 files left has no version, so a whole built-in bundle wins. If
    // that isn't whole either, the manifest with those 9 files is returned.
    return builtIn.BundleVersion.empty() && !updated.GetFiles().empty() ? updated : builtIn;
}

} // namespace game
