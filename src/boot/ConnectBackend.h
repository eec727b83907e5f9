#pragma once

namespace game {

// Tells the client of the backend who plays, and the rest of the game what it brings.
void ConnectBackendServices();

} // namespace game
