// The music: one tune at a time, with an opening and a part that repeats.
#pragma once
#include "engine/audio/AudioClip.h"
#include "engine/core/Describe.h"

#include <optional>

namespace engine {

struct Tune {
    Asset<AudioClip> intro{}; // heard once, where there is one
    Asset<AudioClip> clip{};
    bool loops = true;
    float volume = 1;
    int beats = 0; // of the clip, for who keeps time with it; the intro has the same tempo
    int bar = 4;   // beats of a bar

    static void Describe(Describer<Tune>& type);
};

struct MusicPlayer {
    // Starts the tune from its beginning, while what was playing fades out.
    static void Play(const Tune& tune, float fadeInSeconds);
    static void Stop(float fadeOutSeconds = 0.5f);
    // False from the moment of stopping, and when a tune that does not repeat has ended.
    static bool IsPlaying();

    struct Pulse {
        double beat = 0; // now: a whole number is on the beat
        double perSecond = 0;
        int bar = 4; // beats: each of its multiples is a "one"
    };
    // None while no tune plays, and for one that doesn't tell its beats.
    static std::optional<Pulse> GetPulse();
};

} // namespace engine
