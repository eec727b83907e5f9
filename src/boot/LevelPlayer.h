// The step "level" of input scripts: a finger plays the level on the screen until it is won, or until a
// popup asks something.
#pragma once
#include "engine/core/Routine.h"

namespace game {

struct LevelPlayer {
    // The player may make the next move.
    static bool IsLevelWaiting();
    static engine::Routine Play();
};

void RegisterLevelPlayer();

} // namespace game
