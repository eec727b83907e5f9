// Textures that cameras draw into.
#pragma once
#include "engine/display/GpuHandle.h"
#include "engine/display/Picture.h"
#include "engine/display/Texture.h"

namespace engine {

// With depth, and smooth edges where the device can. Its pixels are on the graphics card only. Scene data names one by any
// texture name that begins with "render/", for the camera and for the images that show it.
class RenderTexture final : public Texture {
public:
    RenderTexture(int width, int height);

    // Its contents are gone then.
    void SetSize(int width, int height);
    // False before the first drawing, after Release, and when the device took the contents away.
    bool IsCreated() const;
    void Release();
    // Goes up by one with every drawing, also without a window.
    uint32_t GetUpdateCount() const { return m_updateCount; }
    // Gives back what only drawing needs: several times as much memory as the picture. The next drawing makes it anew.
    void KeepOnlyPicture();
    // A copy of what it shows; transparent when there is nothing.
    Picture TakePicture();

    // For the renderer: a drawing begins, a drawing is complete, nothing will be added to the one that began last.
    void Begin();
    void Finish();
    void Leave();

private:
    void CreatePicture();
    void CreateFramebuffer();
    // False where the card can't draw like that: into the picture itself, which takes least, or beside it.
    bool AttachPicture();
    bool AttachSamples();
    bool AttachDepth();

    GpuHandle m_framebuffer{GpuHandle::Kind::Framebuffer};
    GpuHandle m_colours{GpuHandle::Kind::Renderbuffer};
    GpuHandle m_depth{GpuHandle::Kind::Renderbuffer};
    GpuHandle m_result{GpuHandle::Kind::Framebuffer}; // on the texture itself
    uint32_t m_updateCount = 0;
    bool m_isCreated = false;
};

} // namespace engine
