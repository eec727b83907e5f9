/*
 * Decodes Vorbis files into 16-bit samples through vorbisfile, which keeps the place in the file
 * between reads.
 */
#include "engine/audio/SoundReader.h"

#include <algorithm>
#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

namespace engine {

struct SoundReader::File {
    // Zeroed, so that ov_clear can also run after a failed open.
    OggVorbis_File vorbis{};
    ~File() { ov_clear(&vorbis); }
};

std::unique_ptr<SoundReader> SoundReader::Open(const std::filesystem::path& path) {
    auto file = std::make_unique<File>();
    if (ov_fopen(path.c_str(), &file->vorbis) != 0)
        return nullptr;
    return std::unique_ptr<SoundReader>(new SoundReader(std::move(file)));
}

SoundReader::SoundReader(std::unique_ptr<File> file) : m_file(std::move(file)) {
    const vorbis_info* info = ov_info(&m_file->vorbis, -1);
    m_channels = info->channels;
    m_sampleRate = int(info->rate);
    // The total is negative when the file can't be searched; that becomes 0.
    m_sampleCount = std::max<int64_t>(ov_pcm_total(&m_file->vorbis, -1), 0);
}

SoundReader::~SoundReader() = default;

size_t SoundReader::Read(int16_t* samples, size_t count) {
    const size_t sampleSize = sizeof(int16_t) * size_t(m_channels);
    auto* const start = reinterpret_cast<char*>(samples);
    size_t done = 0;
    // ov_read often gives less than was asked for, so it is called until the room is full. For
    // stereo, 1000 samples are 4000 bytes.
    while (done < count * sampleSize) {
        int section = 0;
        const int wanted = int(std::min<size_t>(count * sampleSize - done, 1 << 16));
        const long read = ov_read(&m_file->vorbis, start + done, wanted, 0, sizeof(int16_t), 1, &section);
        // A gap in the data: decoding goes on behind it.
        if (read == OV_HOLE)
            continue;
        if (read <= 0)
            break;
        done += size_t(read);
    }
    return done / sampleSize;
}

void SoundReader::Rewind() {
    ov_pcm_seek(&m_file->vorbis, 0);
}

} // namespace engine
