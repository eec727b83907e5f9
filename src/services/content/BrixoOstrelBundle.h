// The content bundles of the game.
#pragma once
#include <array>
#include <filesystem>
#include <optional>
#include <string>

namespace game {

struct OstrelBundle {
    std::string_view BundleBaseName; // also of its folders and files
};

struct BrixoOstrelBundle {
    // In the order in which they are checked and updated.
    static constexpr std::array<OstrelBundle, 2> Bundles{{{"Economy"}, {"Match3"}}};
    // None for another name.
    static const OstrelBundle* GetBundleInfo(std::string_view name);

    // 32 lower-case digits.
    static std::string GetMD5(std::string_view bytes);
    // The same of a file; none when it can't be read. For worker threads: it reads the whole file.
    static std::optional<std::string> CalculateMD5(const std::filesystem::path& file);
};

} // namespace game
