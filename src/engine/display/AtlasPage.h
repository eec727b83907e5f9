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
    // The picture, and then each time half of it along each side.
    using Levels = std::vector<std::vector<uint8_t>>;
    static Levels Read(const PixelReader& read, size_t width, size_t height, int divisor);

    bool IsOnCard() const { return m_handle && m_isWhole; }
    // A small window has half the pixels along each side. They stay in use after it has grown, until the others are read.
    bool IsFineEnough() const;
    void StartReading() const;
    void Upload(int mostPixels) const;
    // It was out of sight before it came to the card.
    void ForgetReading() const;

    const PixelReader m_read;
    mutable std::future<Levels> m_ahead; // multiplied by alpha
    mutable Levels m_levels;             // what came of it
    mutable int m_levelsDivisor = 1;     // of the page's width and height
    mutable int m_divisor = 1;           // the same of what the card has
    mutable size_t m_level = 0;          // that is being uploaded
    mutable int m_uploadedRows = 0;      // of it
    mutable bool m_isWhole = false;
    mutable uint64_t m_lastFrame = 0; // that it was seen in
};

} // namespace engine
