// Draws many small meshes of the UI with few calls: pictures of different textures and texts share one.
#pragma once
#include "engine/display/CanvasMesh.h"
#include "engine/display/GpuHandle.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/SolidParts.h"

#include <cstdint>
#include <vector>

namespace engine {

// A mesh as the graphics card reads it. Keep one with each graphic: what did not change since the last frame costs nearly
// nothing.
class BatchItem {
private:
    friend class Batcher;
    struct Vertex {
        Vector3 position;
        Vector2 uv;
        uint32_t colour;
        uint32_t outlineColour;
        uint16_t edge[2];
        uint8_t texture; // of the batch
        uint8_t greyscale;
        uint8_t additive;
        uint8_t clip; // of the batch, 0 for none
    };

    std::vector<Vertex> m_vertices;
    Matrix4 m_world{0};
    Colour m_tint;
    uint32_t m_version = ~0u; // of the mesh
    Vector3 m_low{0, 0, 0};   // corners of the box around the mesh
    Vector3 m_high{0, 0, 0};
    uint32_t m_boxVersion = ~0u;
    uint32_t m_firstVertex = 0; // where it lay when it was added last
    uint32_t m_firstIndex = 0;
    uint32_t m_frame = 0;
};

// Begin, add from back to front, Draw. Without a window only the counting is done.
class Batcher {
public:
    // Builds the shaders that any picture needs. Otherwise the first one waits for them.
    static void BuildShaders();
    // How the space of the vertices lies on the target, and the part of that space that can be seen. On a flat target what is
    // added later lies in front whatever its depth, and solid parts keep from being painted what they hide.
    void Begin(const Matrix4& view, const Rect& visible, bool isFlat = false);
    // What is added next shows only inside both rectangles. The second one has round corners and may be empty.
    struct Clip {
        Rect area;
        Rect round;
        Vector2 corner{0, 0}; // how far its roundness reaches along each side
        bool operator==(const Clip&) const = default;
    };
    // None: everywhere.
    void SetClip(const Clip* clip);
    // The tint multiplies the colours of the mesh. None: the usual material.
    void Add(BatchItem& item, const CanvasMesh& mesh, const Matrix4& world, const Colour& tint, const Material* material);
    // The mesh isn't seen; what follows shows only where it is opaque, up to EndMask. Masks may lie in each other.
    void BeginMask(BatchItem& item, const CanvasMesh& mesh, const Matrix4& world);
    void EndMask();
    void Draw();

private:
    static constexpr size_t kTextures = 8; // what every device can read at once
    static constexpr size_t kClips = 8;

    struct Batch {
        DrawState state;
        uint32_t firstIndex;
        uint32_t indexCount;
        uint8_t textureCount;
        uint8_t clipCount;
        const Texture* textures[kTextures];
        Clip clips[kClips];
    };

    // Whether some of it may show. What lies outside costs no more than this.
    bool CanBeSeen(BatchItem& item, const CanvasMesh& mesh, const Matrix4& world) const;
    // Whether the item's vertices changed.
    static bool Refresh(BatchItem& item, const CanvasMesh& mesh, const Matrix4& world, const Colour& tint);
    void Append(BatchItem& item, const CanvasMesh& mesh, const DrawState& state, const Material* material, bool hasChanged);
    // Finds a place for the texture and the clip in the last batch, or in a new one.
    Batch& FindBatch(const DrawState& state, const Texture* texture, uint8_t& textureIndex, uint8_t& clipIndex);
    bool SetDetail(BatchItem& item, const CanvasMesh& mesh, const CanvasMesh::Section& section, const uint8_t (&detail)[4],
                   bool isNewMesh) const;
    DrawState MakeState(Material::Stencil stencil) const;
    void AddSolidPart(const CanvasMesh& mesh, const Matrix4& world, uint32_t firstVertex);
    void UploadIfChanged();
    void DefineVertices();

    Matrix4 m_view{1};
    Rect m_visible;
    bool m_isFlat = false;
    SolidParts m_solidParts;
    bool m_isClipped = false;
    Clip m_clip;
    uint8_t m_maskDepth = 0;
    std::vector<Batch> m_openMasks;
    std::vector<Batch> m_batches;

    // The buffers keep their contents, so that a frame like the last one has nothing to write.
    std::vector<BatchItem::Vertex> m_vertices;
    std::vector<uint32_t> m_indices;
    uint32_t m_vertexCount = 0;
    uint32_t m_indexCount = 0;
    uint32_t m_frame = 0; // all batchers count together
    uint32_t m_previousFrame = 0;
    bool m_hasChanged = true;

    GpuHandle m_vertexArray{GpuHandle::Kind::VertexArray};
    GpuHandle m_vertexBuffer{GpuHandle::Kind::Buffer};
    GpuHandle m_indexBuffer{GpuHandle::Kind::Buffer};
};

} // namespace engine
