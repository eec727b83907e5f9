// Plays a level many times by itself and says how it went.
#pragma once
#include "match3/model/RecipePool.h"

#include <memory>
#include <vector>

namespace levelsim {

struct Game {
    bool isWon = false;
    int moves = 0;
    int movesLeft = 0;
    int stars = 0;
    int score = 0;
};

// The games of all levels of a pool, level by level. They are spread over all cores, and are the same on any number of them.
std::vector<std::vector<Game>> PlayPool(const std::shared_ptr<const game::RecipePool>& pool, const std::vector<int>& levels,
                                        int games);

} // namespace levelsim
