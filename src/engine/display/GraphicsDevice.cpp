/*
 * Drives OpenGL through one shared state that remembers what the card was last told, so that
 * repeated settings and bindings can be skipped. A frame picks a target, clears it, sets a draw
 * state, binds textures and draws; EndFrame then goes back to the screen and moves the counts to
 * where GetCounters reads them. Whatever changes the card behind this memory has to reset it, or a
 * needed call is left out.
 */
#include "engine/display/GraphicsDevice.h"

#include "engine/core/Log.h"
#include "engine/display/AtlasPage.h"
#include "engine/display/RenderTexture.h"
#include "engine/display/Shader.h"
#include "engine/display/TextureStorage.h"

#include <GLES3/gl3.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <utility>

namespace engine {

namespace {

struct State {
    bool isOpen = false;
    DrawCounters counters;
    DrawCounters lastCounters;
    RenderTexture* screen = nullptr;
    Vector2 screenSize{0, 0};
    RenderTexture* target = nullptr;         // none: the window's own area
    std::optional<RenderTexture*> lastDrawn; // in this frame
    bool hasDepth = true;                    // something there may hide what is drawn next
    bool isWhole = true;                     // the viewport, of the target
    // Empty when the card's settings are unknown: the next SetState then sends all of them.
    std::optional<DrawState> drawState;
    bool countsLayers = false;
    bool hasLayers = false; // that are counted
    std::array<GLuint, 8> boundTextures{};
    Texture white{1, 1};
    Texture nothing{1, 1};    // a render texture before its first drawing, a picture that is still being read
    bool hasPictures = false; // the first ones are waited for, so that they come together
    bool hadToWait = false;
};
State& TheState() {
    static auto* state = new State;
    return *state;
}

// Whether the picture is going to be seen in a later frame only.
bool ComesLater(const Texture& texture) {
    State& state = TheState();
    const bool isLate = !AtlasPage::Expect(&texture);
    // EndFrame turns this into hasPictures. So the first frame that meets late pictures finishes
    // each of them on the spot, and later frames put them off when they draw to the window.
    state.hadToWait |= isLate;
    // Pictures of scripts have time, and what goes to a texture may be drawn only once.
    const bool waits = !state.hasPictures || state.screen || state.target;
    if (isLate && waits)
        AtlasPage::Finish(texture);
    return isLate && !waits;
}

void Enable(GLenum ability, bool on) {
    on ? glEnable(ability) : glDisable(ability);
}

void CountUpload(size_t size) {
    ++TheState().counters.uploads;
    TheState().counters.uploadedBytes += size;
}

// While layers are counted, each of them leaves the screen that much darker.
constexpr float kLayerShade = 0.9f;

bool IsCountingHere() {
    return TheState().countsLayers && !TheState().target;
}

void SetBlend(Material::Blend blend) {
    if (IsCountingHere()) {
        glEnable(GL_BLEND);
        glBlendColor(kLayerShade, kLayerShade, kLayerShade, 1);
        glBlendFunc(GL_ZERO, GL_CONSTANT_COLOR);
        return;
    }
    // Light adds the source times what is missing to white: 0.5 over 0.5 gives 0.5 * 0.5 + 0.5 =
    // 0.75. Add and Light leave the alpha of the target as it was.
    Enable(GL_BLEND, blend != Material::Blend::Opaque);
    // Colours come out of every shader already multiplied by their alpha.
    if (blend == Material::Blend::Cover)
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    else if (blend == Material::Blend::Add)
        glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
    else if (blend == Material::Blend::Light)
        glBlendFuncSeparate(GL_ONE_MINUS_DST_COLOR, GL_ONE, GL_ZERO, GL_ONE);
}

float ReadLayers() {
    const State& state = TheState();
    Picture picture(int(state.screenSize.x), int(state.screenSize.y));
    if (state.screen)
        picture = state.screen->TakePicture();
    else
        glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    // Undoes the shading: two layers turn 255 into about 207, and log(207 / 255) / log(0.9) is
    // about 2. Red alone is enough, hence the steps of 4. Black is read as 1, since log(0) is not
    // finite; such a pixel stands for about 53 layers.
    double layers = 0;
    for (size_t i = 0; i < picture.pixels.size(); i += 4)
        layers += std::log(std::max(picture.pixels[i], uint8_t(1)) / 255.0) / std::log(double(kLayerShade));
    return float(layers * 4 / double(picture.pixels.size()));
}

void SetStencil(const DrawState& state) {
    Enable(GL_STENCIL_TEST, state.stencilReadMask || state.stencilWriteMask);
    // With a read mask, only its bits are compared: mask 3 and value 1 pass where the lowest two
    // bits are 01. Without one everything passes, and the value matters only for GL_REPLACE.
    glStencilFunc(state.stencilReadMask ? GL_EQUAL : GL_ALWAYS, state.stencilValue,
                  state.stencilReadMask ? state.stencilReadMask : 255);
    glStencilMask(state.stencilWriteMask);
    constexpr GLenum kChanges[] = {GL_KEEP, GL_REPLACE, GL_INCR, GL_DECR};
    const GLenum change = kChanges[size_t(state.stencilChange)]; // also where something hides it: that may be stencilled
    glStencilOp(GL_KEEP, change, change);
}

// Uploads colours multiplied by their alpha. A few rows at a time, so that the copy stays small.
void UploadMultiplied(const uint8_t* pixels, int stride, int left, int bottom, int width, int height) {
    constexpr int kRows = 32;
    std::vector<uint8_t> copy(size_t(width) * 4 * kRows);
    for (int y = 0; y < height; y += kRows) {
        const int rows = std::min(kRows, height - y);
        uint8_t* to = copy.data();
        for (int row = 0; row < rows; ++row, pixels += stride)
            MultiplyByAlpha(pixels, std::exchange(to, to + width * 4), size_t(width));
        glTexSubImage2D(GL_TEXTURE_2D, 0, left, bottom + y, width, rows, GL_RGBA, GL_UNSIGNED_BYTE, copy.data());
    }
}

void Upload(GLenum target, uint32_t buffer, const void* data, size_t size, bool changesOften) {
    glBindBuffer(target, buffer);
    glBufferData(target, GLsizeiptr(size), data, changesOften ? GL_STREAM_DRAW : GL_STATIC_DRAW);
    CountUpload(size);
}

} // namespace

bool GraphicsDevice::IsOpen() {
    return TheState().isOpen;
}
std::string GraphicsDevice::GetName() {
    const auto read = [](GLenum name) { return std::string(reinterpret_cast<const char*>(glGetString(name))); };
    return IsOpen() ? read(GL_VENDOR) + " " + read(GL_RENDERER) : std::string();
}

const DrawCounters& GraphicsDevice::GetCounters() {
    return TheState().lastCounters;
}

void GraphicsDevice::Open(RenderTexture* screen, Vector2 size) {
    State& state = TheState();
    state.isOpen = true;
    state.screen = screen;
    state.screenSize = size;
    state.white.SetPixel(0, 0, {1, 1, 1, 1});
    // Rows follow each other without padding: one of 3 alpha bytes would otherwise be read as 4.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    SetTarget(nullptr);
}

void GraphicsDevice::Close() {
    State& state = TheState();
    state.isOpen = false;
    // Names and settings of the old context mean nothing in the next one. If they were kept,
    // SetState and BindTexture would skip calls that the new one needs.
    state.drawState.reset();
    state.boundTextures = {};
    GpuHandle::ForgetAll();
}

void GraphicsDevice::SetScreenSize(Vector2 size) {
    TheState().screenSize = size;
}

void GraphicsDevice::EndFrame() {
    State& state = TheState();
    if (state.isOpen && state.screen && state.counters.drawCalls > 0) // many frames of scripts have no picture
        state.screen->Finish();
    if (state.isOpen)
        SetTarget(nullptr); // where the next frame is drawn
    if (state.isOpen && !state.screen) {
        static constexpr GLenum kUnseen[] = {GL_DEPTH, GL_STENCIL};
        glInvalidateFramebuffer(GL_FRAMEBUFFER, GLsizei(std::size(kUnseen)), kUnseen);
    }
    // Read while the screen is bound and before the counters move on, so that the result belongs
    // to this frame. A frame without draw calls leaves the request standing. The draw state is
    // dropped because the same one now means normal blending.
    if (state.countsLayers && state.isOpen && state.counters.drawCalls > 0) {
        state.counters.layers = ReadLayers();
        state.countsLayers = false;
        state.drawState.reset();
    }
    state.hasPictures |= state.hadToWait;
    state.lastCounters = std::exchange(state.counters, {});
    state.lastDrawn.reset();
    state.hasDepth = true;
    if (const GLenum error = state.isOpen ? glGetError() : 0)
        LogErrorOnce("The graphics card refused something: error " + std::to_string(error));
}

void GraphicsDevice::CountLayers() {
    TheState().countsLayers = true;
    TheState().hasLayers = false;
    TheState().drawState.reset();
}

bool GraphicsDevice::IsCountingLayers() {
    return TheState().countsLayers;
}

void GraphicsDevice::SetTarget(RenderTexture* target) {
    State& state = TheState();
    // While counting, equal draw states blend differently on the screen and in a texture, so the
    // remembered one can't be reused.
    if (state.countsLayers)
        state.drawState.reset();
    if (state.target && state.target != target)
        state.target->Leave();
    state.hasDepth |= state.target != target;
    state.target = target;
    RenderTexture* texture = target ? target : state.screen;
    if (texture)
        texture->Begin();
    else
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    const Vector2 size = texture ? Vector2(texture->GetWidth(), texture->GetHeight()) : state.screenSize;
    SetViewport({0, 0, size.x, size.y});
    // Has to follow SetViewport, which sets it to false.
    state.isWhole = true;
}

void GraphicsDevice::SetViewport(const Rect& area) {
    TheState().isWhole = false;
    // Edges are rounded rather than sizes, so that neighbours meet: an area from 10.4 to 20.7
    // covers 10 to 21, and one that begins at 20.7 starts at 21.
    const auto x = GLint(std::lround(area.x)), y = GLint(std::lround(area.y));
    const auto width = GLsizei(std::lround(area.Right())) - x, height = GLsizei(std::lround(area.Top())) - y;
    glViewport(x, y, std::max(width, 0), std::max(height, 0));
    // glClear heeds the scissor but not the viewport.
    glEnable(GL_SCISSOR_TEST);
    glScissor(x, y, std::max(width, 0), std::max(height, 0));
}

// Screen, texture, screen makes three passes. The first drawing of a frame counts too, as
// lastDrawn is empty then.
void GraphicsDevice::CountPass() {
    State& state = TheState();
    if (state.lastDrawn != state.target)
        ++state.counters.passes;
    state.lastDrawn = state.target;
}

void GraphicsDevice::Clear(const Colour* colour, bool depth) {
    State& state = TheState();
    // Nothing was written to depth or stencil since the last full clear, so there is nothing to
    // do.
    if (!colour && !state.hasDepth)
        return;
    CountPass();
    // glClear obeys the masks for colour, depth and stencil, so all are opened first. This can set
    // hasDepth, which is why that is worked out again at the end.
    SetState({.writesDepth = true, .stencilWriteMask = 255});
    static constexpr Colour kNoLayers;
    // Only the first clear of the screen gives the count its starting colour. Later ones leave
    // colour alone, or they would wipe out layers already counted.
    if (IsCountingHere() && colour)
        colour = std::exchange(state.hasLayers, true) ? nullptr : &kNoLayers;
    if (colour)
        glClearColor(colour->r * colour->a, colour->g * colour->a, colour->b * colour->a, colour->a);
    glClear((colour ? GL_COLOR_BUFFER_BIT : 0) | (depth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0));
    state.hasDepth = !depth || !state.isWhole;
}

void GraphicsDevice::SetState(const DrawState& wanted) {
    std::optional<DrawState>& current = TheState().drawState;
    if (current == wanted)
        return;
    SetBlend(wanted.blend);
    SetStencil(wanted);
    // OpenGL writes no depth while the test is off, so writing alone turns it on too, with a
    // comparison that lets everything pass.
    Enable(GL_DEPTH_TEST, wanted.usesDepth || wanted.writesDepth);
    glDepthFunc(wanted.usesDepth ? GL_LEQUAL : GL_ALWAYS);
    glDepthMask(wanted.writesDepth);
    // While counting, shapes that write no colour still darken the screen, as the card works on
    // them too. Those that only fill depth don't.
    const bool onlyHides = wanted.writesDepth && !wanted.writesColour;
    const bool writesColour = wanted.writesColour || (IsCountingHere() && !onlyHides);
    glColorMask(writesColour, writesColour, writesColour, writesColour);
    Enable(GL_CULL_FACE, !wanted.isTwoSided);
    current = wanted;
    TheState().hasDepth |= wanted.writesDepth || wanted.stencilWriteMask;
}

void GraphicsDevice::BindTexture(int unit, const Texture* texture) {
    State& state = TheState();
    if (!texture)
        texture = &state.white;
    else if (ComesLater(*texture) || (!texture->m_handle && texture->GetPixels().empty()))
        texture = &state.nothing;
    const bool isNew = !texture->m_handle;
    // m_changed holds left, bottom, right and top; right beyond left means that something waits
    // for upload. Even a texture that is already bound goes on then.
    const bool hasChanged = texture->m_changed[2] > texture->m_changed[0];
    if (!isNew && !hasChanged && state.boundTextures[size_t(unit)] == texture->m_handle.Get())
        return;
    const uint32_t name = texture->m_handle.Make();
    if (isNew) // cards give it the name of a texture that is gone, and bound nowhere any more
        std::replace(state.boundTextures.begin(), state.boundTextures.end(), name, 0u);
    state.boundTextures[size_t(unit)] = name;
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_2D, name);
    if (isNew || hasChanged)
        Upload(*texture, isNew);
}

void GraphicsDevice::ForgetBoundTextures() {
    TheState().boundTextures = {};
}

void GraphicsDevice::Upload(const Texture& texture, bool isNew) {
    const std::vector<uint8_t>& pixels = texture.GetPixels();
    const bool isAlpha = texture.m_format == Texture::Format::Alpha8;
    const int left = isNew ? 0 : texture.m_changed[0], bottom = isNew ? 0 : texture.m_changed[1];
    const int width = isNew ? texture.m_width : texture.m_changed[2] - left;
    const int height = isNew ? texture.m_height : texture.m_changed[3] - bottom;
    if (isNew)
        MakeTextureStorage(texture);
    const int stride = texture.m_width * texture.GetBytesPerPixel();
    // A change of {2, 3, 6, 5} in an RGBA picture 16 wide is 4 by 2 pixels and begins at byte 3 *
    // 64 + 2 * 4 = 200.
    const uint8_t* const first = &pixels[size_t(bottom) * size_t(stride) + size_t(left * texture.GetBytesPerPixel())];
    if (isAlpha || !texture.hasOpacity) {
        // Lets OpenGL step over the rest of each row without a copy. It has to go back to 0, since
        // UploadMultiplied sends packed rows.
        glPixelStorei(GL_UNPACK_ROW_LENGTH, texture.m_width);
        glTexSubImage2D(GL_TEXTURE_2D, 0, left, bottom, width, height, isAlpha ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, first);
        glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    } else {
        UploadMultiplied(first, stride, left, bottom, width, height);
    }
    if (texture.hasMipmaps)
        glGenerateMipmap(GL_TEXTURE_2D);
    CountUpload(size_t(width) * size_t(height) * size_t(texture.GetBytesPerPixel()));
    std::fill(std::begin(texture.m_changed), std::end(texture.m_changed), 0);
    texture.FreePixels();
}

void GraphicsDevice::UploadVertices(uint32_t buffer, const void* data, size_t size, bool changesOften) {
    engine::Upload(GL_ARRAY_BUFFER, buffer, data, size, changesOften);
}
// This binding belongs to the vertex array in use, so the caller binds the right one first.
void GraphicsDevice::UploadIndices(uint32_t buffer, const void* data, size_t size, bool changesOften) {
    engine::Upload(GL_ELEMENT_ARRAY_BUFFER, buffer, data, size, changesOften);
}

void GraphicsDevice::DrawTriangles(size_t firstIndex, size_t count) {
    State& state = TheState();
    CountPass();
    ++state.counters.drawCalls;
    state.counters.vertices += uint32_t(count);
    glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, reinterpret_cast<const void*>(firstIndex * sizeof(uint32_t)));
}

// Corners 0, 1 and 2 get v_place (0,0), (2,0) and (0,2), which puts them at (-1,-1), (3,-1) and
// (-1,3). The target lies inside, and v_place runs from 0 to 1 across it.
void GraphicsDevice::DrawOver(const Texture& picture) {
    // One triangle, twice as large as the target.
    static constexpr std::string_view kVertex = R"(
out vec2 v_place;
void main() {
    v_place = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(v_place * 2.0 - 1.0, 0.0, 1.0);
})";
    static constexpr std::string_view kFragment = R"(
uniform sampler2D u_textures[1];
in vec2 v_place;
out vec4 colour;
void main() {
    colour = vec4(texture(u_textures[0], v_place).rgb, 1.0);
})";
    static auto* const shader = new Shader(kVertex, kFragment);
    static auto* const noVertices = new GpuHandle(GpuHandle::Kind::VertexArray);
    if (!shader->Use())
        return;
    // The shader makes the corners from gl_VertexID, so the vertex array stays empty. Its name is
    // asked for at each drawing because closing the window takes it away.
    glBindVertexArray(noVertices->Make());
    SetState({});
    BindTexture(0, &picture);
    CountPass();
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++TheState().counters.drawCalls;
}

} // namespace engine
