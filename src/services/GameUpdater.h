// Keeps the content bundles "Economy" and "Match3" up to date, and knows where each of their files is. GameUpdaterBoot drives it
// at the start; later nothing changes any more.
#pragma once
#include "framework/BundleFiles.h"
#include "framework/JobThread.h"
#include "framework/Singleton.h"
#include "services/content/FilesToUpdate.h"

#include <map>

namespace game {

enum class EGameUpdaterCheckResult {
    CantCheck,
    CheckFailed_NoNetworkConnection,
    CheckFailed_Skipped,
    CheckFailed,
    NoUpdates,
    UpdateAvailable,
};

class GameUpdater final : public SceneSingleton<GameUpdater> {
public:
    enum class EUpdatesEnabled { OnDeviceOnly, OnDeviceAndInEditor, Disabled };
    static void Describe(engine::Describer<GameUpdater>& type);
    void WhenDestroyed() override;

    // The newest copy of a file; none when the bundle has no such file. Ask each time anew.
    static std::optional<std::filesystem::path> GetFilePath(std::string_view bundle, std::string_view path) {
        return GetBundleFilePath(bundle, path);
    }
    // Empty when unknown.
    static std::string GetCurrentBundleVersion(std::string_view bundle) { return game::GetCurrentBundleVersion(bundle); }

    struct CheckResult {
        EGameUpdaterCheckResult result = EGameUpdaterCheckResult::CantCheck;
        bool canBootApp = false;  // what is on the device is complete
        bool forceUpdate = false; // the app itself is too old
    };
    // Otherwise no check finds anything.
    bool IsGameUpdaterEnabled() const { return m_updatesEnabled != EUpdatesEnabled::Disabled; }
    // Finds out what is on the device. From then on the files come from there.
    engine::Routine LoadLocalManifests_Coroutine(std::vector<std::string> bundles);
    engine::Routine CheckForUpdates_Coroutine(std::vector<std::string> bundles, bool skipIfPossible,
                                              std::shared_ptr<CheckResult> result);
    // What the check found, in this order. The status may be looked at in every frame.
    engine::Routine DownloadUpdates_Coroutine(std::vector<std::string> bundles,
                                              std::shared_ptr<GameUpdaterDownloadStatus> status);
    engine::Routine ApplyUpdate_Coroutine(std::vector<std::string> bundles, std::shared_ptr<GameUpdaterApplyStatus> status);

    // The same for who would rather be called back. A check says what it found, whether the game can start with what it has, and
    // whether the app is too old; the others tell how far they are in every frame, and what came of it.
    using CheckForUpdatesResultCB = engine::Delegate<EGameUpdaterCheckResult, bool, bool>;
    using DownloadUpdatesResultCB = engine::Delegate<EGameUpdaterResult, const GameUpdaterDownloadStatus*>;
    using ApplyUpdateResultCB = engine::Delegate<EGameUpdaterResult, const GameUpdaterApplyStatus*>;
    // Until then the first two fail at once.
    static bool ReadyToBegin();
    void CheckForUpdates(std::vector<std::string> bundles, CheckForUpdatesResultCB callback, bool skipIfPossible);
    void DownloadUpdates(std::vector<std::string> bundles, DownloadUpdatesResultCB callback);
    void ApplyUpdate(std::vector<std::string> bundles, ApplyUpdateResultCB callback);

    // The game can do with the content that is there.
    bool AreCurrentUpdateFilesValid(const std::vector<std::string>& bundles) const;

    // Keeps in mind that the server wants a newer app, for starts without a network.
    static void SetForceUpdate(bool set);
    static bool GetForceUpdate();

    // For the developers' menu: what is on the device, and what an update brings.
    std::string DebugOnGui() const;
    void LogManifests();

private:
    class Files; // where the rest of the game finds them

    engine::Routine CheckAndTell(std::vector<std::string> bundles, CheckForUpdatesResultCB callback, bool skipIfPossible);
    template <class Status>
    engine::Routine WorkAndTell(engine::Routine work, std::shared_ptr<Status> status,
                                engine::Delegate<EGameUpdaterResult, const Status*> callback);
    engine::Routine CheckBundle(std::string bundle, std::string version, std::shared_ptr<CheckResult> result);
    engine::Routine FindServerManifest(std::string bundle, std::string version);
    void ForgetServerManifests();
    engine::Routine DownloadBundle(std::string bundle, std::shared_ptr<GameUpdaterDownloadStatus> status);
    std::vector<FileToUpdate> GetFilesToUpdate(const GameUpdaterManifest& local, const GameUpdaterManifest& server);
    const GameUpdaterManifest* GetLocalManifest(std::string_view bundle) const;

    EUpdatesEnabled m_updatesEnabled = EUpdatesEnabled::OnDeviceOnly;
    std::map<std::string, GameUpdaterManifest, std::less<>> m_localManifests;
    std::map<std::string, GameUpdaterManifest, std::less<>> m_serverManifests;
    std::map<std::string, FilesToUpdate, std::less<>> m_filesToUpdate; // of the latest check
    std::map<std::string, std::string> m_blobs;                        // who in this check downloads them
    std::unique_ptr<BundleFileSource> m_files;
    JobThread m_jobThread{"GameUpdater"};
};

} // namespace game

template <>
struct engine::EnumerationNames<game::GameUpdater::EUpdatesEnabled> {
    static constexpr EnumerationValue values[] = {{"OnDeviceOnly", 0}, {"OnDeviceAndInEditor", 1}, {"Disabled", 2}};
};
