#pragma once

namespace game {

// Gives the lower floors what they ask of the rest of the game. Called once at start, after the types are known.
void ConnectGameServices();

} // namespace game
