// Triangles of the UI, as images and texts make them and as the renderer batches them.
#pragma once
#include "engine/core/Maths.h"

#include <cstdint>
#include <vector>

namespace engine {

class Texture;

// 0xAABBGGRR: the order in memory that the graphics card reads.
constexpr uint32_t PackColour(const Colour& colour) {
    constexpr auto byte = [](float value) { return uint32_t(Clamp01(value) * 255 + 0.5f); };
    return byte(colour.r) | byte(colour.g) << 8 | byte(colour.b) << 16 | byte(colour.a) << 24;
}

struct CanvasVertex {
    Vector3 position; // in the space of the graphic's rectangle
    Vector2 uv;
    uint32_t colour;
    uint32_t outlineColour = 0; // texts only
    Vector2 edge{0, 0};         // texts only: where the glyph and its outline end in the distance field, 0..1
};

class CanvasMesh {
public:
    enum class Fill : uint8_t { Picture, DistanceField };
    // Triangles that show the same texture.
    struct Section {
        const Texture* texture; // none: plain white
        Fill fill;
        uint32_t firstIndex;
        uint32_t indexCount;
    };

    void Clear();
    // What is added next shows this texture.
    void Begin(const Texture* texture, Fill fill = Fill::Picture);
    void AddQuad(const Rect& place, const Rect& uv, uint32_t colour);
    // Corners: lower left, upper left, upper right, lower right.
    void AddQuad(const CanvasVertex (&corners)[4]);
    uint32_t AddVertex(const CanvasVertex& vertex);
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
    // Tells that nothing shows through this part of it.
    void SetSolid(const Rect& part) { m_solid = part; }

    const std::vector<CanvasVertex>& GetVertices() const { return m_vertices; }
    // For effects that move or tint what is there.
    std::vector<CanvasVertex>& EditVertices() {
        m_version = MakeVersion();
        m_solid = {};
        return m_vertices;
    }
    const Rect& GetSolid() const { return m_solid; } // without a size where there is none
    const std::vector<uint32_t>& GetIndices() const { return m_indices; }
    const std::vector<Section>& GetSections() const { return m_sections; }
    // Another one whenever the mesh was made again or edited; no two meshes share one.
    uint32_t GetVersion() const { return m_version; }

private:
    static uint32_t MakeVersion();

    std::vector<CanvasVertex> m_vertices;
    std::vector<uint32_t> m_indices;
    std::vector<Section> m_sections;
    Rect m_solid;
    uint32_t m_version = MakeVersion();
};

} // namespace engine
