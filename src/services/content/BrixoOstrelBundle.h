// The content bundles of the game.
#pragma once
#include <array>
#include <filesystem>
#include <optional>
#include <string>

namespace game {

struct BrixoOstrelBundle {
    // In the order in which they are checked and updated.
    static constexpr std::array<std::string_view, 2> Bundles{"Economy", "Match3"};

    // 32 lower-case digits.
    static std::string GetMD5(std::string_view bytes);
    // The same of a file; none when it can't be read. For worker threads: it reads the whole file.
    static std::optional<std::string> CalculateMD5(const std::filesystem::path& file);
};

} // namespace game
