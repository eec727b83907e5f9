// Which backend the game talks to. The values belong to the build, see GAME_BACKEND_URL and its neighbours in CMakeLists.txt.
#pragma once
#include <string>

namespace game {

struct OstrelSettings {
    std::string Environment = "prod";
    std::string URL; // ends with "/"; empty for no backend at all

    static const OstrelSettings& Get();
    // Another server than the build's, or none. For the start of the program.
    static void SetServer(std::string url);
};

} // namespace game
