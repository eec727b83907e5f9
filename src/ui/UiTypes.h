#pragma once

namespace game {

// Makes the components of this library known to scenes, and texts show what the game fills into them. Called once at the start.
void RegisterUiTypes();

} // namespace game
