/*
 * Turns PNG and WebP bytes into a Picture and back, choosing the decoder by the first four bytes.
 * Files store the top row first and a Picture the bottom one, so each path flips the rows while it
 * decodes or encodes. Sizes are checked before pixels are allocated, which bounds a picture at
 * 4096 * 4096 * 4 bytes, 64 MiB.
 */
#include "engine/display/Picture.h"

#include <png.h>
#include <webp/decode.h>

namespace engine {

namespace {

constexpr int kLongestSide = 4096; // what phones can show

// Takes 64 bits so that libpng's unsigned sizes can't turn negative on the way in.
bool HasGoodSize(int64_t width, int64_t height) {
    return width > 0 && height > 0 && width <= kLongestSide && height <= kLongestSide;
}

std::optional<Picture> ReadPng(std::string_view bytes) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size()))
        return std::nullopt;
    if (!HasGoodSize(png.width, png.height)) {
        // Needed only when stopping between begin and finish: libpng frees its state itself when
        // either fails, and after finishing.
        png_image_free(&png);
        return std::nullopt;
    }
    Picture picture(int(png.width), int(png.height));
    // Set after the beginning, which fills in the file's own format; finishing converts to this
    // one.
    png.format = PNG_FORMAT_RGBA;
    // A negative stride makes libpng write the first row at the end of the buffer.
    if (!png_image_finish_read(&png, nullptr, picture.pixels.data(), -picture.width * 4, nullptr))
        return std::nullopt;
    return picture;
}

std::optional<Picture> ReadWebp(std::string_view bytes) {
    const auto* data = reinterpret_cast<const uint8_t*>(bytes.data());
    WebPDecoderConfig config;
    if (!WebPInitDecoderConfig(&config) || WebPGetFeatures(data, bytes.size(), &config.input) != VP8_STATUS_OK ||
        !HasGoodSize(config.input.width, config.input.height))
        return std::nullopt;
    Picture picture(config.input.width, config.input.height);
    config.options.flip = 1;
    config.output.colorspace = MODE_RGBA;
    // The decoder writes straight into the picture's own memory, so there is no buffer of its to
    // free.
    config.output.is_external_memory = 1;
    config.output.u.RGBA = {picture.pixels.data(), picture.width * 4, picture.pixels.size()};
    if (WebPDecode(data, bytes.size(), &config) != VP8_STATUS_OK)
        return std::nullopt;
    return picture;
}

} // namespace

std::optional<Picture> ReadPicture(std::string_view bytes) {
    if (bytes.starts_with("\x89PNG"))
        return ReadPng(bytes);
    if (bytes.starts_with("RIFF"))
        return ReadWebp(bytes);
    return std::nullopt;
}

std::optional<std::pair<int, int>> ReadPictureSize(std::string_view bytes) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    int width = 0;
    int height = 0;
    if (bytes.starts_with("\x89PNG") && png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) {
        width = int(png.width);
        height = int(png.height);
        png_image_free(&png);
    } else {
        WebPGetInfo(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size(), &width, &height);
    }
    // Where neither reader understood the bytes, both are still 0 and fail here.
    return HasGoodSize(width, height) ? std::optional(std::pair(width, height)) : std::nullopt;
}

std::string WritePng(const Picture& picture) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = png_uint_32(picture.width);
    png.height = png_uint_32(picture.height);
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST;
    std::string bytes(PNG_IMAGE_PNG_SIZE_MAX(png), '\0');
    // Goes in as the room there is, an upper bound for any content, and comes out as the bytes
    // written.
    png_alloc_size_t size = bytes.size();
    if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, picture.pixels.data(), -picture.width * 4, nullptr))
        return {};
    bytes.resize(size);
    return bytes;
}

} // namespace engine
