#pragma once

namespace game {

// Makes the types and assets of all libraries known to the data. Called once at start, by the game and by the tools alike: each
// library adds the one function that registers its own.
void RegisterGameTypes();

} // namespace game
