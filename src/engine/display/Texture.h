// Pictures: pixels that the CPU can read and write, and what the graphics card makes of them.
#pragma once
#include "engine/core/Maths.h"
#include "engine/display/GpuHandle.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace engine {

// Works without a screen: nothing is uploaded then. Row 0 is the bottom row. Colours are not multiplied by alpha.
class Texture {
public:
    enum class Format : uint8_t { Rgba8, Alpha8 };

    Texture(int width, int height, Format format = Format::Rgba8);
    // A picture of a file: its pixels are read when somebody first asks for them.
    using PixelReader = std::function<std::vector<uint8_t>()>;
    Texture(int width, int height, PixelReader reader);
    virtual ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    int GetWidth() const { return m_width; }
    int GetHeight() const { return m_height; }
    Format GetFormat() const { return m_format; }
    int GetBytesPerPixel() const { return m_format == Format::Rgba8 ? 4 : 1; }

    // Row by row; empty for a texture that only the graphics card has.
    std::vector<uint8_t>& GetPixels() {
        ReadIfDue();
        return m_pixels;
    }
    const std::vector<uint8_t>& GetPixels() const {
        ReadIfDue();
        return m_pixels;
    }
    // Gives memory back once they are uploaded, where they can be read from the file again.
    void FreePixels() const;
    Colour GetPixel(int x, int y) const;
    void SetPixel(int x, int y, const Colour& colour);
    // Tells that pixels were written: that part is uploaded before the next drawing.
    void MarkChanged(int x, int y, int width, int height);
    void MarkChanged() { MarkChanged(0, 0, m_width, m_height); }

    bool hasMipmaps = false;
    bool repeats = false;
    bool hasOpacity = true; // false: alpha means something else, on skin where it glitters, and colours under it count

protected:
    friend class GraphicsDevice;
    int m_width;
    int m_height;
    Format m_format;
    mutable std::vector<uint8_t> m_pixels; // GetPixels has them read
    PixelReader m_reader;
    // What the graphics card has of it.
    mutable GpuHandle m_handle{GpuHandle::Kind::Texture};
    mutable int m_changed[4] = {0, 0, 0, 0}; // left, bottom, right, top of what is still to upload

private:
    void ReadIfDue() const;
};

} // namespace engine
