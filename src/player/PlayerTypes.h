#pragma once

namespace game {

// Makes the components of this library known to scenes. Called once at the start.
void RegisterPlayerTypes();

} // namespace game
