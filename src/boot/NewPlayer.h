#pragma once

namespace game {

// Gives a player who has nothing yet what the designers' settings say. Called once the cloud and the content have been asked.
void InitialiseProfileIfNew();

} // namespace game
