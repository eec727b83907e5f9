// For developers and scripts: the game without its splash screen and loading screen, at any scene.
#pragma once
#include <string>

namespace game {

// The player is loaded before this returns; the scene comes with the next frames.
void StartAt(const std::string& scene);

} // namespace game
