// What a sensible player would do next: for the tools and tests that play by themselves.
#pragma once
#include "match3/play/LevelRecord.h"
#include "match3/rules/TileColour.h"

#include <optional>
#include <vector>

namespace game {

class BoardManager;
class Match3ObjectiveSet;
class SeededRandom;

// One of the best moves, by chance: people don't always begin at the top. None when there is no move.
std::optional<LevelRecord::Action> ChooseMove(BoardManager& level, Match3ObjectiveSet& objectives, SeededRandom& random);
// The same where only colours count, as in cups.
std::optional<LevelRecord::Action> ChooseMove(BoardManager& level, const std::vector<TileColour>& wanted, SeededRandom& random);

} // namespace game
