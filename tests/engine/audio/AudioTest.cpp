/*
 * Plays sounds and music through simulated time and checks what is still heard, how loud the
 * groups are and where a tune stands. The clips are real assets, so several of the times used
 * depend on their lengths. AudioMixer and MusicPlayer are used through static calls and keep their
 * state from one test to the next, so what a test changes there has to be put back.
 */
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/AudioTypes.h"
#include "engine/audio/MusicPlayer.h"
#include "engine/audio/SoundReader.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Asset;
using engine::AudioClip;
using engine::AudioGroup;
using engine::AudioMixer;
using engine::MusicPlayer;

namespace {

class Audio : public test::Game {
protected:
    Audio() {
        engine::RegisterAudioTypes();
        // Loaded here and not in an initialiser, because the audio types have to be registered
        // first.
        m_coin = Asset<AudioClip>("sfx/ui_BRX_coin_collect-a.ogg");
    }
    ~Audio() override {
        // Ends the music at once and runs some frames, so the next test does not start with a tune
        // from this one.
        MusicPlayer::Stop(0);
        RunFrames(10);
    }

    Asset<AudioClip> m_coin;
};

TEST_F(Audio, SoundsEndWithoutADevice) {
    ASSERT_TRUE(m_coin);
    EXPECT_NEAR(m_coin->GetLength(), 0.5, 0.1);
    auto& source = engine::SceneObject::Create("Voice").AddComponent<engine::AudioSource>();
    RunFrames();
    source.clip = m_coin;
    source.pitch = 2;
    source.Play();
    // At double pitch the clip lasts half its length, about 0.25 s. The two checks lie 0.05 s
    // before and after that end.
    RunSeconds(m_coin->GetLength() / 2 - 0.05);
    EXPECT_TRUE(source.IsPlaying());
    RunSeconds(0.1);
    EXPECT_FALSE(source.IsPlaying());

    source.loops = true;
    source.Play();
    // Enough for about twelve rounds. The time starts again with each round and so stays below the
    // length.
    RunSeconds(3);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_LT(source.GetTime(), m_coin->GetLength());
    source.GetObject().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(Audio, GroupsHaveLevelsInDecibels) {
    // The gain is 10^(level / 20), so -20 gives 0.1. Levels of Master and group add up: -40 gives
    // 0.01, while Music has only Master's -20.
    AudioMixer::SetLevel(AudioGroup::Sfx, -20);
    EXPECT_FLOAT_EQ(AudioMixer::GetGain(AudioGroup::Sfx), 0.1f);
    AudioMixer::SetLevel(AudioGroup::Master, -20);
    EXPECT_FLOAT_EQ(AudioMixer::GetGain(AudioGroup::Sfx), 0.01f);
    EXPECT_FLOAT_EQ(AudioMixer::GetGain(AudioGroup::Music), 0.1f);
    AudioMixer::SetLevel(AudioGroup::Master, AudioMixer::kSilence);
    // Silence is exactly 0, not merely a very small gain.
    EXPECT_EQ(AudioMixer::GetGain(AudioGroup::Music), 0);
    AudioMixer::SetLevel(AudioGroup::Master, 0);
    AudioMixer::SetLevel(AudioGroup::Sfx, 0);
}

TEST_F(Audio, TunesRepeatUntilTheyAreStopped) {
    MusicPlayer::Play({.intro = Asset<AudioClip>("music/menu_intro.ogg"), .clip = Asset<AudioClip>("music/menu.ogg")}, 0.5f);
    RunSeconds(200);
    EXPECT_TRUE(MusicPlayer::IsPlaying());
    MusicPlayer::Stop();
    // Over at once, without a frame in between.
    EXPECT_FALSE(MusicPlayer::IsPlaying());

    EXPECT_FALSE(MusicPlayer::GetPulse());

    const Asset<AudioClip> waltz("music/waltz.ogg");
    // The 96 beats are spread over the whole clip, which gives beats per second, and the beat
    // counts on from the start of the tune.
    MusicPlayer::Play({.clip = waltz, .beats = 96}, 0);
    RunSeconds(30);
    const auto pulse = MusicPlayer::GetPulse();
    ASSERT_TRUE(pulse);
    EXPECT_DOUBLE_EQ(pulse->perSecond, 96 / waltz->GetLength());
    EXPECT_NEAR(pulse->beat, 30 * pulse->perSecond, 0.1);

    // This only holds for a clip between 2 and 4 s long.
    MusicPlayer::Play({.clip = Asset<AudioClip>("music/fail.ogg"), .loops = false}, 0);
    RunSeconds(2);
    EXPECT_TRUE(MusicPlayer::IsPlaying());
    RunSeconds(2);
    EXPECT_FALSE(MusicPlayer::IsPlaying());
}

TEST_F(Audio, ReadersStartAgainAtTheFirstSample) {
    const auto reader = engine::SoundReader::Open(m_coin->GetFile());
    ASSERT_TRUE(reader);
    // Ten samples more than there are, so Read has to stop at the end and return the true count.
    // The spare ones stay 0 in both buffers and do not disturb the comparison.
    std::vector<int16_t> first(size_t(reader->GetSampleCount()) + 10);
    std::vector<int16_t> second(first.size());
    EXPECT_EQ(reader->Read(first.data(), first.size()), size_t(reader->GetSampleCount()));
    reader->Rewind();
    EXPECT_EQ(reader->Read(second.data(), second.size()), size_t(reader->GetSampleCount()));
    EXPECT_EQ(first, second);
}

TEST_F(Audio, MissingSoundsAreSilent) {
    auto& source = engine::SceneObject::Create("Voice").AddComponent<engine::AudioSource>();
    source.clip = Asset<AudioClip>("sfx/no_such_sound.ogg");
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
    // The missing file is reported once, although the clip is both looked up and played.
    EXPECT_THAT(TakeLog(), testing::ElementsAre("error: No asset \"sfx/no_such_sound.ogg\""));
}

} // namespace
