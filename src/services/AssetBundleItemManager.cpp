/*
 * Turns an item's id into an archive and a file in it. The manifest is read at the first question
 * and kept; FindItem joins it with the archive from AssetBundleManager, and the loaders built on
 * this class read from that place.
 */
#include "services/AssetBundleItemManager.h"

#include "engine/data/Files.h"
#include "framework/FileUtil.h"
#include "framework/NumberText.h"
#include "services/AssetBundleManager.h"

namespace game {

AssetDefinition GetAssetDefinitionFromString(std::string_view text) {
    std::vector<std::string_view> parts = Split(text, ':');
    // Empty parts don't count: "meshes:" leaves one part and gives an empty definition, while
    // "meshes:A:B" gives meshes and A.
    std::erase(parts, std::string_view());
    return parts.size() < 2 ? AssetDefinition() : AssetDefinition{std::string(parts[0]), std::string(parts[1])};
}

std::filesystem::path AssetBundleItemManager::GetAssetBundleLoadPath() {
    return engine::Folders::GetPackedByBuild() / "AssetBundles";
}

void AssetBundleItemManager::Manifest::Describe(engine::Describer<Manifest>& type) {
    type.Field<&Manifest::Assets>("Assets");
}

void AssetBundleItemManager::LoadManifest() const {
    // The manifest is set before the read, so a file that can't be read isn't tried again at each
    // question.
    FileUtil::ReadJSONFile(GetAssetBundleLoadPath() / (m_assetBundleName + ".json"), m_manifest.emplace());
}

bool AssetBundleItemManager::HasItem(std::string_view item) const {
    if (!m_manifest)
        LoadManifest();
    return m_manifest->Assets.contains(std::string(item));
}

AssetBundleItemManager::Place AssetBundleItemManager::FindItem(std::string_view item) const {
    AssetBundleManager* const bundles = AssetBundleManager::Instance();
    if (!bundles || !HasItem(item))
        return {};
    const std::string id(item);
    // HasItem has found the id, so the brackets add no entry.
    return {bundles->GetAssetBundle(m_assetBundleName), m_manifest->Assets[id], m_assetBundleName + "/" + id};
}

std::optional<std::string> AssetBundleItemManager::Place::Read() const {
    return archive->Read(file);
}

void AssetBundleItemManager::AddJob(std::shared_ptr<Job> job) {
    AssetBundleManager::Instance()->GetJobThread().AddJob(std::move(job));
}

} // namespace game
