// The one way to the graphics card for the files of this folder: targets, textures, blending, draw calls, and their counts.
#pragma once
#include "engine/display/Material.h"

#include <cstddef>
#include <cstdint>
#include <string>

namespace engine {

class RenderTexture;
class Texture;

// What drawing a frame took.
struct DrawCounters {
    uint32_t drawCalls = 0;
    uint32_t vertices = 0; // as many as the card had to work on: three a triangle
    uint32_t passes = 0;   // changes between screen and textures: phones move whole pictures for each
    uint32_t uploads = 0;  // of vertices and pixels
    size_t uploadedBytes = 0;
    float layers = 0; // how often each pixel of the screen was drawn, on average; only where CountLayers asked
};

// How triangles change what has been drawn before.
struct DrawState {
    enum class StencilChange : uint8_t { None, Set, Increase, Decrease };

    Material::Blend blend = Material::Blend::Opaque;
    bool usesDepth = false; // hidden by what lies in front
    bool writesDepth = false;
    bool writesColour = true;
    bool isTwoSided = true;
    StencilChange stencilChange = StencilChange::None;
    uint8_t stencilValue = 0;
    uint8_t stencilReadMask = 0; // 0: no test
    uint8_t stencilWriteMask = 0;

    bool operator==(const DrawState&) const = default;
};

// Everything here needs a window, except for the questions.
class GraphicsDevice {
public:
    static bool IsOpen();
    static const DrawCounters& GetCounters(); // of the last whole frame
    static std::string GetName();             // the card's, with its maker's; empty without a window

    // For the window, which owns the card's context. The screen is a render texture when nobody looks at it.
    static void Open(RenderTexture* screen, Vector2 size);
    static void Close();
    static void SetScreenSize(Vector2 size);
    static void EndFrame();
    // In the frame that is drawn next, which has no picture worth seeing. What cameras draw into textures counts as one layer.
    static void CountLayers();
    static bool IsCountingLayers();

    // None: the screen. Its whole area becomes the viewport. A texture that is left keeps its picture, but neither samples nor
    // depth: whoever draws to it next clears it first.
    static void SetTarget(RenderTexture* target);
    // In pixels, from the lower left. Clearing touches only this part.
    static void SetViewport(const Rect& area);
    static void Clear(const Colour* colour, bool depth);
    static void SetState(const DrawState& state);
    // Uploads what has changed. None: white.
    static void BindTexture(int unit, const Texture* texture);
    // After another one bound textures by itself.
    static void ForgetBoundTextures();

    static void UploadVertices(uint32_t buffer, const void* data, size_t size, bool changesOften);
    static void UploadIndices(uint32_t buffer, const void* data, size_t size, bool changesOften);
    // Of the vertex array in use; indices have 4 bytes.
    static void DrawTriangles(size_t firstIndex, size_t count);
    // Stretches a solid picture over the whole target.
    static void DrawOver(const Texture& picture);

private:
    static void CountPass();
    static void Upload(const Texture& texture, bool isNew);
};

} // namespace engine
