#pragma once

namespace game {

// Makes the components of the menu known to scenes. Called once at the start.
void RegisterMenuTypes();

} // namespace game
