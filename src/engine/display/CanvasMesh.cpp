/*
 * Collects the triangles of a UI graphic in sections, each with one texture and fill. Begin opens
 * a section, AddTriangle lengthens the last one, and both forms of AddQuad end there, so the
 * indices of a section lie in one run.
 */
#include "engine/display/CanvasMesh.h"

namespace engine {

void CanvasMesh::Clear() {
    m_vertices.clear();
    m_indices.clear();
    m_sections.clear();
    m_solid = {};
    m_version = MakeVersion();
}

// Counts from 1, while a fresh BatchItem starts at ~0u and so matches no new mesh.
uint32_t CanvasMesh::MakeVersion() {
    static uint32_t latest = 0;
    return ++latest;
}

void CanvasMesh::Begin(const Texture* texture, Fill fill) {
    if (!m_sections.empty()) {
        Section& last = m_sections.back();
        if (last.texture == texture && last.fill == fill)
            return;
        // A section that got no triangles is taken over, so that no empty one stays between
        // others.
        if (last.indexCount == 0) {
            last.texture = texture;
            last.fill = fill;
            return;
        }
    }
    m_sections.push_back({texture, fill, uint32_t(m_indices.size()), 0});
}

void CanvasMesh::AddQuad(const Rect& place, const Rect& uv, uint32_t colour) {
    const CanvasVertex corners[4] = {
        {{place.x, place.y, 0}, {uv.x, uv.y}, colour},
        {{place.x, place.Top(), 0}, {uv.x, uv.Top()}, colour},
        {{place.Right(), place.Top(), 0}, {uv.Right(), uv.Top()}, colour},
        {{place.Right(), place.y, 0}, {uv.Right(), uv.y}, colour},
    };
    AddQuad(corners);
}

void CanvasMesh::AddQuad(const CanvasVertex (&corners)[4]) {
    const uint32_t first = uint32_t(m_vertices.size());
    m_vertices.insert(m_vertices.end(), corners, corners + 4);
    // Both triangles share the diagonal from lower left to upper right: after 4 vertices the
    // indices are 4, 5, 6 and 4, 6, 7.
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first, first + 2, first + 3);
}

uint32_t CanvasMesh::AddVertex(const CanvasVertex& vertex) {
    m_vertices.push_back(vertex);
    return uint32_t(m_vertices.size() - 1);
}

void CanvasMesh::AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
    if (m_sections.empty())
        Begin(nullptr);
    m_indices.insert(m_indices.end(), {a, b, c});
    m_sections.back().indexCount += 3;
}

} // namespace engine
