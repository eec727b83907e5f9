/*
 * Plays sound parts one after the other through a single OpenAL source. A thread of its own
 * decodes them into four buffers of a quarter second each, so about one second is ready ahead. Run
 * takes back played buffers, has Fill write the next samples and queues them again. Once the
 * thread runs, it alone touches the parts and samples; m_heard is shared with GetTime under
 * m_counting.
 */
#include "engine/audio/MusicStream.h"

#include <AL/al.h>
#include <chrono>
#include <condition_variable>

namespace engine {

namespace {
constexpr int kBuffersPerSecond = 4;
constexpr auto kPause = std::chrono::milliseconds(100); // between looks at what has been played
} // namespace

MusicStream::MusicStream(std::vector<std::unique_ptr<SoundReader>> parts, bool repeats) :
    m_parts(std::move(parts)), m_repeats(repeats) {
    std::erase(m_parts, nullptr);
    // Without parts m_voice stays 0, which the other methods take as a stream that makes no sound.
    if (m_parts.empty())
        return;
    alGenSources(1, &m_voice);
    alGenBuffers(ALsizei(m_buffers.size()), m_buffers.data());
    // Silent until the first SetGain, so a tune that fades in doesn't start with a burst.
    alSourcef(m_voice, AL_GAIN, 0);
    m_thread = std::jthread([this](const std::stop_token& stop) { Run(stop); });
}

MusicStream::~MusicStream() {
    if (!m_voice)
        return;
    m_thread.request_stop();
    // The thread uses the source and buffers, so it must have ended before they are deleted. The
    // stop request also wakes it from its pause.
    m_thread.join();
    alSourceStop(m_voice);
    alDeleteSources(1, &m_voice);
    alDeleteBuffers(ALsizei(m_buffers.size()), m_buffers.data());
}

void MusicStream::SetGain(float gain) const {
    if (m_voice)
        alSourcef(m_voice, AL_GAIN, gain);
}

double MusicStream::GetTime() {
    const std::scoped_lock counting(m_counting);
    ALfloat sinceThen = 0; // in the buffers that the device still has
    if (m_voice)
        alGetSourcef(m_voice, AL_SEC_OFFSET, &sinceThen);
    return m_heard + double(sinceThen);
}

void MusicStream::Run(const std::stop_token& stop) {
    for (ALuint buffer : m_buffers)
        if (Fill(buffer))
            alSourceQueueBuffers(m_voice, 1, &buffer);
    alSourcePlay(m_voice);

    std::mutex mutex;
    std::condition_variable_any wake;
    std::unique_lock lock(mutex);
    while (!wake.wait_for(lock, stop, kPause, [&] { return stop.stop_requested(); })) {
        ALint played = 0;
        alGetSourcei(m_voice, AL_BUFFERS_PROCESSED, &played);
        for (; played > 0; --played) {
            ALuint buffer = 0;
            {
                // Unqueuing takes the buffer's length off the source's offset. Both steps share
                // the lock, or GetTime could see the time fall back by 0.25 seconds.
                const std::scoped_lock counting(m_counting);
                alSourceUnqueueBuffers(m_voice, 1, &buffer);
                m_heard += 1.0 / kBuffersPerSecond;
            }
            if (Fill(buffer))
                alSourceQueueBuffers(m_voice, 1, &buffer);
        }
        ALint state = 0;
        ALint queued = 0;
        alGetSourcei(m_voice, AL_SOURCE_STATE, &state);
        alGetSourcei(m_voice, AL_BUFFERS_QUEUED, &queued);
        if (state != AL_PLAYING && queued > 0)
            alSourcePlay(m_voice); // the machine was too busy to read on in time
        else if (!queued)
            return;
    }
}

// False when nothing is left to play.
bool MusicStream::Fill(uint32_t buffer) {
    // The first part sets the format for all, so the others need the same channels and sample
    // rate.
    const SoundReader& format = *m_parts.front();
    const auto channels = size_t(format.GetChannels());
    const auto wanted = size_t(format.GetSampleRate() / kBuffersPerSecond);
    m_samples.resize(wanted * channels);
    size_t done = 0;
    // A buffer may span two parts: at 44100 Hz it wants 11025 samples, and if the intro gives its
    // last 3000, the clip adds 8025 without a gap.
    while (done < wanted && m_part < m_parts.size()) {
        const size_t read = m_parts[m_part]->Read(&m_samples[done * channels], wanted - done);
        done += read;
        if (done == wanted)
            break;
        const bool isLast = m_part + 1 == m_parts.size();
        if (isLast && m_repeats && read > 0)
            m_parts[m_part]->Rewind();
        else
            ++m_part;
    }
    if (!done)
        return false;
    // OpenAL copies the samples, so m_samples is free for the next buffer.
    alBufferData(buffer, channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, m_samples.data(),
                 ALsizei(done * channels * sizeof(int16_t)), format.GetSampleRate());
    return true;
}

} // namespace engine
