// Keeps the content bundles "Economy" and "Match3" up to date, and knows where each of their files is.
#pragma once
#include "framework/BundleFiles.h"
#include "framework/Singleton.h"

namespace game {

class GameUpdater final : public SceneSingleton<GameUpdater> {
public:
    static void Describe(engine::Describer<GameUpdater>& type);

    // The newest copy of a file; none when the bundle has no such file. Ask each time anew.
    static std::optional<std::filesystem::path> GetFilePath(std::string_view bundle, std::string_view path) {
        return GetBundleFilePath(bundle, path);
    }
    // Empty when unknown.
    static std::string GetCurrentBundleVersion(std::string_view bundle) { return game::GetCurrentBundleVersion(bundle); }
};

} // namespace game
