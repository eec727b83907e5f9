// Pages outside the game.
#pragma once
#include <string_view>

namespace engine {

// Opens the player's browser or store. False for an address that is neither http, https nor market, and when the device can't.
// Where nobody looks at the game, only the log tells of it.
bool OpenLink(std::string_view address);

} // namespace engine
