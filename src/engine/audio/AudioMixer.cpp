/*
 * Keeps a level in decibels for each group, 0 at the start, and turns it into a factor for the
 * samples.
 */
#include "engine/audio/AudioMixer.h"

#include <array>
#include <cmath>

namespace engine {

namespace {

std::array<float, 4> g_levels{};

float ToGain(float decibels) {
    return decibels <= AudioMixer::kSilence ? 0 : std::pow(10.f, decibels / 20);
}

} // namespace

float AudioMixer::GetLevel(AudioGroup group) {
    return g_levels[size_t(group)];
}
void AudioMixer::SetLevel(AudioGroup group, float decibels) {
    g_levels[size_t(group)] = decibels;
}

float AudioMixer::GetGain(AudioGroup group) {
    const float master = ToGain(GetLevel(AudioGroup::Master));
    // With the master and the group both at -20, the gain is 0.1 * 0.1 = 0.01.
    return group == AudioGroup::Master ? master : master * ToGain(GetLevel(group));
}

} // namespace engine
