#include "services/AssetBundleManager.h"

#include "engine/core/Log.h"
#include "services/AssetBundleItemManager.h"

namespace game {

namespace {

class OpenArchive final : public Job {
public:
    explicit OpenArchive(std::filesystem::path file) : m_file(std::move(file)) {}
    const std::shared_ptr<const AssetArchive>& GetArchive() const { return m_archive; }

private:
    void DoJob() override { m_archive = AssetArchive::Open(m_file); }
    void JobException(const std::exception& exception) override { engine::LogException("opening an archive", exception); }

    std::filesystem::path m_file;
    std::shared_ptr<const AssetArchive> m_archive;
};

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
        const auto job =
            std::make_shared<OpenArchive>(AssetBundleItemManager::GetAssetBundleLoadPath() / (name + ".assetbundle"));
        m_jobThread.AddJob(job);
        co_yield engine::Wait(job);
        m_assetBundles[name] = job->GetArchive();
    }
    ms_initialised = true;
}

std::shared_ptr<const AssetArchive> AssetBundleManager::GetAssetBundle(std::string_view name) const {
    const auto found = m_assetBundles.find(name);
    return found == m_assetBundles.end() ? nullptr : found->second;
}

} // namespace game
