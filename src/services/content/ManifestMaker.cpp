/*
 * Walks a folder, lists its files with digest and size, and passes the result through Load. An
 * empty folder, or a file without a digest, therefore gives an invalid manifest.
 */
#include "services/content/ManifestMaker.h"

#include "services/content/BrixoOstrelBundle.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

GameUpdaterManifest MakeManifest(const std::string& bundle, const std::filesystem::path& folder) {
    GameUpdaterManifestData data;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file())
            continue;
        GameUpdaterManifestData::File& file = data.Files.emplace_back();
        file.ClientPath = entry.path().lexically_relative(folder).generic_string();
        file.SetHash(BrixoOstrelBundle::CalculateMD5(entry.path()).value_or(""));
        file.Size = int64_t(entry.file_size());
    }
    // Folders are walked in no fixed order; sorting keeps the version the same for the same files.
    std::ranges::sort(data.Files, {}, &GameUpdaterManifestData::File::ClientPath);
    std::string all;
    // Paths are in the text too, so a renamed file also changes the version.
    for (const GameUpdaterManifestData::File& file : data.Files)
        all += fmt::format("{} {}\n", file.GetHash(), file.ClientPath);
    data.BundleVersion = BrixoOstrelBundle::GetMD5(all).substr(0, 12);
    GameUpdaterManifest manifest(bundle);
    manifest.Load(std::move(data));
    return manifest;
}

} // namespace game
