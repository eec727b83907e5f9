// The archives of models and pictures that are not loaded with the scenes: clothes, prizes, makeup.
#pragma once
#include "framework/JobThread.h"
#include "framework/Singleton.h"
#include "services/AssetArchive.h"

#include <map>

namespace game {

class AssetBundleManager final : public SceneSingleton<AssetBundleManager> {
public:
    static void Describe(engine::Describer<AssetBundleManager>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;

    // True once the archives are open. The start of the game waits for it.
    static bool Initialised() { return ms_initialised || !Instance(); }

    // None for one that is not in the list of this manager, or is damaged. Who doesn't wait for the start makes the game wait.
    std::shared_ptr<const AssetArchive> GetAssetBundle(const std::string& name);
    // Reads and prepares assets, one after the other.
    JobThread& GetJobThread() { return m_jobThread; }

private:
    engine::Routine LoadAll();

    static inline bool ms_initialised = false;

    std::vector<std::string> m_preloadAssetBundles;
    std::map<std::string, std::shared_ptr<const AssetArchive>, std::less<>> m_assetBundles;
    JobThread m_jobThread{"AssetBundles"};
};

} // namespace game
