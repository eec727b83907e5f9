// For developers and scripts: the game without its splash screen and loading screen, at any scene.
#pragma once
#include <string>

namespace game {

// The player is loaded before this returns; the scene comes with the next frames.
// Of the tutorials only the named one may begin.
void StartAt(const std::string& scene, const std::string& tutorial = {});

// The one that the scene "Game" plays next: from 1, of any pool.
void ChooseLevel(const std::string& pool, int level);

} // namespace game
