/*
 * Joins the meshes of a frame into one vertex and one index buffer and draws them in runs that
 * share a state. Begin starts a frame; then come Add, SetClip and pairs of BeginMask and EndMask,
 * in the order in which things cover each other; Draw ends it. Refresh keeps world-space vertices
 * in each item, FindBatch picks the run, and Append puts the item in the buffers. These keep their
 * contents between frames, so an item that neither changed nor moved within them isn't copied, and
 * without such copies nothing is uploaded.
 */
#include "engine/display/Batcher.h"

#include "engine/display/AtlasPage.h"
#include "engine/display/Shader.h"
#include "engine/display/VertexLayout.h"

#include <GLES3/gl3.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>

namespace engine {

namespace {

constexpr uint8_t kShapeBit = 128; // of the stencil; the others count masks

// With a depth step, each vertex lies a little nearer than the one before it in the buffer, so
// later meshes pass the depth test over earlier ones. Clip numbers start at 1, and 0 means none:
// number 2 reads u_clips[3] to [5]. The max keeps the unsigned index from wrapping around for 0.
constexpr std::string_view kVertexShader = R"(
layout(location = 0) in vec3 a_position;
layout(location = 1) in vec2 a_uv;
layout(location = 2) in vec4 a_colour;
layout(location = 3) in vec4 a_outline;
layout(location = 4) in vec2 a_edge;
layout(location = 5) in uvec4 a_detail; // texture, greyscale, additive, clip
uniform mat4 u_matrix;
uniform float u_depthStep;
uniform vec4 u_clips[24]; // three for each: corners, then middle, inverse roundness and straight part of the round one
out vec2 v_uv;
out vec4 v_colour;
out vec4 v_outline;
out vec4 v_inside;
out vec2 v_inRound; // from its middle, in lengths of its roundness
flat out vec2 v_straight;
flat out vec2 v_edge;
flat out uint v_texture;
flat out vec2 v_effects;

void main() {
    gl_Position = u_matrix * vec4(a_position, 1);
    if (u_depthStep > 0.0)
        gl_Position.z = max(1.0 - float(gl_VertexID + 1) * u_depthStep, -1.0);
    v_uv = a_uv;
    v_colour = vec4(a_colour.rgb * a_colour.a, a_colour.a);
    v_outline = vec4(a_outline.rgb * a_outline.a, a_outline.a);
    v_edge = a_edge;
    v_texture = a_detail.x;
    v_effects = vec2(a_detail.yz) / 255.0;
    uint clip = max(a_detail.w, 1u) * 3u - 3u;
    vec4 area = u_clips[clip], curve = u_clips[clip + 1u];
    v_inside = a_detail.w == 0u ? vec4(1) : vec4(a_position.xy - area.xy, area.zw - a_position.xy);
    v_inRound = a_detail.w == 0u ? vec2(0) : (a_position.xy - curve.xy) * curve.zw;
    v_straight = u_clips[clip + 2u].xy;
}
)";

// All colours are multiplied by their alpha.
constexpr std::string_view kFragmentShader = R"(
#if defined(TEXTURES_8)
#define TEXTURES 8
#elif defined(TEXTURES_4)
#define TEXTURES 4
#elif defined(TEXTURES_2)
#define TEXTURES 2
#else
#define TEXTURES 1
#endif
uniform mediump sampler2D u_textures[TEXTURES];
in vec2 v_uv;
in vec4 v_colour;
in vec4 v_outline;
in vec4 v_inside;
in vec2 v_inRound;
flat in vec2 v_straight;
flat in vec2 v_edge;
flat in uint v_texture;
flat in vec2 v_effects;
out vec4 o_colour;

vec4 Read() {
#if TEXTURES >= 2
    if (v_texture == 1u) return texture(u_textures[1], v_uv);
#endif
#if TEXTURES >= 4
    if (v_texture == 2u) return texture(u_textures[2], v_uv);
    if (v_texture == 3u) return texture(u_textures[3], v_uv);
#endif
#if TEXTURES >= 8
    if (v_texture == 4u) return texture(u_textures[4], v_uv);
    if (v_texture == 5u) return texture(u_textures[5], v_uv);
    if (v_texture == 6u) return texture(u_textures[6], v_uv);
    if (v_texture == 7u) return texture(u_textures[7], v_uv);
#endif
    return texture(u_textures[0], v_uv);
}

void main() {
    vec4 read = Read();
    vec4 colour = read * v_colour;
    float blur = max(fwidth(read.a), 0.002);
    if (v_edge.x > 0.0) {
        vec2 cover = clamp((read.a - v_edge) / blur + 0.5, 0.0, 1.0); // of the glyph, of its outline
        colour = mix(v_outline * cover.y, v_colour, cover.x);
    }
    vec2 inside = min(v_inside.xy, v_inside.zw);
    colour *= step(0.0, min(inside.x, inside.y));
    vec2 inCorner = max(abs(v_inRound) - v_straight, 0.0);
    float toEdge = 1.0 - dot(inCorner, inCorner);
    colour *= clamp(toEdge / max(fwidth(toEdge), 0.0001) + 0.5, 0.0, 1.0);
#ifdef SHAPE
    if (colour.a < 0.5) discard;
#endif
    colour.rgb = mix(colour.rgb, vec3(dot(colour.rgb, vec3(0.3, 0.59, 0.11))), v_effects.x);
    o_colour = vec4(colour.rgb, colour.a * (1.0 - v_effects.y));
}
)";

// Fewer textures, less work for each pixel.
Shader& GetShader(uint8_t textureCount, bool isShape) {
    static auto* shaders = new std::array<Shader, 8>{{
        {kVertexShader, kFragmentShader},
        {kVertexShader, kFragmentShader, "TEXTURES_2"},
        {kVertexShader, kFragmentShader, "TEXTURES_4"},
        {kVertexShader, kFragmentShader, "TEXTURES_8"},
        {kVertexShader, kFragmentShader, "SHAPE"},
        {kVertexShader, kFragmentShader, "SHAPE TEXTURES_2"},
        {kVertexShader, kFragmentShader, "SHAPE TEXTURES_4"},
        {kVertexShader, kFragmentShader, "SHAPE TEXTURES_8"},
    }};
    // Rounds up to the next variant: 3 textures take the shader for 4, and 5 take the one for 8.
    // Shapes have the second half of the array, so a shape with 2 textures is number 5.
    const size_t size = textureCount <= 1 ? 0 : textureCount == 2 ? 1 : textureCount <= 4 ? 2 : 3;
    return (*shaders)[size + (isShape ? 4 : 0)];
}

uint32_t Multiply(uint32_t colour, const uint32_t (&tint)[4]) {
    uint32_t result = 0;
    for (int channel = 0; channel < 4; ++channel) {
        // Each channel is a byte, with 255 as 1. 200 tinted by 128 gives 25600, and (25600 + 127)
        // / 255 is 100.
        const uint32_t value = (colour >> (channel * 8) & 255) * tint[channel];
        result |= (value + 127) / 255 << (channel * 8);
    }
    return result;
}

bool Overlaps(const Rect& a, const Rect& b) {
    // Rectangles that only touch count as overlapping, so nothing at the very edge is lost.
    return a.x <= b.Right() && b.x <= a.Right() && a.y <= b.Top() && b.y <= a.Top();
}

} // namespace

void Batcher::Begin(const Matrix4& view, const Rect& visible, bool isFlat) {
    // Shared by all batchers, so no two of them have the same frame number. An item that was last
    // in another batcher can't seem to lie in this one's buffers.
    static uint32_t frames = 0;
    m_previousFrame = m_frame;
    m_frame = ++frames;
    m_view = view;
    m_visible = visible;
    m_isFlat = isFlat;
    m_solidParts.Clear();
    m_isClipped = false;
    m_maskDepth = 0;
    m_openMasks.clear();
    m_batches.clear();
    // Only the counts go back to 0. The contents of m_vertices and m_indices must stay, as Append
    // leaves unchanged items where the previous frame put them.
    m_vertexCount = 0;
    m_indexCount = 0;
}

void Batcher::SetClip(const Clip* clip) {
    // Without a clip, m_clip keeps its old value, so it means something only while m_isClipped is
    // set.
    m_isClipped = clip;
    if (clip)
        m_clip = *clip;
}

bool Batcher::CanBeSeen(BatchItem& item, const CanvasMesh& mesh, const Matrix4& world) const {
    // The box is in the mesh's own space and is measured again only when the mesh changes, not
    // when it moves. It has a version of its own because Refresh doesn't run for items that can't
    // be seen.
    if (item.m_boxVersion != mesh.GetVersion()) {
        item.m_boxVersion = mesh.GetVersion();
        item.m_low = item.m_high = mesh.GetVertices().front().position;
        for (const CanvasVertex& vertex : mesh.GetVertices()) {
            item.m_low = glm::min(item.m_low, vertex.position);
            item.m_high = glm::max(item.m_high, vertex.position);
        }
    }
    const Vector2 middle = world * Vector4((item.m_low + item.m_high) * 0.5f, 1);
    const Vector3 half = (item.m_high - item.m_low) * 0.5f;
    // Half the size of the upright box around the turned one: each axis adds the absolute value of
    // its share. A half size of 50 x 10, turned by 90 degrees, reaches 10 x 50.
    const Vector2 reach =
        glm::abs(Vector2(world[0])) * half.x + glm::abs(Vector2(world[1])) * half.y + glm::abs(Vector2(world[2])) * half.z;
    const Rect bounds{middle.x - reach.x, middle.y - reach.y, reach.x * 2, reach.y * 2};
    return Overlaps(bounds, m_visible) && (!m_isClipped || Overlaps(bounds, m_clip.area));
}

// True if the item's vertices were made anew, which tells Append that the copy in the buffers is
// out of date. The four detail bytes are left alone here; SetDetail looks after them.
bool Batcher::Refresh(BatchItem& item, const CanvasMesh& mesh, const Matrix4& world, const Colour& tint) {
    if (item.m_version == mesh.GetVersion() && item.m_world == world && item.m_tint == tint)
        return false;
    item.m_version = mesh.GetVersion();
    item.m_world = world;
    item.m_tint = tint;
    const std::vector<CanvasVertex>& vertices = mesh.GetVertices();
    item.m_vertices.resize(vertices.size());

    // Rounds to the nearest byte: 0.5 becomes 128.
    constexpr auto byte = [](float value) { return uint32_t(Clamp01(value) * 255 + 0.5f); };
    const uint32_t factors[4] = {byte(tint.r), byte(tint.g), byte(tint.b), byte(tint.a)};
    const bool isTinted = !(tint == Colour());
    for (size_t i = 0; i < vertices.size(); ++i) {
        const CanvasVertex& from = vertices[i];
        BatchItem::Vertex& to = item.m_vertices[i];
        const Vector3& p = from.position;
        // Only the first three rows of the matrix are used, so world must not have a perspective.
        to.position = Vector3(world[0]) * p.x + Vector3(world[1]) * p.y + Vector3(world[2]) * p.z + Vector3(world[3]);
        to.uv = from.uv;
        to.colour = isTinted ? Multiply(from.colour, factors) : from.colour;
        to.outlineColour = isTinted ? Multiply(from.outlineColour, factors) : from.outlineColour;
        to.edge[0] = uint16_t(Clamp01(from.edge.x) * 65535);
        to.edge[1] = uint16_t(Clamp01(from.edge.y) * 65535);
    }
    return true;
}

DrawState Batcher::MakeState(Material::Stencil stencil) const {
    DrawState state{.blend = Material::Blend::Cover, .usesDepth = m_isFlat};
    // The low 7 bits hold how many masks a pixel must be within. Without masks the read mask is 0,
    // so there is nothing to compare. Inside two masks, a material of the kind Inside asks for 2 +
    // 128 = 130 with all bits read.
    state.stencilValue = m_maskDepth;
    state.stencilReadMask = m_maskDepth ? uint8_t(~kShapeBit) : 0;
    if (stencil == Material::Stencil::Inside) {
        state.stencilValue |= kShapeBit;
        state.stencilReadMask |= kShapeBit;
    } else if (stencil != Material::Stencil::None) {
        // Both a shape and a floor mark their pixels with the top bit, for things that are drawn
        // Inside later. The write mask protects the count of masks in the other bits.
        state.stencilValue |= kShapeBit;
        state.stencilChange = DrawState::StencilChange::Set;
        state.stencilWriteMask = kShapeBit;
        if (stencil == Material::Stencil::Shape)
            state.writesColour = state.usesDepth = false;
    }
    return state;
}

void Batcher::Add(BatchItem& item, const CanvasMesh& mesh, const Matrix4& world, const Colour& tint, const Material* material) {
    if (mesh.GetIndices().empty() || tint.a <= 0 || !CanBeSeen(item, mesh, world))
        return;
    const bool hasChanged = Refresh(item, mesh, world, tint);
    // A mask or a round clip may cut away pixels that the mesh's solid part claims to fill. A
    // plain rectangular clip is fine, as AddSolidPart cuts the part to it.
    const bool isWhole = !m_maskDepth && (!m_isClipped || m_clip.round.width <= 0);
    const bool isPlain = !material || material->stencil == Material::Stencil::Floor;
    // Before Append, while m_vertexCount is still the number of the first vertex that this item is
    // going to have. The depth of the part follows from it.
    if (m_isFlat && isPlain && isWhole && tint.a >= 1)
        AddSolidPart(mesh, world, m_vertexCount);
    Append(item, mesh, MakeState(material ? material->stencil : Material::Stencil::None), material, hasChanged);
}

void Batcher::AddSolidPart(const CanvasMesh& mesh, const Matrix4& world, uint32_t firstVertex) {
    constexpr float kSmallest = 48; // pixels each way: less isn't worth it
    const Rect& part = mesh.GetSolid();
    // Only moved and scaled, not turned, tilted or mirrored, so that two corners are enough to
    // describe the part on the canvas.
    const bool isUpright =
        world[0].x > 0 && world[1].y > 0 && world[0].y == 0 && world[1].x == 0 && world[0].z == 0 && world[1].z == 0;
    if (part.width <= 0 || !isUpright)
        return;
    const Vector2 low = world * Vector4(part.x, part.y, 0, 1), high = world * Vector4(part.Right(), part.Top(), 0, 1);
    const Rect seen = m_isClipped ? m_clip.area : m_visible;
    // Rounded inwards, so that the part has no pixel that is only partly covered. From 10.3 to
    // 99.8 it runs from 11 to 99 and is 88 wide.
    const float left = std::max(std::ceil(low.x), seen.x), bottom = std::max(std::ceil(low.y), seen.y);
    const Rect area{left, bottom, std::min(std::floor(high.x), seen.Right()) - left,
                    std::min(std::floor(high.y), seen.Top()) - bottom};
    // This also refuses a part that lies outside of what is seen, as its width or height comes out
    // negative.
    if (area.width >= kSmallest && area.height >= kSmallest)
        m_solidParts.Add(area, firstVertex, mesh.GetSections().front().texture);
}

void Batcher::BeginMask(BatchItem& item, const CanvasMesh& mesh, const Matrix4& world) {
    // Made before the depth goes up, so it compares with the mask around this one. Within one
    // mask, only pixels that have 1 are raised to 2, and what follows asks for 2: masks can only
    // narrow each other. CanBeSeen isn't asked, since a mask that is out of sight still has to
    // hide its contents.
    DrawState state = MakeState(Material::Stencil::None);
    state.stencilChange = DrawState::StencilChange::Increase;
    state.stencilWriteMask = uint8_t(~kShapeBit);
    state.writesColour = state.usesDepth = false;
    ++m_maskDepth;
    const bool hasChanged = Refresh(item, mesh, world, {});
    const size_t batchCount = m_batches.size();
    Append(item, mesh, state, nullptr, hasChanged);
    // An empty batch stands in for a mask that drew nothing, so that each EndMask still finds its
    // own entry.
    m_openMasks.push_back(m_batches.size() > batchCount ? m_batches.back() : Batch{});
}

void Batcher::EndMask() {
    // The same triangles once more take the mask away again.
    Batch batch = m_openMasks.back();
    // Each call needs an open mask, the innermost of which is taken. The copied batch keeps its
    // index range, textures and clips, so it covers the same pixels as before.
    m_openMasks.pop_back();
    batch.state.stencilChange = DrawState::StencilChange::Decrease;
    // Compares with the depth inside the mask and only then steps back: pixels that have 2 go down
    // to 1, and m_maskDepth becomes 1. The read mask is set anew because that of an outermost mask
    // was 0.
    batch.state.stencilValue = m_maskDepth--;
    batch.state.stencilReadMask = uint8_t(~kShapeBit);
    if (batch.indexCount)
        m_batches.push_back(batch);
}

Batcher::Batch& Batcher::FindBatch(const DrawState& state, const Texture* texture, uint8_t& textureIndex, uint8_t& clipIndex) {
    // Only the last batch may take more, since joining an earlier one would change what covers
    // what. Sections with the textures A, B, A, B still make a single batch with two textures, if
    // state and clips allow it.
    if (!m_batches.empty()) {
        Batch& last = m_batches.back();
        const auto textures = last.textures + last.textureCount;
        const auto clips = last.clips + last.clipCount;
        const auto place = std::find(last.textures, textures, texture);
        const auto clip = std::find(last.clips, clips, m_clip);
        const bool fits =
            (place != textures || last.textureCount < kTextures) && (!m_isClipped || clip != clips || last.clipCount < kClips);
        // A batch is drawn as a single range of indices, so what joins it has to follow directly
        // after its end.
        if (fits && last.state == state && last.firstIndex + last.indexCount == m_indexCount) {
            textureIndex = uint8_t(place - last.textures);
            if (place == textures)
                last.textures[last.textureCount++] = texture;
            // One more than the place in the list, as the shader takes 0 for no clip.
            clipIndex = m_isClipped ? uint8_t(clip - last.clips + 1) : 0;
            if (m_isClipped && clip == clips)
                last.clips[last.clipCount++] = m_clip;
            return last;
        }
    }
    Batch& batch = m_batches.emplace_back();
    batch.state = state;
    batch.firstIndex = m_indexCount;
    batch.indexCount = 0;
    batch.textureCount = 1;
    batch.textures[0] = texture;
    batch.clipCount = m_isClipped ? 1 : 0;
    batch.clips[0] = m_clip;
    textureIndex = 0;
    clipIndex = batch.clipCount;
    return batch;
}

bool Batcher::SetDetail(BatchItem& item, const CanvasMesh& mesh, const CanvasMesh::Section& section, const uint8_t (&detail)[4],
                        bool isNewMesh) const {
    const auto set = [&](BatchItem::Vertex& vertex) {
        // Compares and writes four bytes from texture on, so the vertex must keep its texture,
        // greyscale, additive and clip bytes next to each other in this order.
        if (std::memcmp(&vertex.texture, detail, sizeof detail) == 0)
            return false;
        std::memcpy(&vertex.texture, detail, sizeof detail);
        return true;
    };
    const uint32_t* index = &mesh.GetIndices()[section.firstIndex];
    // All vertices of a section have the same detail, so the first one tells, unless others have joined it.
    if (!set(item.m_vertices[*index]) && !isNewMesh)
        return false;
    // Reached when the first vertex differed or the caller knows of a change. An unchanged mesh
    // may need this too, for instance when its texture moves from place 0 to place 1 in the batch.
    for (uint32_t i = 1; i < section.indexCount; ++i)
        set(item.m_vertices[index[i]]);
    return true;
}

void Batcher::Append(BatchItem& item, const CanvasMesh& mesh, const DrawState& state, const Material* material, bool hasChanged) {
    uint8_t detail[4] = {0, 0, 0, 0};
    if (material) {
        detail[1] = uint8_t(Clamp01(material->greyscale) * 255);
        detail[2] = material->blend == Material::Blend::Add ? 255 : 0;
    }
    const uint32_t firstIndex = m_indexCount;
    for (const CanvasMesh::Section& section : mesh.GetSections()) {
        if (!section.indexCount)
            continue;
        Batch& batch = FindBatch(state, section.texture, detail[0], detail[3]);
        batch.indexCount += section.indexCount;
        m_indexCount += section.indexCount;
        // Before the vertices are copied below, as they carry the detail. A change in one section
        // is passed on to the next ones, which are then written in full.
        hasChanged |= SetDetail(item, mesh, section, detail, hasChanged);
    }

    const uint32_t firstVertex = m_vertexCount;
    m_vertexCount += uint32_t(item.m_vertices.size());
    // The buffers still hold the item only if it was there in the frame just before, at the same
    // vertices and indices. After a longer absence others may have overwritten it, and a second
    // use within one frame is copied as well.
    const bool liesWhereItWas =
        item.m_frame == m_previousFrame && item.m_firstVertex == firstVertex && item.m_firstIndex == firstIndex;
    item.m_frame = m_frame;
    if (liesWhereItWas && !hasChanged)
        return;
    item.m_firstVertex = firstVertex;
    item.m_firstIndex = firstIndex;
    m_hasChanged = true;
    // The size of the vector is room, and m_vertexCount is what is in use. Doubling keeps growth
    // rare: 1000 that must hold 1001 become 2000.
    if (m_vertices.size() < m_vertexCount)
        m_vertices.resize(std::max<size_t>(m_vertexCount, m_vertices.size() * 2));
    if (m_indices.size() < m_indexCount)
        m_indices.resize(std::max<size_t>(m_indexCount, m_indices.size() * 2));
    std::copy(item.m_vertices.begin(), item.m_vertices.end(), m_vertices.begin() + firstVertex);
    // Meshes count their vertices from 0, the shared buffer doesn't: index 2 of a mesh that starts
    // at vertex 100 becomes 102.
    std::transform(mesh.GetIndices().begin(), mesh.GetIndices().end(), m_indices.begin() + firstIndex,
                   [firstVertex](uint32_t index) { return index + firstVertex; });
}

void Batcher::DefineVertices() {
    using Vertex = BatchItem::Vertex;
    // In the order of the shader's locations 0 to 5. The last one takes the four detail bytes
    // together, as whole numbers for the uvec4.
    DefineVertex(sizeof(Vertex), {{3, GL_FLOAT, offsetof(Vertex, position)},
                                  {2, GL_FLOAT, offsetof(Vertex, uv)},
                                  {4, GL_UNSIGNED_BYTE, offsetof(Vertex, colour)},
                                  {4, GL_UNSIGNED_BYTE, offsetof(Vertex, outlineColour)},
                                  {2, GL_UNSIGNED_SHORT, offsetof(Vertex, edge)},
                                  {4, GL_UNSIGNED_BYTE, offsetof(Vertex, texture), true}});
}

void Batcher::UploadIfChanged() {
    const bool isNew = !m_vertexArray;
    // Bound before the uploads, because GL keeps the index buffer as part of the bound vertex
    // array. A new array needs buffers and a layout even if nothing has changed.
    glBindVertexArray(m_vertexArray.Make());
    if (!isNew && !m_hasChanged)
        return;
    m_hasChanged = false;
    GraphicsDevice::UploadVertices(m_vertexBuffer.Make(), m_vertices.data(), m_vertexCount * sizeof(BatchItem::Vertex), true);
    GraphicsDevice::UploadIndices(m_indexBuffer.Make(), m_indices.data(), m_indexCount * sizeof(uint32_t), true);
    if (isNew)
        DefineVertices();
}

void Batcher::BuildShaders() {
    for (const uint8_t textures : {4, 8})
        GetShader(textures, false).Use();
}

void Batcher::Draw() {
    if (m_batches.empty() || !GraphicsDevice::IsOpen())
        return;
    UploadIfChanged();
    // For all batches before the first one is drawn, as this may upload to textures and bind them.
    // It also marks the pages as seen, which keeps FreeUnseen from taking them. The result isn't
    // used: a page that is still being read doesn't hold up the frame.
    for (const Batch& batch : m_batches)
        for (int i = 0; i < batch.textureCount; ++i)
            AtlasPage::Expect(batch.textures[i]);
    // The solid parts come first, so that their depth can spare the pixels which they hide from
    // the batches below.
    if (m_isFlat)
        m_solidParts.Draw(m_view);
    glBindVertexArray(m_vertexArray.Get());
    for (const Batch& batch : m_batches) {
        const bool isShape = !batch.state.writesColour;
        Shader& shader = GetShader(batch.textureCount, isShape);
        if (!shader.Use())
            return;
        GraphicsDevice::SetState(batch.state);
        for (int i = 0; i < batch.textureCount; ++i)
            GraphicsDevice::BindTexture(i, batch.textures[i]);
        shader.Set(Uniform::Matrix, m_view);
        // A step of 0 switches off the depth by vertex number in the shader.
        shader.Set(Uniform::DepthStep, m_isFlat ? SolidParts::kDepthStep : 0.f);
        std::array<Vector4, kClips * 3> clips;
        for (size_t i = 0; i < batch.clipCount; ++i) {
            const auto& [area, round, corner] = batch.clips[i];
            const bool isRound = corner.x > 0 && corner.y > 0;
            // From the middle to where the corner begins, measured in corner sizes. A round area
            // of 200 x 100 with corners of 20 gives 4 and 1.5. At its right edge the shader has
            // 100 / 20 = 5, which is 1 past the straight part and so exactly on the border.
            const Vector2 straight = isRound ? Vector2(round.width, round.height) / corner / 2.f - Vector2(1, 1) : Vector2(0, 0);
            clips[i * 3] = {area.x, area.y, area.Right(), area.Top()};
            // Zeros put each pixel in the middle of the round area, so a clip without round
            // corners cuts only by its rectangle.
            clips[i * 3 + 1] = isRound ? Vector4(round.Centre(), Vector2(1, 1) / corner) : Vector4(0);
            clips[i * 3 + 2] = Vector4(straight, 0, 0);
        }
        if (batch.clipCount)
            shader.Set(Uniform::Clips, std::span<const Vector4>(clips.data(), batch.clipCount * 3u));
        GraphicsDevice::DrawTriangles(batch.firstIndex, batch.indexCount);
    }
    glBindVertexArray(0);
}

} // namespace engine
