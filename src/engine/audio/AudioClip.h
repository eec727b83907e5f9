// Sounds by name: Asset<AudioClip>("sfx/ui_BRX_coin_collect-a.ogg"), a file of content/sound.
#pragma once
#include <cstdint>
#include <filesystem>
#include <mutex>
#include <optional>

namespace engine {

class AudioClip {
public:
    ~AudioClip();
    AudioClip(const AudioClip&) = delete;
    AudioClip& operator=(const AudioClip&) = delete;

    double GetLength() const; // seconds; 0 for a broken file
    const std::filesystem::path& GetFile() const { return m_file; }

    // Its samples on the device, read at the first call; 0 for a broken file. Only while the device is open. Any thread.
    uint32_t GetBuffer();

    static void RegisterLoader();

private:
    explicit AudioClip(std::filesystem::path file) : m_file(std::move(file)) {}
    static std::shared_ptr<void> Load(std::string_view name);
    uint32_t MakeBuffer() const;

    std::filesystem::path m_file;
    mutable std::once_flag m_isMeasured; // at the first question: there are many, and few are heard at the start
    mutable double m_length = 0;
    std::mutex m_mutex;
    std::optional<uint32_t> m_buffer;
};

} // namespace engine
