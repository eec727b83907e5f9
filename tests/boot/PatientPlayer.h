// Somebody who takes his time, sees only what is visible, and has no Back key to help himself.
#pragma once
#include "engine/core/Routine.h"

namespace test {

struct PatientPlayer {
    // He takes what comes until he can play: he ends with a move on a board, or at home where the play button waits. What keeps
    // him from both is thrown.
    static engine::Routine ComeToPlay();
    // At home: something comes of the play button, or that is thrown.
    static engine::Routine TapPlay();
    static bool IsHome();
};

} // namespace test
