/*
 * Opens the listed archives one by one on a job thread and keeps them by name. Who asks for an
 * archive before its turn has it opened on the spot, and both ways share the same map.
 */
#include "services/AssetBundleManager.h"

#include "engine/core/Log.h"
#include "services/AssetBundleItemManager.h"

#include <algorithm>

namespace game {

namespace {

class OpenArchive final : public Job {
public:
    explicit OpenArchive(std::filesystem::path file) : m_file(std::move(file)) {}
    const std::shared_ptr<const AssetArchive>& GetArchive() const { return m_archive; }

private:
    // Runs on the job thread; the result is only fetched after the wait for the job.
    void DoJob() override { m_archive = AssetArchive::Open(m_file); }
    void JobException(const std::exception& exception) override { engine::LogException("opening an archive", exception); }

    std::filesystem::path m_file;
    std::shared_ptr<const AssetArchive> m_archive;
};

std::filesystem::path GetArchiveFile(const std::string& archive) {
    return AssetBundleItemManager::GetAssetBundleLoadPath() / (archive + ".assetbundle");
}

} // namespace

void AssetBundleManager::Describe(engine::Describer<AssetBundleManager>& type) {
    type.Base<Component>().Field<&AssetBundleManager::m_preloadAssetBundles>("m_preloadAssetBundles");
}

void AssetBundleManager::WhenStarted() {
    StartRoutine(LoadAll());
}

void AssetBundleManager::WhenDestroyed() {
    m_jobThread.Release();
}

engine::Routine AssetBundleManager::LoadAll() {
    for (const std::string& name : m_preloadAssetBundles) {
        const auto job = std::make_shared<OpenArchive>(GetArchiveFile(name));
        m_jobThread.AddJob(job);
        co_yield engine::Wait(job);
        // Keeps an archive that GetAssetBundle has opened during the wait, so those who hold it
        // and later callers share one.
        m_assetBundles.try_emplace(name, job->GetArchive());
    }
    // Also set when an archive failed to open, so damage doesn't stop the start of the game.
    ms_initialised = true;
}

std::shared_ptr<const AssetArchive> AssetBundleManager::GetAssetBundle(const std::string& name) {
    if (std::ranges::find(m_preloadAssetBundles, name) == m_preloadAssetBundles.end())
        return nullptr;
    // A failed opening stays in the map as null, so it is tried and logged only once.
    const auto [entry, isNew] = m_assetBundles.try_emplace(name);
    if (isNew)
        entry->second = AssetArchive::Open(GetArchiveFile(name));
    return entry->second;
}

} // namespace game
