// What the command line says.
#pragma once
#include <array>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>

namespace game {

struct Options {
    bool wantsHelp = false;
    bool headless = false;
    std::string scene;
    std::string tutorial;  // with a scene: the one that may begin
    std::string levelPool; // with the number of a level in it, from 1: that level is played
    int level = 0;
    int width = 0; // 0: as large as the display has room for
    int height = 0;
    std::array<int, 4> safeMargins{}; // left, top, right, bottom
    std::optional<uint64_t> seed;
    int frames = 0; // 0: until the game or the script ends
    std::filesystem::path input;
    std::filesystem::path screenshot;
    bool wantsStats = false;
    std::filesystem::path data = "build/player";
    std::optional<std::string> backend; // another than the build's; empty for none

    // None, with the reason in the log, for a line that makes no sense.
    static std::optional<Options> Parse(std::span<char* const> arguments);
    static void PrintHelp();
};

} // namespace game
