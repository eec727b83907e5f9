// A tune on its way to the device, read while it plays.
#pragma once
#include "engine/audio/SoundReader.h"

#include <array>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

// Starts at once. Only while the device is open.
class MusicStream {
public:
    // The parts are heard one after the other, without a gap; the last one for ever when it repeats. Missing ones are left out.
    MusicStream(std::vector<std::unique_ptr<SoundReader>> parts, bool repeats);
    ~MusicStream();
    MusicStream(const MusicStream&) = delete;
    MusicStream& operator=(const MusicStream&) = delete;

    void SetGain(float gain) const;
    // Seconds that have been heard.
    double GetTime();

private:
    void Run(const std::stop_token& stop);
    bool Fill(uint32_t buffer);

    std::vector<std::unique_ptr<SoundReader>> m_parts;
    bool m_repeats;
    size_t m_part = 0;
    std::vector<int16_t> m_samples;
    uint32_t m_voice = 0;
    std::array<uint32_t, 4> m_buffers{};
    std::mutex m_counting;
    double m_heard = 0; // with the buffers that the device has given back
    std::jthread m_thread;
};

} // namespace engine
