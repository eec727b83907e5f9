// Plays a level many times by itself and says how it went.
#pragma once
#include "match3/levels/RecipePool.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace levelsim {

struct Game {
    bool isWon = false;
    int moves = 0;
    int movesLeft = 0;
    int stars = 0;
    int score = 0;
    int danceBoosters = 0; // that the buckets fired, not counting the bonus phase
};

// Whom it plays for. Otherwise somebody who has learnt what the story teaches by then, and takes nothing along.
struct Player {
    std::optional<int> steps;
    bool takesBoosters = false; // one of each that the level offers
};

// The games of all levels of a pool, level by level. They are spread over all cores, and are the same on any number of them.
std::vector<std::vector<Game>> PlayPool(const std::shared_ptr<const game::RecipePool>& pool, const std::vector<int>& levels,
                                        int games, const Player& player);

// Plays one of these games and gives its record.
std::string RecordGame(const std::shared_ptr<const game::RecipePool>& pool, int level, int seed, const Player& player);

} // namespace levelsim
