/*
 * Keeps one current tune and a list of those fading out, in one state for the whole program. Play
 * and Stop only move tunes between the two and set how fast they fade. StepMusic then moves times
 * and fades on in each frame, passes the gains to the streams and drops the leaving tunes that
 * have become silent.
 */
#include "engine/audio/MusicPlayer.h"

#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioTypes.h"
#include "engine/audio/MusicStream.h"
#include "engine/core/Clock.h"

#include <vector>

namespace engine {

namespace {

constexpr float kShortestFade = 0.05f; // a wave that is cut off clicks

struct Playing {
    Tune tune;
    double time; // seconds since its beginning
    double left; // seconds to its end
    float fade;  // what is heard of it, 0 to 1
    float fadePerSecond;
    std::unique_ptr<MusicStream> stream; // none without a device
};

struct State {
    std::unique_ptr<Playing> current;
    std::vector<std::unique_ptr<Playing>> leaving;
};
State& TheState() {
    // Never deleted, so no stream is torn down among the static objects at exit.
    static auto* state = new State;
    return *state;
}

void Advance(Playing& playing) {
    const float seconds = Clock::GetUnscaledDeltaTime();
    playing.time += double(seconds);
    playing.left -= double(seconds);
    playing.fade = Clamp01(playing.fade + playing.fadePerSecond * seconds);
    if (playing.stream)
        playing.stream->SetGain(playing.tune.volume * playing.fade * AudioMixer::GetGain(AudioGroup::Music));
}

std::unique_ptr<SoundReader> OpenPart(const Asset<AudioClip>& clip) {
    return clip ? SoundReader::Open(clip->GetFile()) : nullptr;
}

double GetLength(const Asset<AudioClip>& clip) {
    return clip ? clip->GetLength() : 0;
}

} // namespace

void Tune::Describe(Describer<Tune>& type) {
    type.Field<&Tune::intro>("intro")
        .Field<&Tune::clip>("clip")
        .Field<&Tune::loops>("loops")
        .Field<&Tune::volume>("volume")
        .Field<&Tune::beats>("beats")
        .Field<&Tune::bar>("bar");
}

void MusicPlayer::Play(const Tune& tune, float fadeInSeconds) {
    Stop(std::max(fadeInSeconds, kShortestFade));
    auto playing = std::make_unique<Playing>();
    playing->tune = tune;
    // Taking seconds from infinity leaves infinity, so a repeating tune never counts as ended. One
    // with only an intro ends even when it is set to loop.
    playing->left = tune.loops && tune.clip ? HUGE_VAL : GetLength(tune.intro) + GetLength(tune.clip);
    playing->fade = fadeInSeconds > 0 ? 0 : 1;
    playing->fadePerSecond = fadeInSeconds > 0 ? 1 / fadeInSeconds : 0;
    if (AudioDevice::IsOpen()) {
        std::vector<std::unique_ptr<SoundReader>> parts;
        parts.push_back(OpenPart(tune.intro));
        parts.push_back(OpenPart(tune.clip));
        playing->stream = std::make_unique<MusicStream>(std::move(parts), tune.loops);
    }
    TheState().current = std::move(playing);
}

void MusicPlayer::Stop(float fadeOutSeconds) {
    auto& [current, leaving] = TheState();
    if (!current)
        return;
    // The rate is meant for a fade from 1. A tune that is only half faded in gets -2 for 0.5
    // seconds and is silent after 0.25.
    current->fadePerSecond = -1 / std::max(fadeOutSeconds, kShortestFade);
    leaving.push_back(std::move(current));
}

bool MusicPlayer::IsPlaying() {
    const auto& current = TheState().current;
    return current && current->left > 0;
}

std::optional<MusicPlayer::Pulse> MusicPlayer::GetPulse() {
    const auto& current = TheState().current;
    if (!IsPlaying() || !current->tune.beats || GetLength(current->tune.clip) <= 0)
        return {};
    const double perSecond = current->tune.beats / GetLength(current->tune.clip);
    const double time = current->stream ? current->stream->GetTime() : current->time;
    // With an intro of 4 seconds and a clip of 16 seconds and 32 beats, there are 2 beats a
    // second: at 3 seconds the beat is -2, at 4 it is 0. It is not wrapped when the clip repeats.
    return Pulse{(time - GetLength(current->tune.intro)) * perSecond, perSecond, current->tune.bar};
}

void StepMusic() {
    auto& [current, leaving] = TheState();
    if (current)
        Advance(*current);
    for (const auto& playing : leaving)
        Advance(*playing);
    // This destroys the stream as well, which waits for its thread to end.
    std::erase_if(leaving, [](const auto& playing) { return playing->fade <= 0; });
}

} // namespace engine
