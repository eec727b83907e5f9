// The pages that the UI's pictures are packed on.
#pragma once
#include "engine/display/Texture.h"

#include <future>

namespace engine {

// Comes to the card once something on it is seen: another thread reads it, then each frame uploads a part. When nothing of it has
// been seen for a while, it may leave the memory.
class AtlasPage final : public Texture {
public:
    // The reader works on any thread.
    AtlasPage(int width, int height, PixelReader reader);
    ~AtlasPage() override;

    // The texture is going to be drawn in this frame. False for a page that isn't there yet; several are read at the same time.
    static bool Expect(const Texture* texture);
    // Waits for such a page.
    static void Finish(const Texture& texture);
    // A step of each frame: the pages that were seen last stay at hand, the others are given back.
    static void FreeUnseen();

private:
    bool IsOnCard() const { return m_handle && m_uploadedRows == m_height / m_divisor; }
    // A small window has half the pixels along each side. They stay in use after it has grown, until the others are read.
    bool IsFineEnough() const;
    void StartReading() const;
    void Upload(int mostRows) const;

    const PixelReader m_read;
    mutable std::future<std::vector<uint8_t>> m_ahead; // multiplied by alpha
    mutable std::vector<uint8_t> m_rows;               // what came of it
    mutable int m_rowsDivisor = 1;                     // of the page's width and height
    mutable int m_divisor = 1;                         // the same of what the card has
    mutable int m_uploadedRows = 0;
    mutable uint64_t m_lastFrame = 0; // that it was seen in
};

} // namespace engine
