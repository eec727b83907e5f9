// The pages that the UI's pictures are packed on.
#pragma once
#include "engine/display/Texture.h"

#include <future>

namespace engine {

// Is read once something on it is seen, on another thread. When nothing has been for a while, it may leave the memory.
class AtlasPage final : public Texture {
public:
    // The reader works on any thread.
    AtlasPage(int width, int height, PixelReader reader);
    ~AtlasPage() override;

    // The texture is going to be drawn in this frame. False for a page that is still being read; several are at the same time.
    static bool Expect(const Texture* texture);
    // A step of each frame: the pages that were seen last stay at hand, the others are given back.
    static void FreeUnseen();

private:
    bool IsReady() const;

    const PixelReader m_read;
    mutable std::future<std::vector<uint8_t>> m_ahead;
    mutable uint64_t m_lastFrame = 0; // that it was seen in
};

} // namespace engine
