// Finds items by their id in an archive of models or pictures.
#pragma once
#include "engine/core/Describe.h"
#include "framework/JobThread.h"

#include <filesystem>

namespace game {

class AssetArchive;

// An archive and what to take from it, as texts name them: "meshes:Outfit_F_N001". Both are empty when one is missing.
struct AssetDefinition {
    std::string bundleName;
    std::string assetName;
};
AssetDefinition GetAssetDefinitionFromString(std::string_view text);

class AssetBundleItemManager {
public:
    explicit AssetBundleItemManager(std::string assetBundleName) : m_assetBundleName(std::move(assetBundleName)) {}
    virtual ~AssetBundleItemManager() = default;

    // Where the archives are.
    static std::filesystem::path GetAssetBundleLoadPath();

    // Which item lies where in the archive: the file NAME.json beside it.
    struct Manifest {
        std::map<std::string, std::string> Assets;
        static void Describe(engine::Describer<Manifest>& type);
    };
    // Happens by itself at the first use.
    void LoadManifest() const;
    bool HasItem(std::string_view item) const;

protected:
    struct Place {
        std::shared_ptr<const AssetArchive> archive; // none for an unknown item, and while the archives are not there
        std::string file;
        std::string assetName;

        std::optional<std::string> Read() const;
    };
    Place FindItem(std::string_view item) const;
    static void AddJob(std::shared_ptr<Job> job);

private:
    std::string m_assetBundleName;
    mutable std::optional<Manifest> m_manifest;
};

} // namespace game
