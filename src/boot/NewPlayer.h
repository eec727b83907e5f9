#pragma once

namespace game {

// Gives a player who has nothing yet what the designers' settings say. Called once the cloud and the content have been asked.
void InitialiseProfileIfNew();

// The old hall's last night comes before the first menu: for a new player, and for one whose game ended in the middle of it.
bool IsPrologueDue();

} // namespace game
