// A voice: it plays one sound at a time.
#pragma once
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/core/Component.h"

namespace engine {

// Its place at the device is taken when the component is created, none while the game runs. Changed values are heard from the
// next frame on. It falls silent when its object is deactivated.
class AudioSource final : public Component {
public:
    static void Describe(Describer<AudioSource>& type);

    Asset<AudioClip> clip;
    AudioGroup group = AudioGroup::Sfx;
    int priority = 128; // for those who choose which voice to take: the smaller, the more important
    float volume = 1;
    float pitch = 1;
    float pan = 0; // -1 left to 1 right; only for sounds with one channel
    bool loops = false;

    // From the start, also when it is playing.
    void Play();
    void Stop();
    bool IsPlaying() const { return m_isPlaying; }
    double GetTime() const { return m_time; } // seconds into the clip

    void WhenCreated() override;
    void EachLateFrame() override;
    void WhenDisabled() override { Stop(); }
    void WhenDestroyed() override;

private:
    void Apply() const;

    uint32_t m_voice = 0;       // at the device
    Asset<AudioClip> m_playing; // the device may be reading it until the next one comes
    bool m_isPlaying = false;
    double m_time = 0;
};

} // namespace engine
