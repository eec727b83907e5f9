#pragma once

namespace game {

// Makes the components and assets of this library known to scenes. Called once at the start.
void RegisterServiceTypes();

} // namespace game
