// The step "level" of input scripts: a finger plays the level on the screen until it is won, or until a
// popup asks something.
#pragma once
#include "engine/core/Routine.h"

namespace game {

struct LevelPlayer {
    // The player may make the next move.
    static bool IsLevelWaiting();
    static engine::Routine Play();
    // One good move, or the one that a lesson allows. Nothing happens where there is none.
    static engine::Routine Move();
};

void RegisterLevelPlayer();

} // namespace game
