// Pictures as files: PNG and WebP in, PNG out.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// Red, green, blue and alpha, a byte each; colours are not multiplied by alpha. Row 0 is the bottom row, as in a Texture.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> pixels;

    Picture() = default;
    Picture(int width_, int height_) : width(width_), height(height_), pixels(size_t(width_) * size_t(height_) * 4) {}
    uint8_t* At(int x, int y) { return &pixels[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
    const uint8_t* At(int x, int y) const { return &pixels[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
};

// None for bytes that are no whole PNG or WebP picture. Any thread.
std::optional<Picture> ReadPicture(std::string_view bytes);
// Width and height, without reading the pixels. Any thread.
std::optional<std::pair<int, int>> ReadPictureSize(std::string_view bytes);
// Any thread.
std::string WritePng(const Picture& picture);

} // namespace engine
