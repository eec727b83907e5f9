// All the game's sounds, by name:
//
//     AudioHandler::Play("ui_BRX_popup_open");
//
#pragma once
#include "engine/audio/AudioSource.h"
#include "engine/audio/MusicPlayer.h"
#include "engine/core/Hash.h"
#include "framework/Singleton.h"

#include <string>
#include <vector>

namespace game {

// The name of a sound, or its hash.
struct SoundId {
    constexpr SoundId(uint32_t hash_) : hash(hash_) {}
    constexpr SoundId(std::string_view name) : hash(engine::HashName(name)) {}
    constexpr SoundId(const char* name) : SoundId(std::string_view(name)) {}
    SoundId(const std::string& name) : SoundId(std::string_view(name)) {}

    uint32_t hash;
};

// What is heard under one name.
struct ScriptableAudioContainer {
    enum class AudioType {
        Music,
        SFX,
        Ambient, // one at a time, apart from the effects
    };
    static void Describe(engine::Describer<ScriptableAudioContainer>& type);

    std::string id;
    AudioType type = AudioType::SFX;
    engine::Tune tune; // of music
    float fadeInTime = 0.5f;
    std::vector<engine::Asset<engine::AudioClip>> clips; // of the others: one of them is taken
    engine::AudioGroup group = engine::AudioGroup::Sfx;
    int priority = 128; // the smaller, the more important
    float minVolume = 1;
    float maxVolume = 1;
    float minPitch = 1;
    float maxPitch = 1;
    float stereoPan = 0;
    bool loops = false;
    bool answersPress = false; // of all sounds that come with a press, only the most important one is heard
    std::string next;          // what plays after a tune that doesn't repeat
};

// A file of content/sound.
struct SoundList {
    std::vector<ScriptableAudioContainer> containers;
    void Read(engine::JsonReader& reader, const engine::Json& json);
};

class AudioHandler final : public SceneSingleton<AudioHandler> {
public:
    static void Describe(engine::Describer<AudioHandler>& type);
    void WhenStarted() override;
    void EachFrame() override;

    // Plays it if there is a handler. Unknown sounds are silent, here as in all the calls below.
    static void Play(SoundId sound);
    // However often it is asked for in a frame, it plays once.
    static void PlayOnceThisFrame(SoundId sound);

    // Of an effect's first clip, in seconds.
    static float GetLength(SoundId sound);

    // Music that is playing goes on. An effect needs a voice that is free or plays something less important.
    void PlayAudioRequest(SoundId sound);
    void PlayAudioRequestOnceThisFrame(SoundId sound);
    // Effects only. Those that play it fade one after another.
    void StopAudio(SoundId sound, float fadeTime);
    // Also when its list has left meanwhile.
    void StopAudioDirect(SoundId sound, float fadeTime) { StartRoutine(FadeOut(sound.hash, fadeTime)); }
    void StopMusic();
    void StopSFX();
    void StopAllAudio();
    bool IsPlaying(SoundId sound) const; // effects only

    // In decibels. Nothing is heard of a channel that the player has muted.
    void SetMasterVolume(float decibels);
    void SetMusicVolume(float decibels);
    void SetSFXVolume(float decibels);
    float GetMusicVolume() const; // as it is heard
    // Silence for a while, or the end of it. The player's choice stays.
    void EnableMasterVolume(bool enable);

    // The usual volume, or none where the player wants none.
    void MuteMaster() { SetMasterVolume(m_masterVolume); }
    void MuteMusic() { SetMusicVolume(m_musicVolume); }
    void MuteSFX() { SetSFXVolume(m_sfxVolume); }

    // The player's choices are kept.
    void ToggleMuteMaster();
    void ToggleMuteMusic();
    void ToggleMuteSFX();
    bool GetMasterMuted() const { return m_masterMuted; }
    bool GetMusicMuted() const { return m_musicMuted; }
    bool GetSFXMuted() const { return m_sfxMuted; }

    // Sounds can be played from now on, until they are removed. The list must stay. Of two with one name the later one counts.
    void AddContainers(const std::vector<ScriptableAudioContainer>& containers);
    void RemoveContainers(const std::vector<ScriptableAudioContainer>& containers);

private:
    struct Voice {
        engine::Ref<engine::AudioSource> source;
        uint32_t sound = 0; // 0 after it was stopped
    };
    const ScriptableAudioContainer* Find(SoundId sound) const;
    void PlayMusic(const ScriptableAudioContainer& container);
    void PlayEffect(const ScriptableAudioContainer& container);
    bool SilencesOtherAnswers(const ScriptableAudioContainer& container);
    Voice* FindVoice(int priority);
    static void PlayOn(Voice& voice, const ScriptableAudioContainer& container);
    engine::Routine FadeOut(uint32_t sound, float fadeTime);
    void Toggle(bool& muted, const char* preference);

    float m_masterVolume = 0;
    float m_musicVolume = 0;
    float m_sfxVolume = 0;
    engine::Ref<engine::SceneObject> m_effectsSourceContainer; // each source on it is a voice
    engine::Ref<engine::SceneObject> m_ambienceSourceContainer;

    std::vector<Voice> m_effectsSource;
    Voice m_ambienceSource;
    uint32_t m_currentMusic = 0;
    uint32_t m_answer = 0; // to the latest press
    double m_answerTime = -1;
    std::vector<std::pair<uint32_t, const ScriptableAudioContainer*>> m_audioContainers; // the latest last
    std::vector<uint32_t> m_playedThisFrame;
    bool m_masterMuted = false;
    bool m_musicMuted = false;
    bool m_sfxMuted = false;
};

// Brings a list of sounds along for as long as its object is there.
class AudioBundle final : public engine::Component {
public:
    static void Describe(engine::Describer<AudioBundle>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;

private:
    engine::Asset<SoundList> m_audioContainers;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::ScriptableAudioContainer::AudioType> {
    static constexpr EnumerationValue values[] = {{"Music", 0}, {"SFX", 1}, {"Ambient", 2}};
};
