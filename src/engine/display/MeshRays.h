// Finds where rays hit a mesh, fast enough for tens of thousands of them.
#pragma once
#include "engine/core/Maths.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace engine {

class Mesh;

// Keeps what it needs of the mesh; make a new one when the mesh changed.
class MeshRays {
public:
    struct Hit {
        float distance;    // in lengths of the direction
        uint32_t triangle; // counted through all sub-meshes
        Vector3 weights;   // of its three corners
    };

    explicit MeshRays(const Mesh& mesh);

    // The nearest hit on a front side, in the space of the mesh.
    std::optional<Hit> Cast(Vector3 origin, Vector3 direction, float maxDistance = 1e30f) const;

private:
    struct Triangle {
        Vector3 corner;
        Vector3 edges[2];
        uint32_t index;
    };
    // A box around some triangles. Those of a leaf follow each other in the list; the boxes inside another one too.
    struct Box {
        Vector3 low;
        uint32_t first; // triangle of a leaf, or the first of two boxes
        Vector3 high;
        uint32_t count; // triangles, 0 for a box of boxes
    };

    void Split(uint32_t box);

    std::vector<Triangle> m_triangles;
    std::vector<Box> m_boxes;
};

} // namespace engine
