/*
 * Manages a texture and the framebuffers for drawing into it, all made at the first Begin that
 * finds the device open. Drawing goes straight into the texture where it can, with samples kept in
 * tiles or none at all; otherwise it goes into multisampled renderbuffers, which Finish copies to
 * the texture through m_result. A filled m_colours marks that second way. Begin comes first, and
 * Leave must follow while the target is still bound.
 */
#include "engine/display/RenderTexture.h"

#include "engine/core/Log.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/RenderQuality.h"

#include <GLES3/gl3.h>
// Extensions of the second version count for the third one too.
#include <GLES2/gl2ext.h>
#include <SDL.h>
#include <algorithm>

namespace engine {

namespace {

// 0 for hard edges.
int GetSampleCount() {
    GLint most = 0;
    // GL lists the counts from the highest down, so asking for one gives the most.
    glGetInternalformativ(GL_RENDERBUFFER, GL_RGBA8, GL_SAMPLES, 1, &most);
    const int count = std::min(most, RenderQuality::GetSampleCount());
    // One sample smooths nothing, so it becomes 0 and takes the plain path in AttachPicture.
    return count > 1 ? count : 0;
}

void MakeStorage(GpuHandle& renderbuffer, GLenum format, int width, int height) {
    glBindRenderbuffer(GL_RENDERBUFFER, renderbuffer.Make());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, GetSampleCount(), format, width, height);
}

// Cards that draw tile by tile keep samples to themselves, and only the finished picture takes memory.
struct SamplesInTiles {
    PFNGLFRAMEBUFFERTEXTURE2DMULTISAMPLEEXTPROC attach = nullptr;
    PFNGLRENDERBUFFERSTORAGEMULTISAMPLEEXTPROC makeStorage = nullptr;

    // None where the card can't.
    static const SamplesInTiles* Find() {
        // Looked up once, at the first call, which needs a current GL context.
        static const SamplesInTiles found = Load();
        return found.attach && found.makeStorage ? &found : nullptr;
    }
    static SamplesInTiles Load() {
        if (!SDL_GL_ExtensionSupported("GL_EXT_multisampled_render_to_texture"))
            return {};
        return {reinterpret_cast<PFNGLFRAMEBUFFERTEXTURE2DMULTISAMPLEEXTPROC>(
                    SDL_GL_GetProcAddress("glFramebufferTexture2DMultisampleEXT")),
                reinterpret_cast<PFNGLRENDERBUFFERSTORAGEMULTISAMPLEEXTPROC>(
                    SDL_GL_GetProcAddress("glRenderbufferStorageMultisampleEXT"))};
    }
};

// Undoes colours multiplied by alpha, as a Picture wants them. A channel of 64 at alpha 128 gives
// (64 * 255 + 64) / 128 = 128; adding half of alpha rounds to nearest. Alpha 0 can't be divided
// by, and 255 changes nothing. The limit catches channels brighter than their alpha.
void DivideByAlpha(Picture& picture) {
    for (size_t i = 0; i < picture.pixels.size(); i += 4) {
        uint8_t* pixel = &picture.pixels[i];
        if (pixel[3] == 0 || pixel[3] == 255)
            continue;
        for (int channel = 0; channel < 3; ++channel)
            pixel[channel] = uint8_t(std::min(255, (pixel[channel] * 255 + pixel[3] / 2) / pixel[3]));
    }
}

} // namespace

RenderTexture::RenderTexture(int width, int height) : Texture(width, height, PixelReader()) {}

void RenderTexture::SetSize(int width, int height) {
    // The storage from glTexStorage2D can't change its size, so the next Begin has to make a new
    // texture.
    Release();
    m_width = std::max(width, 1);
    m_height = std::max(height, 1);
}

bool RenderTexture::IsCreated() const {
    // Without a device there is never an m_result, and having begun is enough.
    return m_isCreated && (m_result || !GraphicsDevice::IsOpen());
}

void RenderTexture::Release() {
    m_isCreated = false;
    KeepOnlyPicture();
    m_result.Release();
    m_handle.Release();
}

void RenderTexture::KeepOnlyPicture() {
    for (GpuHandle* handle : {&m_framebuffer, &m_colours, &m_depth})
        handle->Release();
}

void RenderTexture::CreatePicture() {
    glBindTexture(GL_TEXTURE_2D, m_handle.Make());
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, m_width, m_height);
    // There is one mip level only, while GL's default filter blends between several.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glBindFramebuffer(GL_FRAMEBUFFER, m_result.Make());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_handle.Get(), 0);
    // The texture was bound above by GL directly, not through GraphicsDevice.
    GraphicsDevice::ForgetBoundTextures();
}

bool RenderTexture::AttachDepth() {
    // Colour and depth must have the same number of samples, or the framebuffer is incomplete; so
    // each way makes its own depth storage before this.
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, m_depth.Get());
    return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

bool RenderTexture::AttachPicture() {
    const int samples = GetSampleCount();
    const SamplesInTiles* const tiles = SamplesInTiles::Find();
    if (samples == 0) {
        MakeStorage(m_depth, GL_DEPTH24_STENCIL8, m_width, m_height);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_handle.Get(), 0);
    } else if (tiles) {
        glBindRenderbuffer(GL_RENDERBUFFER, m_depth.Make());
        tiles->makeStorage(GL_RENDERBUFFER, samples, GL_DEPTH24_STENCIL8, m_width, m_height);
        tiles->attach(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_handle.Get(), 0, samples);
    } else {
        return false;
    }
    return AttachDepth();
}

bool RenderTexture::AttachSamples() {
    MakeStorage(m_colours, GL_RGBA8, m_width, m_height);
    MakeStorage(m_depth, GL_DEPTH24_STENCIL8, m_width, m_height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, m_colours.Get());
    return AttachDepth();
}

void RenderTexture::CreateFramebuffer() {
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer.Make());
    // The second way is tried only when the first fails, and it replaces both attachments. Success
    // with the first leaves m_colours empty.
    if (!AttachPicture() && !AttachSamples())
        LogErrorOnce("The graphics card can't draw into textures of this kind");
}

void RenderTexture::Begin() {
    ++m_updateCount;
    m_isCreated = true;
    if (!GraphicsDevice::IsOpen())
        return;
    // Comes before the framebuffer, which attaches this texture. After KeepOnlyPicture the picture
    // is still there and only the framebuffer is made again.
    if (!m_result)
        CreatePicture();
    if (!m_framebuffer)
        CreateFramebuffer();
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer.Get());
}

void RenderTexture::Finish() {
    if (!m_colours) // it was drawn to directly
        return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_framebuffer.Get());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_result.Get());
    glDisable(GL_SCISSOR_TEST); // the last camera may have drawn to a part only
    // Merges the samples into single pixels. GL demands equal areas and formats for that, here
    // RGBA8 on both sides.
    glBlitFramebuffer(0, 0, m_width, m_height, 0, 0, m_width, m_height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void RenderTexture::Leave() {
    static constexpr GLenum kDepth = GL_DEPTH_STENCIL_ATTACHMENT, kColours = GL_COLOR_ATTACHMENT0;
    if (!m_framebuffer)
        return;
    // Before anything else is bound: that is when cards store what they have drawn.
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &kDepth);
    Finish();
    // Finish has left m_framebuffer bound for reading only, hence the other target.
    if (m_colours)
        glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 1, &kColours);
}

Picture RenderTexture::TakePicture() {
    Picture picture(m_width, m_height);
    if (!m_result)
        return picture;
    // Samples can't be read directly, so this reads the finished texture. GL gives the bottom row
    // first, just as a Picture keeps it.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_result.Get());
    glReadPixels(0, 0, m_width, m_height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    // Replaces the read binding made above.
    GraphicsDevice::SetTarget(nullptr);
    DivideByAlpha(picture);
    return picture;
}

} // namespace engine
