/*
 * Adds a strip one unit wide along an edge, opaque at the given vertices and clear at two new
 * outer ones.
 */
#include "engine/display/SoftEdge.h"

#include <glm/geometric.hpp>

namespace engine {

void AddSoftEdge(CanvasMesh& mesh, uint32_t from, uint32_t to) {
    constexpr float kWidth = 1; // about a pixel
    const CanvasVertex ends[2] = {mesh.GetVertices()[from], mesh.GetVertices()[to]};
    const Vector2 way = ends[1].position - ends[0].position;
    const float length = glm::length(way);
    if (length <= 0)
        return;
    const auto addFaded = [&](CanvasVertex vertex) {
        // The way turned a quarter to the left, then scaled to kWidth: (10, 0) moves the vertex by
        // (0, 1).
        vertex.position += Vector3(-way.y, way.x, 0) * (kWidth / length);
        vertex.colour &= 0x00FFFFFF;
        return mesh.AddVertex(vertex);
    };
    const uint32_t fadedFrom = addFaded(ends[0]);
    const uint32_t fadedTo = addFaded(ends[1]);
    mesh.AddTriangle(from, fadedFrom, fadedTo);
    mesh.AddTriangle(from, fadedTo, to);
}

} // namespace engine
