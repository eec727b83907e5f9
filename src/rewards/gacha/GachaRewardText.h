// Rewards that the designers name by a choice instead of a box: "Outfit:3,Shoes:Heels:1" is an outfit three times out of four,
// else high heels.
#pragma once
#include <string>
#include <string_view>

namespace game {

class CatalogueManager;

// The id of what it gives a player: an item that he or she may wear, unlocked and not free, owned or not. A text that names no
// category of the catalogue is the id itself, and so is a category that has nothing.
std::string PickGachaItem(std::string_view rewardText, const CatalogueManager& catalogue, bool isFemale);

} // namespace game
