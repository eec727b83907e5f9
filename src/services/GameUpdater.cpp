/*
 * Brings bundles of content up to date in three steps: checking, downloading and applying. The
 * check loads the installed manifests, asks the backend for versions and puts the differences into
 * m_filesToUpdate; the download fetches the files listed there, and applying installs them and
 * replaces the local manifests. The steps share that map and so have to come in this order, one at
 * a time. Slow work on files runs as jobs on m_jobThread, with copies or shared objects, while the
 * routines wait and change the maps themselves.
 */
#include "services/GameUpdater.h"

#include "engine/core/Log.h"
#include "engine/data/BuildFacts.h"
#include "engine/data/Files.h"
#include "engine/net/Http.h"
#include "engine/net/Url.h"
#include "services/content/BrixoOstrelBundle.h"
#include "services/content/ContentBackend.h"
#include "services/content/UpdateInstaller.h"
#include "services/content/UpdaterFolders.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

namespace {

using File = GameUpdaterManifestData::File;

// Work for the updater's thread. What it needs and finds out lies in what the function holds.
template <class Work>
class FileJob final : public Job {
public:
    explicit FileJob(Work work) : m_work(std::move(work)) {}

private:
    void DoJob() override { m_work(); }
    // When the work throws, the results it shares with the routine keep their first values.
    // Routines therefore begin with a value that means failure, such as false for good in
    // DownloadBundle.
    void JobException(const std::exception& exception) override { engine::LogException("content update", exception); }
    Work m_work;
};

template <class Work>
engine::Wait RunJob(JobThread& thread, Work work) {
    // The work is moved into the job, so whatever it captures must stay valid until the thread
    // gets to it: copies and shared pointers, not references to locals.
    const auto job = std::make_shared<FileJob<Work>>(std::move(work));
    thread.AddJob(job);
    return engine::Wait(job);
}

// A download that an earlier run left behind.
bool IsThere(const File& file) {
    std::error_code error;
    // Where the size can't be read, file_size gives the largest number and sets the error. A file
    // of 1000 bytes of which 400 arrived doesn't count and is fetched again. The content is
    // compared later, by AreDownloadsGood.
    return int64_t(std::filesystem::file_size(UpdaterFolders::GetDownloadFilePath(file), error)) == file.Size && !error;
}

// Deletes what is not what the server promised.
bool AreDownloadsGood(const std::vector<FileToUpdate>& files) {
    // Goes on after a bad file, so that one pass removes every bad one. The next attempt then
    // fetches just these, since IsThere still finds the others.
    bool good = true;
    for (const FileToUpdate& each : files) {
        if (each.state != EFileUpdateState::Downloaded)
            continue;
        const std::filesystem::path blob = UpdaterFolders::GetDownloadFilePath(each.file);
        const std::optional<std::string> digest = BrixoOstrelBundle::CalculateMD5(blob);
        // A file that can't be read has no digest and counts as bad too.
        if (digest && *digest == each.file.GetHash())
            continue;
        engine::LogError("A download is not what the server promised: " + each.file.ClientPath);
        std::error_code ignored;
        std::filesystem::remove(blob, ignored);
        good = false;
    }
    return good;
}

// Those of one bundle. Whatever ends them early, those that are left are cancelled.
class Downloads {
public:
    // Starts from what earlier bundles have brought, so the total goes on growing from bundle to
    // bundle.
    Downloads(FilesToUpdate& update, GameUpdaterDownloadStatus& status) :
        m_update(update), m_status(status), m_finishedSize(status.TotalDownloadedSize) {}
    ~Downloads() {
        for (const Download& each : m_running)
            each.transfer->Cancel();
    }
    // A copy would cancel the same transfers when it is destroyed.
    Downloads(const Downloads&) = delete;
    Downloads& operator=(const Downloads&) = delete;

    // For each frame. False once all are over or one has failed.
    bool GoOn() {
        Start();
        int64_t runningSize = 0;
        // The test does work as well: HasEnded adds a finished file to m_finishedSize, and those
        // still running are summed here. With 300 bytes finished and two transfers at 50 and 20,
        // the total below is 370.
        std::erase_if(m_running, [&](const Download& each) {
            if (HasEnded(each))
                return true;
            runningSize += int64_t(each.transfer->GetReceivedBytes());
            return false;
        });
        const bool hasFailed = m_status.Result == EGameUpdaterResult::Failed;
        // After a failure the unfinished parts are taken off the total, as their transfers are
        // about to be cancelled.
        m_status.TotalDownloadedSize = m_finishedSize + (hasFailed ? 0 : runningSize);
        // m_next counts too, because slots that were freed in this frame are filled in the next
        // one. Of 20 files to download, 4 still wait while the first 16 run.
        return !hasFailed && (m_next < m_update.Files.size() || !m_running.empty());
    }

private:
    static constexpr size_t MAX_PARALLEL_DOWNLOADS = 16;
    struct Download {
        // Points into the update's Files, which must not grow or shrink while transfers run.
        FileToUpdate* file;
        std::shared_ptr<engine::HttpOperation> transfer;
    };

    void Start() {
        // Entries in other states are stepped over without taking a slot. As m_next moves only
        // forwards, no entry is started twice.
        for (; m_next < m_update.Files.size() && m_running.size() < MAX_PARALLEL_DOWNLOADS; ++m_next)
            if (FileToUpdate& each = m_update.Files[m_next]; each.state == EFileUpdateState::ToDownload)
                m_running.push_back(
                    {&each, engine::SendHttp({.url = engine::ResolveUrl(m_update.ServerManifest.GetRootURL(), each.file.URL),
                                              .file = UpdaterFolders::GetDownloadFilePath(each.file)})});
    }

    bool HasEnded(const Download& each) {
        // A transfer that brings more than the manifest promised is cut off: with a Size of 1000,
        // 1000 bytes pass and 1001 don't.
        if (int64_t(each.transfer->GetReceivedBytes()) > each.file->file.Size)
            each.transfer->Cancel();
        if (!each.transfer->IsDone())
            return false;
        // Success says that the transfer is complete, not that the content is right. The digest is
        // compared once the whole bundle is through.
        if (each.transfer->GetResponse().IsSuccess()) {
            each.file->state = EFileUpdateState::Downloaded;
            ++m_status.TotalNumFilesDownloaded;
            // Counts the promised size, as TotalSizeToDownload does, so that both are equal at the
            // end.
            m_finishedSize += each.file->file.Size;
        } else {
            engine::LogWarning("Can't download " + each.file->file.ClientPath + ": " + each.transfer->GetResponse().error);
            // One failure ends it for all: GoOn returns false, and the bundles after this one are
            // not begun.
            m_status.Result = EGameUpdaterResult::Failed;
        }
        return true;
    }

    FilesToUpdate& m_update;
    GameUpdaterDownloadStatus& m_status;
    std::vector<Download> m_running;
    size_t m_next = 0;
    int64_t m_finishedSize;
};

std::filesystem::path GetForceUpdateFile() {
    return UpdaterFolders::GetDownloadManifests() / "u.dat";
}

} // namespace

// Answers where a bundle's file lies from the updater's local manifests. They are looked up at
// each call, so an update counts as soon as its manifest is in the map.
class GameUpdater::Files final : public BundleFileSource {
public:
    explicit Files(const GameUpdater& updater) : m_updater(updater) {}

    std::optional<std::filesystem::path> GetFilePath(std::string_view bundle, std::string_view path) override {
        std::string wanted(path);
        // Lets callers write either slash: "a\b.png" is looked up as "a/b.png".
        std::ranges::replace(wanted, '\\', '/');
        const GameUpdaterManifest* const manifest = m_updater.GetLocalManifest(bundle);
        return GetPlace(bundle, manifest ? manifest->GetFile(wanted) : nullptr);
    }
    std::optional<std::filesystem::path> GetFilePathFromFilename(std::string_view bundle, std::string_view filename) override {
        const GameUpdaterManifest* const manifest = m_updater.GetLocalManifest(bundle);
        return GetPlace(bundle, manifest ? manifest->FindFilename(filename) : nullptr);
    }
    std::string GetCurrentVersion(std::string_view bundle) override {
        const GameUpdaterManifest* const manifest = m_updater.GetLocalManifest(bundle);
        return manifest ? manifest->BundleVersion : std::string();
    }

private:
    static std::optional<std::filesystem::path> GetPlace(std::string_view bundle, const File* file) {
        return file ? std::optional(UpdaterFolders::GetFile(bundle, *file)) : std::nullopt;
    }
    const GameUpdater& m_updater;
};

void GameUpdater::Describe(engine::Describer<GameUpdater>& type) {
    type.Base<Component>()
        .Field<&GameUpdater::m_updatesEnabled>("m_updatesEnabled")
        .Action("LogManifests", &GameUpdater::LogManifests);
}

void GameUpdater::WhenDestroyed() {
    // The source is withdrawn before m_files is destroyed, or others would be left with a pointer
    // to nothing. It was set only if manifests have been loaded.
    if (m_files)
        SetBundleFileSource(nullptr);
    m_jobThread.Release();
}

const GameUpdaterManifest* GameUpdater::GetLocalManifest(std::string_view bundle) const {
    const auto found = m_localManifests.find(bundle);
    return found == m_localManifests.end() ? nullptr : &found->second;
}

std::string GameUpdater::DebugOnGui() const {
    std::string text;
    for (const auto& [bundle, manifest] : m_localManifests)
        text += fmt::format("{} {}, {} files\n", bundle, manifest.BundleVersion, manifest.GetFiles().size());
    for (const auto& [bundle, update] : m_filesToUpdate)
        text += fmt::format("{} {}: {} to change\n", bundle, update.ServerManifest.BundleVersion, update.Files.size());
    return text.empty() ? "No content was looked for\n" : text;
}

void GameUpdater::LogManifests() {
    for (const auto& [bundle, manifest] : m_localManifests)
        engine::Log(manifest.ToDebugString());
}

engine::Routine GameUpdater::LoadLocalManifests_Coroutine(std::vector<std::string> bundles) {
    // The job fills this list and the routine moves it into the map after the wait, so the thread
    // doesn't touch m_localManifests.
    const auto found = std::make_shared<std::vector<GameUpdaterManifest>>();
    co_yield RunJob(m_jobThread, [bundles, found] {
        UpdaterFolders::RemoveOldUpdaterDirs();
        UpdaterFolders::EnsureUpdaterDirsExist();
        for (const std::string& bundle : bundles)
            found->push_back(UpdateInstaller::FindInstalled(bundle));
    });
    for (GameUpdaterManifest& manifest : *found)
        m_localManifests.insert_or_assign(manifest.BundleBaseName, std::move(manifest));
    m_files = std::make_unique<Files>(*this);
    SetBundleFileSource(m_files.get());
}

bool GameUpdater::AreCurrentUpdateFilesValid(const std::vector<std::string>& bundles) const {
    // With no bundles at all this is true.
    return std::ranges::all_of(bundles, [&](const std::string& bundle) {
        const GameUpdaterManifest* const manifest = GetLocalManifest(bundle);
        return manifest && manifest->IsValid() && !manifest->BundleVersion.empty();
    });
}

engine::Routine GameUpdater::CheckForUpdates_Coroutine(std::vector<std::string> bundles, bool skipIfPossible,
                                                       std::shared_ptr<CheckResult> result) {
    ContentBackend& backend = ContentBackend::Get();
    // Both are cleared together. m_blobs names the places whose download is already planned in
    // m_filesToUpdate; an old entry would turn a file into a duplicate of one that nobody fetches.
    m_filesToUpdate.clear();
    m_blobs.clear();
    *result = {EGameUpdaterCheckResult::NoUpdates, true};
    // With the updater off, the answer is that there is nothing new and the game can start.
    if (!IsGameUpdaterEnabled())
        co_return;
    result->canBootApp = AreCurrentUpdateFilesValid(bundles);
    // The wish to skip counts only when the installed content is usable. Otherwise the server has
    // to be asked.
    if (skipIfPossible && result->canBootApp) {
        result->result = EGameUpdaterCheckResult::CheckFailed_Skipped;
        co_return;
    }
    if (!backend.IsReachable()) {
        result->result = EGameUpdaterCheckResult::CheckFailed_NoNetworkConnection;
        co_return;
    }
    const auto answer = std::make_shared<BundleVersions>();
    co_yield backend.GetBundleVersions(bundles, answer);
    if (!answer->isAnswered) {
        result->result = EGameUpdaterCheckResult::CheckFailed;
        co_return;
    }
    result->forceUpdate = answer->forceUpdate;
    for (const std::string& bundle : bundles) {
        const auto version = answer->versions.find(bundle);
        // A bundle that the server gives no version for stays as it is.
        if (version == answer->versions.end())
            continue;
        const auto ofBundle = std::make_shared<CheckResult>();
        co_yield CheckBundle(bundle, version->second, ofBundle);
        // NoUpdates doesn't overwrite what an earlier bundle reported: an update for the first and
        // none for the second gives UpdateAvailable. A failure does overwrite it and ends the
        // check.
        if (ofBundle->result != EGameUpdaterCheckResult::NoUpdates)
            result->result = ofBundle->result;
        if (ofBundle->result == EGameUpdaterCheckResult::CheckFailed)
            co_return;
    }
}

engine::Routine GameUpdater::CheckBundle(std::string bundle, std::string version, std::shared_ptr<CheckResult> result) {
    // Holds unless a later line replaces it, so the early exits below mean failure.
    result->result = EGameUpdaterCheckResult::CheckFailed;
    const GameUpdaterManifest* const local = GetLocalManifest(bundle);
    // The version becomes part of a file's path in FindServerManifest, so its name is tested
    // before that.
    if (!local || !local->IsValid() || !UpdaterFolders::IsSafeName(version))
        co_return;
    if (local->BundleVersion == version) {
        result->result = EGameUpdaterCheckResult::NoUpdates;
        co_return;
    }
    co_yield FindServerManifest(bundle, version);
    const GameUpdaterManifest& server = m_serverManifests[bundle];
    if (!server.IsValid())
        co_return;
    auto update = std::make_shared<FilesToUpdate>(server, GetFilesToUpdate(*local, server));
    // Files to delete are in the list as well, so an empty one means that both manifests name the
    // same files.
    if (!update->Files.empty()) {
        m_filesToUpdate.insert_or_assign(bundle, std::move(*update));
        result->result = EGameUpdaterCheckResult::UpdateAvailable;
        co_return;
    }
    // All the files are there already: only the version is new.
    const auto installed = std::make_shared<std::optional<GameUpdaterManifest>>();
    co_yield RunJob(m_jobThread, [old = *local, update, installed] {
        GameUpdaterApplyStatus nobodyLooks;
        *installed = UpdateInstaller::Install(old, *update, nobodyLooks);
    });
    if (*installed)
        m_localManifests.insert_or_assign(bundle, std::move(**installed));
    // Also when the installation failed. The old manifest then stays, its files are the wanted
    // ones, and the next check sees the old version and tries again.
    result->result = EGameUpdaterCheckResult::NoUpdates;
}

// What the server says of a version never changes, so it is asked once.
engine::Routine GameUpdater::FindServerManifest(std::string bundle, std::string version) {
    // The brackets create an entry for a bundle not met before. It isn't valid, so the routine
    // goes on.
    if (const GameUpdaterManifest& known = m_serverManifests[bundle]; known.IsValid() && known.BundleVersion == version)
        co_return;
    using Manifest = GameUpdaterManifest;
    const auto manifest = std::make_shared<Manifest>(bundle);
    const std::filesystem::path file = UpdaterFolders::GetDownloadManifestFilePath(bundle, version);
    co_yield RunJob(m_jobThread, [manifest, file, version] {
        // A manifest saved by an earlier run serves if it loads and names the wanted version.
        // Otherwise it is cleared, and the server is asked.
        if (manifest->LoadFromJSON(file) != Manifest::ELoadResult::Success || manifest->BundleVersion != version)
            manifest->Clear();
    });
    if (!manifest->IsValid()) {
        const auto answer = std::make_shared<BundleManifestAnswer>();
        co_yield ContentBackend::Get().GetBundleManifest(bundle, version, answer);
        if (answer->isAnswered)
            co_yield RunJob(m_jobThread, [manifest, file, version, answer] {
                // Set before loading, so the saved file carries the version that the comparison
                // above looks for in a later run.
                answer->manifest.BundleVersion = version;
                if (manifest->Load(std::move(answer->manifest)) == Manifest::ELoadResult::Success)
                    manifest->SaveToJSON(file);
            });
    }
    // An invalid manifest is stored too. CheckBundle takes it as a failure, and the next check
    // asks again.
    m_serverManifests.insert_or_assign(bundle, std::move(*manifest));
}

std::vector<FileToUpdate> GameUpdater::GetFilesToUpdate(const GameUpdaterManifest& local, const GameUpdaterManifest& server) {
    std::vector<FileToUpdate> files;
    for (const File& file : server.GetFiles()) {
        const File* const own = local.GetFile(file.ClientPath);
        if (own && !GameUpdaterManifest::GetFileNeedsUpdating(*own, file))
            continue;
        const std::string place = server.BundleBaseName + "/" + file.ClientPath;
        const auto [blob, isNew] = m_blobs.try_emplace(UpdaterFolders::GetDownloadFilenameOnly(file), place);
        if (isNew)
            files.push_back({EFileUpdateState::ToDownload, file});
        else
            files.push_back({EFileUpdateState::ToDuplicate, file, blob->second});
    }
    // A file that was renamed appears twice: its new path above and its old one here.
    for (const File& file : local.GetFiles())
        if (!server.GetFile(file.ClientPath))
            files.push_back({EFileUpdateState::ToDelete, file});
    return files;
}

engine::Routine GameUpdater::DownloadUpdates_Coroutine(std::vector<std::string> bundles,
                                                       std::shared_ptr<GameUpdaterDownloadStatus> status) {
    // The totals are complete before the first transfer starts, so progress is measured against a
    // fixed end. Files left by an earlier run count as downloaded and are not part of the totals.
    for (auto& [bundle, update] : m_filesToUpdate)
        for (FileToUpdate& each : update.Files) {
            if (each.state != EFileUpdateState::ToDownload)
                continue;
            if (IsThere(each.file)) {
                each.state = EFileUpdateState::Downloaded;
                continue;
            }
            ++status->TotalNumFilesToDownload;
            status->TotalSizeToDownload += each.file.Size;
        }
    for (const std::string& bundle : bundles)
        if (m_filesToUpdate.contains(bundle) && status->Result != EGameUpdaterResult::Failed)
            co_yield DownloadBundle(bundle, status);
    // Still in progress here means that no bundle has failed. With an empty map there was nothing
    // to fetch, which counts as a failure: a check must have found an update first.
    if (status->Result == EGameUpdaterResult::InProgress)
        status->Result = m_filesToUpdate.empty() ? EGameUpdaterResult::Failed : EGameUpdaterResult::Succeeded;
    if (status->Result == EGameUpdaterResult::Failed)
        ForgetServerManifests();
}

// The files may have moved to another address since the server was asked.
void GameUpdater::ForgetServerManifests() {
    std::error_code ignored;
    for (const auto& [bundle, manifest] : m_serverManifests)
        std::filesystem::remove(UpdaterFolders::GetDownloadManifestFilePath(bundle, manifest.BundleVersion), ignored);
    // Saved files and map both have to go, since FindServerManifest would be content with either.
    m_serverManifests.clear();
}

engine::Routine GameUpdater::DownloadBundle(std::string bundle, std::shared_ptr<GameUpdaterDownloadStatus> status) {
    // The caller has made sure that the entry exists. The reference is held over many frames, so
    // no new check may clear the map meanwhile.
    FilesToUpdate& update = m_filesToUpdate.find(bundle)->second;
    Downloads downloads(update, *status);
    while (downloads.GoOn())
        co_yield engine::NextFrame();
    if (status->Result == EGameUpdaterResult::Failed)
        co_return;
    const auto good = std::make_shared<bool>(false);
    // Reading whole files for their digests would hold up the frames, so the job does it with a
    // copy of the list. Files found from an earlier run are compared here as well.
    co_yield RunJob(m_jobThread, [files = update.Files, good] { *good = AreDownloadsGood(files); });
    if (!*good)
        status->Result = EGameUpdaterResult::Failed;
}

engine::Routine GameUpdater::ApplyUpdate_Coroutine(std::vector<std::string> bundles,
                                                   std::shared_ptr<GameUpdaterApplyStatus> status) {
    for (const auto& [bundle, update] : m_filesToUpdate)
        status->TotalNumFilesToApply += int(update.Files.size());
    bool good = true;
    for (const std::string& bundle : bundles) {
        const auto found = m_filesToUpdate.find(bundle);
        if (found == m_filesToUpdate.end())
            continue;
        const auto installed = std::make_shared<std::optional<GameUpdaterManifest>>();
        // The local manifest exists, because CheckBundle makes an entry only for a bundle that has
        // a valid one. The status is shared, so the installation can report progress while this
        // routine waits.
        co_yield RunJob(m_jobThread, [old = *GetLocalManifest(bundle), update = found->second, status, installed] {
            *installed = UpdateInstaller::Install(old, update, *status);
        });
        // A bundle that fails doesn't stop the others; those that succeed keep their new
        // manifests.
        good &= installed->has_value();
        if (*installed)
            m_localManifests.insert_or_assign(bundle, std::move(**installed));
    }
    // After a failure the downloads stay, and IsThere finds them at the next attempt.
    if (good)
        co_yield RunJob(m_jobThread, [] {
            std::error_code ignored;
            std::filesystem::remove_all(UpdaterFolders::GetBlobs(), ignored);
        });
    status->Result = good ? EGameUpdaterResult::Succeeded : EGameUpdaterResult::Failed;
}

bool GameUpdater::ReadyToBegin() {
    return ContentBackend::Get().IsPresent() && ContentBackend::Get().IsInitialised();
}

void GameUpdater::CheckForUpdates(std::vector<std::string> bundles, CheckForUpdatesResultCB callback, bool skipIfPossible) {
    // This answer comes before the function returns; the others come from a routine. Callers must
    // be ready for both.
    if (!ReadyToBegin())
        return callback(EGameUpdaterCheckResult::CantCheck, false, false);
    StartRoutine(CheckAndTell(std::move(bundles), std::move(callback), skipIfPossible));
}

engine::Routine GameUpdater::CheckAndTell(std::vector<std::string> bundles, CheckForUpdatesResultCB callback,
                                          bool skipIfPossible) {
    const auto check = std::make_shared<CheckResult>();
    // Comes first, as the check compares the server's versions with these manifests.
    co_yield LoadLocalManifests_Coroutine(bundles);
    co_yield CheckForUpdates_Coroutine(bundles, skipIfPossible, check);
    callback(check->result, check->canBootApp, check->forceUpdate);
}

template <class Status>
engine::Routine GameUpdater::WorkAndTell(engine::Routine work, std::shared_ptr<Status> status,
                                         engine::Delegate<EGameUpdaterResult, const Status*> callback) {
    // The work runs as a routine of its own, so that this one can report in each frame until it
    // ends. The last call alone carries the final result.
    const engine::RoutineHandle running = StartRoutine(std::move(work));
    while (running.IsRunning()) {
        callback(EGameUpdaterResult::InProgress, status.get());
        co_yield engine::NextFrame();
    }
    // The callback gets a plain pointer, and this routine lets go of the status right afterwards,
    // so it must not be kept.
    callback(status->Result, status.get());
}

void GameUpdater::DownloadUpdates(std::vector<std::string> bundles, DownloadUpdatesResultCB callback) {
    // The status is null here, so callbacks have to look at the result first.
    if (!ReadyToBegin())
        return callback(EGameUpdaterResult::Failed, nullptr);
    const auto status = std::make_shared<GameUpdaterDownloadStatus>();
    StartRoutine(WorkAndTell(DownloadUpdates_Coroutine(std::move(bundles), status), status, std::move(callback)));
}

void GameUpdater::ApplyUpdate(std::vector<std::string> bundles, ApplyUpdateResultCB callback) {
    // The backend isn't asked for: this works with what the check and the download left behind.
    const auto status = std::make_shared<GameUpdaterApplyStatus>();
    StartRoutine(WorkAndTell(ApplyUpdate_Coroutine(std::move(bundles), status), status, std::move(callback)));
}

void GameUpdater::SetForceUpdate(bool set) {
    std::error_code ignored;
    // Removes the mark when it is to be cleared, and also when writing it failed, so that no
    // half-written one stays.
    if (!set || !engine::WriteFile(GetForceUpdateFile(), engine::BuildFacts::GetVersion()))
        std::filesystem::remove(GetForceUpdateFile(), ignored);
}

bool GameUpdater::GetForceUpdate() {
    // The mark holds the version that set it. Once the app itself is updated the two differ, and
    // the mark no longer counts; a missing file doesn't match either.
    return engine::ReadFile(GetForceUpdateFile()) == engine::BuildFacts::GetVersion();
}

} // namespace game
