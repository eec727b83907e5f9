#pragma once

namespace game {

// Makes the designers' tables of the board known as assets: content/data/ReferenceTiles.json and its like.
void RegisterLevelTypes();

} // namespace game
