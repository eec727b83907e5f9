// Reads Ogg Vorbis files piece by piece.
#pragma once
#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <memory>

namespace engine {

// Any thread, but only one at a time.
class SoundReader {
public:
    // None for a file that is missing or no Vorbis sound.
    static std::unique_ptr<SoundReader> Open(const std::filesystem::path& file);
    ~SoundReader();

    int GetChannels() const { return m_channels; }
    int GetSampleRate() const { return m_sampleRate; }
    int64_t GetSampleCount() const { return m_sampleCount; } // of each channel

    // Writes up to that many samples of each channel, side by side. Fewer come only at the end or where the file is broken.
    size_t Read(int16_t* samples, size_t count);
    void Rewind();

private:
    struct File;
    explicit SoundReader(std::unique_ptr<File> file);

    std::unique_ptr<File> m_file;
    int m_channels;
    int m_sampleRate;
    int64_t m_sampleCount;
};

} // namespace engine
