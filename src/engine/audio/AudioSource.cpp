/*
 * Plays one clip at a time through an OpenAL source, the voice. Beside it runs a clock of its own,
 * which alone decides whether the sound still plays; without a device the voice stays 0 and only
 * the clock runs. Volume, pitch, pan and group are passed on again each late frame, so changes are
 * heard while it plays.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/AudioDevice.h"
#include "engine/core/Clock.h"

#include <AL/al.h>
#include <algorithm>
#include <cmath>

namespace engine {

void AudioSource::Describe(Describer<AudioSource>& type) {
    type.Base<Component>()
        .Field<&AudioSource::clip>("clip")
        .Field<&AudioSource::group>("group")
        .Field<&AudioSource::priority>("priority")
        .Field<&AudioSource::volume>("volume")
        .Field<&AudioSource::pitch>("pitch")
        .Field<&AudioSource::pan>("pan")
        .Field<&AudioSource::loops>("loops")
        .Action("Play", &AudioSource::Play)
        .Action("Stop", &AudioSource::Stop);
}

void AudioSource::WhenCreated() {
    if (!AudioDevice::IsOpen())
        return;
    alGenSources(1, &m_voice);
    // Positions count from the listener, so Apply can use them for panning.
    alSourcei(m_voice, AL_SOURCE_RELATIVE, AL_TRUE);
}

void AudioSource::WhenDestroyed() {
    if (m_voice)
        alDeleteSources(1, &m_voice);
    m_voice = 0;
}

void AudioSource::Play() {
    Stop();
    if (!clip || !IsActiveAndEnabled())
        return;
    m_playing = clip;
    m_isPlaying = true;
    m_time = 0;
    if (!m_voice)
        return;
    // Reads the file here and now if the audio thread hasn't got to it yet.
    alSourcei(m_voice, AL_BUFFER, ALint(clip->GetBuffer()));
    alSourcei(m_voice, AL_LOOPING, loops);
    Apply();
    alSourcePlay(m_voice);
}

void AudioSource::Stop() {
    m_isPlaying = false;
    if (m_voice) {
        alSourceStop(m_voice);
        // Detached before the clip is let go, as OpenAL doesn't delete a buffer that a source
        // still holds.
        alSourcei(m_voice, AL_BUFFER, 0);
    }
    m_playing = nullptr;
}

void AudioSource::Apply() const {
    const float side = std::clamp(pan, -1.f, 1.f);
    alSourcef(m_voice, AL_GAIN, volume * AudioMixer::GetGain(group));
    alSourcef(m_voice, AL_PITCH, pitch);
    // Places the sound on a half circle in front of the listener, so its distance stays 1: a pan
    // of 0.6 gives a depth of -0.8.
    alSource3f(m_voice, AL_POSITION, side, 0, -std::sqrt(1 - side * side));
}

// The game's clock says when a sound has ended, so that it is the same with and without a device. The device, which is a little
// late, plays it out.
void AudioSource::EachLateFrame() {
    if (!m_isPlaying)
        return;
    const double length = m_playing->GetLength();
    m_time += double(Clock::GetUnscaledDeltaTime()) * double(pitch);
    // A loop of 2 s at 2.1 goes on at 0.1. A broken file has length 0, is never divided by, and
    // ends at once.
    if (m_time >= length && loops && length > 0)
        m_time = std::fmod(m_time, length);
    m_isPlaying = m_time < length;
    if (m_voice)
        Apply();
}

} // namespace engine
