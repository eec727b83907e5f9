/*
 * Finds a sound file by name, measures it and puts its samples into an OpenAL buffer. Length and
 * buffer are each worked out once, at the first request, and a failure is kept like a result.
 * Short sounds are queued for the audio thread at loading, so that the first Play seldom has to
 * wait.
 */
#include "engine/audio/AudioClip.h"

#include "engine/audio/AudioDevice.h"
#include "engine/audio/SoundReader.h"
#include "engine/core/Asset.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"

#include <AL/al.h>
#include <vector>

namespace engine {

namespace {
constexpr std::string_view kMusic = "music/"; // is read while it plays
}

AudioClip::~AudioClip() {
    if (m_buffer)
        alDeleteBuffers(1, &*m_buffer);
}

std::shared_ptr<void> AudioClip::Load(std::string_view name) {
    auto file = Folders::GetContent() / "sound" / name;
    if (!std::filesystem::exists(file))
        return nullptr;
    std::shared_ptr<AudioClip> clip(new AudioClip(std::move(file)));
    // The weak pointer lets a clip that is dropped before its turn go without being read.
    if (AudioDevice::IsOpen() && !name.starts_with(kMusic))
        AudioDevice::RunLater([weak = std::weak_ptr(clip)] {
            if (const auto loaded = weak.lock())
                loaded->GetBuffer();
        });
    return clip;
}

void AudioClip::RegisterLoader() {
    SetAssetLoader<AudioClip>(&Load);
}

double AudioClip::GetLength() const {
    std::call_once(m_isMeasured, [this] {
        // Samples are counted per channel, so 66150 at a rate of 44100 last 1.5 s, in mono and
        // stereo alike.
        if (const auto reader = SoundReader::Open(m_file))
            m_length = double(reader->GetSampleCount()) / reader->GetSampleRate();
        else
            LogErrorOnce("Sound " + m_file.string() + " can't be played");
    });
    return m_length;
}

uint32_t AudioClip::GetBuffer() {
    // Held while the file is read: a second thread waits and gets the same buffer instead of
    // making another.
    const std::lock_guard lock(m_mutex);
    if (!m_buffer)
        m_buffer = MakeBuffer();
    return *m_buffer;
}

uint32_t AudioClip::MakeBuffer() const {
    const auto reader = SoundReader::Open(m_file);
    if (!reader || reader->GetChannels() > 2) {
        LogErrorOnce("Sound " + m_file.string() + " can't be played");
        return 0;
    }
    const auto channels = size_t(reader->GetChannels());
    std::vector<int16_t> samples(size_t(reader->GetSampleCount()) * channels);
    // Cuts the list to what was really read, which may be less than announced.
    samples.resize(reader->Read(samples.data(), samples.size() / channels) * channels);
    ALuint buffer = 0;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                 ALsizei(samples.size() * sizeof(int16_t)), reader->GetSampleRate());
    return buffer;
}

} // namespace engine
