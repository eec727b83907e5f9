// Makes what the game wants to know of the content that ships with it: a manifest for each content bundle, and for each archive
// which item lies where.
//     bundler CONTENT OUTPUT
#include "engine/core/Log.h"
#include "framework/FileUtil.h"
#include "services/AssetBundleItemManager.h"
#include "services/content/BrixoOstrelBundle.h"
#include "services/content/ManifestMaker.h"

namespace {

namespace fs = std::filesystem;

bool MakeManifests(const fs::path& content, const fs::path& output) {
    bool good = true;
    for (const game::OstrelBundle& bundle : game::BrixoOstrelBundle::Bundles) {
        const std::string name(bundle.BundleBaseName);
        const game::GameUpdaterManifest manifest = game::MakeManifest(name, content / "packed/updater-bundles" / name);
        good &= manifest.SaveToJSON(output / "updater-bundles" / (name + ".manifest"));
    }
    return good;
}

bool MakeAssetMap(const fs::path& folder, const fs::path& output) {
    game::AssetBundleItemManager::Manifest manifest;
    for (const auto& entry : fs::directory_iterator(folder))
        manifest.Assets[entry.path().stem().string()] = entry.path().filename().string();
    return game::FileUtil::WriteJSONFile(output / "AssetBundles" / (folder.filename().string() + ".json"), manifest);
}

} // namespace

int main(int argc, char** argv) {
    if (argc != 3) {
        engine::Log("Usage: bundler CONTENT OUTPUT");
        return argc == 2 && std::string_view(argv[1]) == "--help" ? 0 : 2;
    }
    const fs::path content = argv[1];
    const fs::path output = argv[2];
    bool good = MakeManifests(content, output);
    for (const char* folder : {"meshes", "textures"})
        good &= MakeAssetMap(content / "wardrobe" / folder, output);
    return good ? 0 : 1;
}
