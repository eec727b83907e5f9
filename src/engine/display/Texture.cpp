/*
 * Keeps a picture's pixels on the CPU and notes which part of them is still to upload. Textures
 * with a reader get their pixels at the first access and can drop them again; the others own
 * theirs from the start. SetPixel changes the bytes alone, so MarkChanged has to follow it.
 */
#include "engine/display/Texture.h"

namespace engine {

// The format must be set before the pixels, as GetBytesPerPixel depends on it. Sides of 0 or less
// become 1.
Texture::Texture(int width, int height, Format format) :
    m_width(std::max(width, 1)), m_height(std::max(height, 1)), m_format(format),
    m_pixels(size_t(m_width) * size_t(m_height) * size_t(GetBytesPerPixel())) {}

Texture::Texture(int width, int height, PixelReader reader) :
    m_width(std::max(width, 1)), m_height(std::max(height, 1)), m_format(Format::Rgba8), m_reader(std::move(reader)) {}

Texture::~Texture() = default;

void Texture::ReadIfDue() const {
    if (!m_reader || !m_pixels.empty())
        return;
    m_pixels = m_reader();
    // Whatever the reader returns, the size fits afterwards, so that the index reckoned in
    // GetPixel stays within it.
    m_pixels.resize(size_t(m_width) * size_t(m_height) * size_t(GetBytesPerPixel()));
}

void Texture::FreePixels() const {
    if (m_reader)
        m_pixels = std::vector<uint8_t>(); // with its memory
}

Colour Texture::GetPixel(int x, int y) const {
    if (GetPixels().empty() || x < 0 || y < 0 || x >= m_width || y >= m_height)
        return {0, 0, 0, 0};
    const uint8_t* pixel = &m_pixels[(size_t(y) * size_t(m_width) + size_t(x)) * size_t(GetBytesPerPixel())];
    if (m_format == Format::Alpha8)
        return {1, 1, 1, float(pixel[0]) / 255};
    return {float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255, float(pixel[3]) / 255};
}

void Texture::SetPixel(int x, int y, const Colour& colour) {
    if (GetPixels().empty() || x < 0 || y < 0 || x >= m_width || y >= m_height)
        return;
    // The half rounds to the nearest: 0.5 becomes 128.
    constexpr auto byte = [](float value) { return uint8_t(Clamp01(value) * 255 + 0.5f); };
    uint8_t* pixel = &m_pixels[(size_t(y) * size_t(m_width) + size_t(x)) * size_t(GetBytesPerPixel())];
    if (m_format == Format::Alpha8) {
        pixel[0] = byte(colour.a);
        return;
    }
    pixel[0] = byte(colour.r);
    pixel[1] = byte(colour.g);
    pixel[2] = byte(colour.b);
    pixel[3] = byte(colour.a);
}

void Texture::MarkChanged(int x, int y, int width, int height) {
    const int right = std::min(x + width, m_width);
    const int top = std::min(y + height, m_height);
    x = std::max(x, 0);
    y = std::max(y, 0);
    if (x >= right || y >= top)
        return;
    // Without a reader, FreePixels keeps them from now on.
    m_reader = nullptr; // the file does not have these pixels
    // The marked part grows to one rectangle around all changes: columns 10 to 20 and then 30 to
    // 40 make 10 to 40.
    const bool isClean = m_changed[2] <= m_changed[0];
    m_changed[0] = isClean ? x : std::min(m_changed[0], x);
    m_changed[1] = isClean ? y : std::min(m_changed[1], y);
    m_changed[2] = isClean ? right : std::max(m_changed[2], right);
    m_changed[3] = isClean ? top : std::max(m_changed[3], top);
}

} // namespace engine
