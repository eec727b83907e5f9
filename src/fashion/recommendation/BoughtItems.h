// What is new in the player's wardrobe is recommended before the next levels.
#pragma once
#include <string_view>

namespace game {

class PlayerProfile;

// Once for each item; what the catalogue doesn't know is ignored. The caller asks for a save.
void AddBoughtItemToRecommend(PlayerProfile& profile, std::string_view itemID);

} // namespace game
