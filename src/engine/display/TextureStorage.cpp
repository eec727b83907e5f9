/*
 * Sets up the storage and sampling of the bound texture and multiplies colours by their alpha
 * before they are uploaded.
 */
#include "engine/display/TextureStorage.h"

#include "engine/display/Texture.h"

#include <GLES3/gl3.h>
#include <algorithm>
#include <cmath>

// Needs the types of the others.
#include <GLES2/gl2ext.h>

namespace engine {

namespace {

// 1 for cards that can't.
float AskForMostAnisotropy() {
    float most = 1;
    glGetFloatv(GL_MAX_TEXTURE_MAX_ANISOTROPY_EXT, &most);
    // Takes away the error that a card without this extension raises, so that later checks don't
    // find it; `most` then stays 1.
    glGetError();
    return most;
}

} // namespace

void MakeTextureStorage(const Texture& texture, int divisor) {
    const int width = texture.GetWidth() / divisor, height = texture.GetHeight() / divisor;
    const bool isAlpha = texture.GetFormat() == Texture::Format::Alpha8;
    // One level for each halving down to a single pixel: 1024 x 512 has 1 + 10 = 11.
    const int levels = texture.hasMipmaps ? 1 + int(std::log2(std::max(width, height))) : 1;
    glTexStorage2D(GL_TEXTURE_2D, levels, isAlpha ? GL_R8 : GL_RGBA8, width, height);
    const GLint wrap = texture.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, texture.hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    // Frames whose middle is pressed together stay sharp across it.
    static const float most = AskForMostAnisotropy();
    if (texture.hasMipmaps && most > 1)
        glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, std::min(most, 8.f));
    // The single channel is stored as red. Read as green, blue and alpha too, it looks like white
    // already multiplied by that alpha.
    if (isAlpha)
        for (const GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
}

void MultiplyByAlpha(const uint8_t* from, uint8_t* to, size_t pixelCount) {
    for (const uint8_t* const end = from + pixelCount * 4; from != end; from += 4, to += 4) {
        // Read before anything is written, as both pointers may be the same. Adding 127 rounds:
        // 200 at alpha 128 gives 25727 / 255 = 100.
        const uint32_t alpha = from[3];
        for (int channel = 0; channel < 3; ++channel)
            to[channel] = uint8_t((from[channel] * alpha + 127) / 255);
        to[3] = uint8_t(alpha);
    }
}

} // namespace engine
