// The sounds of a level, by name or by the hash of it. Without somebody who plays them they are silent.
#pragma once
#include <cstdint>

namespace game {

struct Match3Audio {
    static void PlayAudioRequest(uint32_t id);
    // However often it is asked for in a frame, a sound plays once.
    static void PlayAudioRequestOnceThisFrame(uint32_t id);
};

} // namespace game
