/*
 * Plays effects and music through the game's sound service and reads the outcome from the audio
 * sources, the mixer levels and the stored preferences. The fixture loads a scene with two sources
 * for effects, so a third sound at the same time has to compete for a voice. Tests start or stop
 * sounds by name and then let frames or seconds pass, since fades and follow-on tunes need them.
 * The mixer and the music player are shared by the tests, so their state is put back at the end.
 */
#include "services/AudioHandler.h"
#include "engine/EngineTypes.h"
#include "engine/data/Preferences.h"
#include "services/ServiceTypes.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"

using engine::AudioGroup;
using engine::AudioMixer;
using game::AudioHandler;

namespace {

// Two voices and the game's own sounds.
class AudioHandlerTest : public test::PlayerFolder {
protected:
    AudioHandlerTest() {
        engine::RegisterEngineTypes();
        game::RegisterServiceTypes();
        Start();
    }
    // The mixer levels and the music player don't belong to the scene, so a mute or a running tune
    // would reach the next test. Level 0 is the normal volume; silence is AudioMixer::kSilence.
    ~AudioHandlerTest() override {
        engine::MusicPlayer::Stop(0);
        for (const AudioGroup group : {AudioGroup::Master, AudioGroup::Music, AudioGroup::Sfx, AudioGroup::Environment})
            AudioMixer::SetLevel(group, 0);
        RunFrames(10);
    }
    // Also called in the middle of a test to play a restart, so it fetches both pointers again;
    // the old ones belong to a destroyed object.
    void Start() {
        engine::Scene& scene = test::LoadSceneText(R"([{
            "name": "Sound", "transform": {}, "AudioBundle": {"m_audioContainers": "sounds"},
            "AudioHandler": {"m_effectsSourceContainer": "Effects", "m_ambienceSourceContainer": "Ambience"},
            "children": [{"name": "Effects", "AudioSource": [{}, {}]}, {"name": "Ambience", "AudioSource": {}}]}])");
        RunFrames();
        handler = AudioHandler::Instance();
        effects = scene.GetRoots()[0]->FindChild("Effects");
    }
    int CountPlaying() const {
        int count = 0;
        for (engine::Component* component : effects->GetComponents())
            if (const auto* source = dynamic_cast<engine::AudioSource*>(component))
                count += source->IsPlaying();
        return count;
    }

    AudioHandler* handler = nullptr;
    engine::SceneObject* effects = nullptr;
};

TEST_F(AudioHandlerTest, TakesVoicesByImportance) {
    AudioHandler::PlayOnceThisFrame("ui_BRX_match3_piece_land"); // priority 170
    AudioHandler::PlayOnceThisFrame("ui_BRX_match3_piece_land");
    EXPECT_EQ(CountPlaying(), 1);
    RunFrames();
    AudioHandler::PlayOnceThisFrame("ui_BRX_match3_colour"); // 80
    EXPECT_EQ(CountPlaying(), 2);
    // A lower number matters more: 180 can displace neither 170 nor 80, while the 50 below
    // displaces the 170.
    AudioHandler::Play("ui_BRX_match3_piece_drop"); // 180: no voice for it
    EXPECT_FALSE(handler->IsPlaying("ui_BRX_match3_piece_drop"));
    AudioHandler::Play(engine::HashName("ui_BRX_victory_star1")); // 50: takes the least important one
    EXPECT_TRUE(handler->IsPlaying("ui_BRX_victory_star1"));
    EXPECT_TRUE(handler->IsPlaying("ui_BRX_match3_colour"));
    EXPECT_FALSE(handler->IsPlaying("ui_BRX_match3_piece_land"));
    AudioHandler::Play("no such sound");
}

TEST_F(AudioHandlerTest, FadesASoundButNotItsSuccessor) {
    AudioHandler::Play("ui_BRX_text_type"); // it loops
    handler->StopAudio("ui_BRX_text_type", 0.5f);
    RunSeconds(0.3);
    EXPECT_TRUE(handler->IsPlaying("ui_BRX_text_type"));
    // Looks at the volume after each frame, because the last step of a fade could carry it below
    // 0.
    for (int i = 0; i < 18; ++i) {
        RunFrames();
        for (engine::Component* component : effects->GetComponents())
            if (const auto* source = dynamic_cast<engine::AudioSource*>(component))
                EXPECT_GE(source->volume, 0);
    }
    EXPECT_EQ(CountPlaying(), 0);

    AudioHandler::Play("ui_BRX_text_type");
    AudioHandler::Play("ui_BRX_match3_fail_timer"); // loops too
    handler->StopAudio("ui_BRX_text_type", 0.5f);
    RunSeconds(0.2);
    AudioHandler::Play("ui_BRX_victory_star1"); // takes the fading voice
    // 0.2 s and 0.5 s make 0.7 s, past the end of the 0.5 s fade. A fade tied to the voice and not
    // to its sound would silence the newcomer here.
    RunSeconds(0.5);
    EXPECT_TRUE(handler->IsPlaying("ui_BRX_victory_star1"));
    handler->StopAudio("ui_BRX_match3_fail_timer", 0);
    EXPECT_FALSE(handler->IsPlaying("ui_BRX_match3_fail_timer"));
}

TEST_F(AudioHandlerTest, MusicGoesOnUntilItIsStopped) {
    AudioHandler::Play("music_fail"); // 3 s, once
    RunSeconds(4);
    EXPECT_TRUE(engine::MusicPlayer::IsPlaying()); // the tune after it
    handler->StopMusic();
    RunFrames();
    EXPECT_FALSE(engine::MusicPlayer::IsPlaying());
}

TEST_F(AudioHandlerTest, APressIsAnsweredOnce) {
    // Three button sounds in one frame count as one press. Another at 0.05 s is still dropped and
    // one at 0.15 s is heard, so the window ends somewhere between.
    for (const char* const sound : {"ui_BRX_button_generic", "ui_BRX_button_forward", "ui_BRX_diary_photos"})
        AudioHandler::Play(sound);
    EXPECT_EQ(CountPlaying(), 1);
    EXPECT_TRUE(handler->IsPlaying("ui_BRX_button_forward"));
    RunSeconds(0.05);
    AudioHandler::Play("ui_BRX_button_claim"); // more important, but late
    EXPECT_EQ(CountPlaying(), 1);
    RunSeconds(0.1);
    AudioHandler::Play("ui_BRX_button_generic"); // the next press
    EXPECT_TRUE(handler->IsPlaying("ui_BRX_button_generic"));
}

TEST_F(AudioHandlerTest, AllSoundsOfTheGameCanBePlayed) {
    const engine::Asset<game::SoundList> list("sounds");
    // A container may lack clips or a tune, so an empty clip passes; one that is there must have a
    // length.
    for (const game::ScriptableAudioContainer& sound : list->containers)
        for (const auto& clips : {sound.clips, {sound.tune.clip}})
            for (const auto& clip : clips)
                EXPECT_TRUE(!clip || clip->GetLength() > 0) << sound.id;
}

TEST_F(AudioHandlerTest, WhatThePlayerMutedStaysMuted) {
    const auto level = [](AudioGroup group) { return AudioMixer::GetLevel(group); };
    EXPECT_EQ(level(AudioGroup::Music), 0);
    handler->ToggleMuteMusic();
    handler->SetMusicVolume(-10);
    EXPECT_EQ(handler->GetMusicVolume(), AudioMixer::kSilence);
    handler->EnableMasterVolume(false);
    EXPECT_EQ(level(AudioGroup::Master), AudioMixer::kSilence);
    handler->EnableMasterVolume(true);
    EXPECT_EQ(level(AudioGroup::Master), 0);
    handler->ToggleMuteMaster();
    // Enabling the master volume ends the silence made by EnableMasterVolume(false), but not the
    // player's own mute.
    handler->EnableMasterVolume(true);
    EXPECT_EQ(level(AudioGroup::Master), AudioMixer::kSilence);
    handler->ToggleMuteMaster();
    EXPECT_EQ(level(AudioGroup::Master), 0);
    EXPECT_EQ(level(AudioGroup::Music), AudioMixer::kSilence);
    handler->ToggleMuteSFX();
    EXPECT_EQ(level(AudioGroup::Environment), AudioMixer::kSilence);
    handler->ToggleMuteSFX();
    // The defaults are the opposite of what is expected, so a missing entry fails. In these
    // entries 0 means muted and 1 means audible.
    EXPECT_EQ(engine::Preferences::GetInt("MusicMuted", 1), 0);
    EXPECT_EQ(engine::Preferences::GetInt("SFXMuted", 0), 1);

    engine::DestroyNow(&handler->GetObject()); // the next start
    Start();
    EXPECT_TRUE(handler->GetMusicMuted());
    EXPECT_EQ(level(AudioGroup::Music), AudioMixer::kSilence);
    // Returns to 0, not to the -10 asked for while muted.
    handler->ToggleMuteMusic();
    EXPECT_EQ(level(AudioGroup::Music), 0);
}

} // namespace
