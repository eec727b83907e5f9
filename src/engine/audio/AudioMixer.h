// How loud the groups of sounds are.
#pragma once
#include "engine/core/Describe.h"

namespace engine {

enum class AudioGroup : uint8_t { Master, Music, Sfx, Environment }; // the first is above the others

struct AudioMixer {
    static constexpr float kSilence = -80; // and below: nothing is heard

    // In decibels; 0 leaves sounds as they are.
    static float GetLevel(AudioGroup group);
    static void SetLevel(AudioGroup group, float decibels);

    // What to multiply a sound of the group with, its own level and the master's together.
    static float GetGain(AudioGroup group);
};

template <>
struct EnumerationNames<AudioGroup> {
    static constexpr EnumerationValue values[] = {{"Master", 0}, {"Music", 1}, {"Sfx", 2}, {"Environment", 3}};
};

} // namespace engine
