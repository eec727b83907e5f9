/*
 * Finds sounds by the hash of their id and plays them as music, effect or ambience. AudioBundle
 * components lend their containers to the handler while they exist. A request goes through Find to
 * the music player, to one of a fixed set of effect voices, or to the single ambience voice. Each
 * voice remembers the hash of its sound, which is how stopping, fading and IsPlaying recognise it.
 * Mute flags override the levels sent to the mixer.
 */
#include "services/AudioHandler.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/data/Content.h"
#include "engine/data/Preferences.h"

#include <algorithm>

namespace game {

using engine::AudioGroup;
using engine::AudioMixer;
using engine::AudioSource;

void ScriptableAudioContainer::Describe(engine::Describer<ScriptableAudioContainer>& type) {
    using Sound = ScriptableAudioContainer;
    type.Field<&Sound::id>("id")
        .Field<&Sound::type>("type")
        .Field<&Sound::tune>("tune")
        .Field<&Sound::fadeInTime>("fadeInTime")
        .Field<&Sound::clips>("clips")
        .Field<&Sound::group>("group")
        .Field<&Sound::priority>("priority")
        .Field<&Sound::minVolume>("minVolume")
        .Field<&Sound::maxVolume>("maxVolume")
        .Field<&Sound::minPitch>("minPitch")
        .Field<&Sound::maxPitch>("maxPitch")
        .Field<&Sound::stereoPan>("stereoPan")
        .Field<&Sound::loops>("loops")
        .Field<&Sound::answersPress>("answersPress")
        .Field<&Sound::next>("next");
}

void SoundList::Read(engine::JsonReader& reader, const engine::Json& json) {
    reader.Read(json, containers);
}

void AudioHandler::Describe(engine::Describer<AudioHandler>& type) {
    type.Base<Component>()
        .Field<&AudioHandler::m_masterVolume>("m_masterVolume")
        .Field<&AudioHandler::m_musicVolume>("m_musicVolume")
        .Field<&AudioHandler::m_sfxVolume>("m_sfxVolume")
        .Field<&AudioHandler::m_effectsSourceContainer>("m_effectsSourceContainer")
        .Field<&AudioHandler::m_ambienceSourceContainer>("m_ambienceSourceContainer")
        .Action("StopMusic", &AudioHandler::StopMusic);
}

void AudioHandler::WhenStarted() {
    // With nothing stored the 1 is turned into false, so a new player hears everything.
    m_masterMuted = !engine::Preferences::GetInt("MasterMuted", 1); // what is stored says whether it is on
    m_musicMuted = !engine::Preferences::GetInt("MusicMuted", 1);
    m_sfxMuted = !engine::Preferences::GetInt("SFXMuted", 1);
    MuteMaster();
    MuteMusic();
    MuteSFX();

    // Each source on the object becomes one voice, so their number limits how many effects sound
    // at once.
    if (m_effectsSourceContainer)
        for (engine::Component* component : m_effectsSourceContainer->GetComponents())
            if (auto* source = dynamic_cast<AudioSource*>(component))
                m_effectsSource.push_back({source});
    if (m_ambienceSourceContainer)
        m_ambienceSource.source = m_ambienceSourceContainer->GetComponent<AudioSource>();
}

void AudioHandler::EachFrame() {
    m_playedThisFrame.clear();
    // Music that is still noted but no longer plays has come to its end. StopMusic clears the
    // note, so the next piece doesn't follow then.
    if (!m_currentMusic || engine::MusicPlayer::IsPlaying())
        return;
    if (const ScriptableAudioContainer* const music = Find(m_currentMusic); music && !music->next.empty())
        PlayAudioRequest(music->next);
}

void AudioHandler::Play(SoundId sound) {
    if (AudioHandler* handler = Instance())
        handler->PlayAudioRequest(sound);
}

void AudioHandler::PlayOnceThisFrame(SoundId sound) {
    if (AudioHandler* handler = Instance())
        handler->PlayAudioRequestOnceThisFrame(sound);
}

float AudioHandler::GetLength(SoundId sound) {
    const ScriptableAudioContainer* const container = Instance() ? Instance()->Find(sound) : nullptr;
    // Only the first clip is measured, though PlayOn picks one at random.
    return container && !container->clips.empty() ? float(container->clips.front()->GetLength()) : 0;
}

void AudioHandler::PlayAudioRequest(SoundId sound) {
    const ScriptableAudioContainer* container = Find(sound);
    if (!container)
        return;
    switch (container->type) {
    case ScriptableAudioContainer::AudioType::Music:
        PlayMusic(*container);
        break;
    case ScriptableAudioContainer::AudioType::SFX:
        PlayEffect(*container);
        break;
    case ScriptableAudioContainer::AudioType::Ambient:
        PlayOn(m_ambienceSource, *container);
        break;
    }
}

void AudioHandler::PlayAudioRequestOnceThisFrame(SoundId sound) {
    if (std::find(m_playedThisFrame.begin(), m_playedThisFrame.end(), sound.hash) != m_playedThisFrame.end())
        return;
    // Noted by hash, so the same sound asked for by several callers in one frame starts once.
    m_playedThisFrame.push_back(sound.hash);
    PlayAudioRequest(sound);
}

void AudioHandler::PlayMusic(const ScriptableAudioContainer& container) {
    const uint32_t sound = engine::HashName(container.id);
    // Asking for the tune that already plays lets it run on instead of starting it over; a
    // container without a tune leaves the music as it is.
    if (!container.tune.clip || (m_currentMusic == sound && engine::MusicPlayer::IsPlaying()))
        return;
    engine::MusicPlayer::Play(container.tune, container.fadeInTime);
    m_currentMusic = sound;
}

void AudioHandler::PlayEffect(const ScriptableAudioContainer& container) {
    // Must come before the search for a voice: it may stop an older answer and so free the voice
    // that this one needs.
    if (container.answersPress && !SilencesOtherAnswers(container))
        return;
    if (Voice* voice = FindVoice(container.priority))
        PlayOn(*voice, container);
}

// What comes a moment later is too late to take the place of a sound that has begun.
bool AudioHandler::SilencesOtherAnswers(const ScriptableAudioContainer& container) {
    constexpr double kMoment = 0.1;
    const double now = engine::Clock::GetGameTime();
    // A negative time means that there was no answer yet. After the moment has passed there is no
    // rival, and the old sound may ring out.
    const ScriptableAudioContainer* const other = m_answerTime >= 0 && now < m_answerTime + kMoment ? Find(m_answer) : nullptr;
    // A lower number matters more. If an answer of priority 10 began at 5.0, one of priority 5 at
    // the same time replaces it, one of 10 doesn't, and at 5.05 even priority 0 is refused.
    if (other && (now > m_answerTime || container.priority >= other->priority))
        return false;
    // The voice may have gone to another sound since, so its hash is compared before it is
    // stopped.
    for (Voice& voice : m_effectsSource)
        if (other && voice.sound == m_answer && voice.source)
            voice.source->Stop();
    m_answer = engine::HashName(container.id);
    m_answerTime = now;
    return true;
}

// A free one, else the least important one if it matters less than that.
AudioHandler::Voice* AudioHandler::FindVoice(int priority) {
    Voice* leastImportant = nullptr;
    for (Voice& voice : m_effectsSource) {
        if (!voice.source)
            continue;
        if (!voice.source->IsPlaying())
            return &voice;
        // The highest number is the least important; among equals the first one stays the
        // candidate.
        if (!leastImportant || voice.source->priority > leastImportant->source->priority)
            leastImportant = &voice;
    }
    // With all voices busy at 10, 50 and 90, a sound of priority 60 takes the one at 90, while
    // another of 90 gets none.
    return leastImportant && priority < leastImportant->source->priority ? leastImportant : nullptr;
}

void AudioHandler::PlayOn(Voice& voice, const ScriptableAudioContainer& container) {
    if (!voice.source || container.clips.empty())
        return;
    // Overwriting the hash also tells a running FadeOut that the voice is no longer its own.
    voice.sound = engine::HashName(container.id);
    AudioSource& source = *voice.source;
    // There must be at least one clip to draw from, which the check above sees to.
    source.clip = container.clips[size_t(engine::RandomRange(0, int(container.clips.size())))];
    source.group = container.group;
    source.priority = container.priority;
    source.volume = engine::RandomRange(container.minVolume, container.maxVolume);
    source.pitch = engine::RandomRange(container.minPitch, container.maxPitch);
    source.pan = container.stereoPan;
    source.loops = container.loops;
    source.Play();
}

void AudioHandler::StopAudio(SoundId sound, float fadeTime) {
    if (Find(sound))
        StopAudioDirect(sound, fadeTime);
}

engine::Routine AudioHandler::FadeOut(uint32_t sound, float fadeTime) {
    for (size_t i = 0; i < m_effectsSource.size(); ++i) {
        // A copy of the reference is tested after each wait, because the source may be destroyed
        // in the meantime.
        const engine::Ref<AudioSource> source = m_effectsSource[i].source;
        const float volume = source ? source->volume : 0;
        // Another sound may take the voice meanwhile.
        while (source && m_effectsSource[i].sound == sound && source->volume > 0 && fadeTime > 0) {
            // Takes an equal share of the starting volume: from 0.8 over 2 seconds, a frame of 0.1
            // seconds takes off 0.04. The floor of 0 catches a long last frame.
            source->volume = std::max(source->volume - volume * engine::Clock::GetDeltaTime() / fadeTime, 0.f);
            co_yield engine::NextFrame();
        }
        // The voice may have been lost to another sound during the fade, and stopping it now would
        // cut that one off.
        if (!source || m_effectsSource[i].sound != sound)
            continue;
        source->Stop();
        m_effectsSource[i].sound = 0;
    }
}

void AudioHandler::StopMusic() {
    engine::MusicPlayer::Stop();
    // Without this EachFrame would take the silence for the end of the tune and start the next
    // one.
    m_currentMusic = 0;
}

void AudioHandler::StopSFX() {
    for (Voice& voice : m_effectsSource) {
        if (voice.source)
            voice.source->Stop();
        // Clearing the hash also ends fades that are still running on these voices.
        voice.sound = 0;
    }
}

void AudioHandler::StopAllAudio() {
    StopMusic();
    StopSFX();
}

bool AudioHandler::IsPlaying(SoundId sound) const {
    return std::any_of(m_effectsSource.begin(), m_effectsSource.end(), [&](const Voice& voice) {
        // A voice keeps its hash after the sound has ended, so the source must be asked as well.
        return voice.sound == sound.hash && voice.source && voice.source->IsPlaying();
    });
}

void AudioHandler::SetMasterVolume(float decibels) {
    // A muted group stays silent whatever level is passed in.
    AudioMixer::SetLevel(AudioGroup::Master, m_masterMuted ? AudioMixer::kSilence : decibels);
}

void AudioHandler::SetMusicVolume(float decibels) {
    AudioMixer::SetLevel(AudioGroup::Music, m_musicMuted ? AudioMixer::kSilence : decibels);
}

void AudioHandler::SetSFXVolume(float decibels) {
    const float level = m_sfxMuted ? AudioMixer::kSilence : decibels;
    AudioMixer::SetLevel(AudioGroup::Sfx, level);
    // Environment sounds have no switch of their own and follow the one for effects.
    AudioMixer::SetLevel(AudioGroup::Environment, level);
}

float AudioHandler::GetMusicVolume() const {
    // Reads the mixer, so it gives the silence level while the music is muted.
    return AudioMixer::GetLevel(AudioGroup::Music);
}

void AudioHandler::EnableMasterVolume(bool enable) {
    // Leaves the mute flag and the stored choice alone; if the player has muted everything,
    // enabling stays silent.
    SetMasterVolume(enable ? m_masterVolume : AudioMixer::kSilence);
}

void AudioHandler::ToggleMuteMaster() {
    // The flag has to change first, as the level set next depends on it.
    Toggle(m_masterMuted, "MasterMuted");
    MuteMaster();
}

void AudioHandler::ToggleMuteMusic() {
    Toggle(m_musicMuted, "MusicMuted");
    MuteMusic();
}

void AudioHandler::ToggleMuteSFX() {
    Toggle(m_sfxMuted, "SFXMuted");
    MuteSFX();
}

void AudioHandler::Toggle(bool& muted, const char* preference) {
    muted = !muted;
    // Stores the opposite, 1 for audible, which is how WhenStarted reads it.
    engine::Preferences::SetInt(preference, !muted);
}

void AudioHandler::AddContainers(const std::vector<ScriptableAudioContainer>& containers) {
    // Only addresses are kept, so the list must not be moved or resized until RemoveContainers has
    // been called with it.
    for (const ScriptableAudioContainer& container : containers)
        m_audioContainers.emplace_back(engine::HashName(container.id), &container);
}

void AudioHandler::RemoveContainers(const std::vector<ScriptableAudioContainer>& containers) {
    std::erase_if(m_audioContainers, [&](const auto& entry) {
        // Compares addresses and not ids, so a container with the same id from another list stays.
        return entry.second >= containers.data() && entry.second < containers.data() + containers.size();
    });
}

const ScriptableAudioContainer* AudioHandler::Find(SoundId sound) const {
    // Searches from the end: of two containers with the same id the one added last is used, and
    // the earlier one comes back when that is removed.
    const auto found = std::find_if(m_audioContainers.rbegin(), m_audioContainers.rend(),
                                    [&](const auto& entry) { return entry.first == sound.hash; });
    return found == m_audioContainers.rend() ? nullptr : found->second;
}

void AudioBundle::Describe(engine::Describer<AudioBundle>& type) {
    type.Base<Component>().Field<&AudioBundle::m_audioContainers>("m_audioContainers");
}

void AudioBundle::WhenStarted() {
    if (AudioHandler* handler = AudioHandler::Instance(); handler && m_audioContainers)
        handler->AddContainers(m_audioContainers->containers);
}

void AudioBundle::WhenDestroyed() {
    // The handler holds pointers into this list, which must be gone before the list can be.
    if (AudioHandler* handler = AudioHandler::Instance(); handler && m_audioContainers)
        handler->RemoveContainers(m_audioContainers->containers);
}

} // namespace game
