// What lies behind solid pictures of the UI is not painted: on phones that costs more than anything else.
#pragma once
#include "engine/core/Maths.h"
#include "engine/display/GpuHandle.h"

#include <cstdint>
#include <vector>

namespace engine {

class Texture;

// In a batch that is drawn from back to front, each vertex lies nearer than those before it. The parts are laid into that depth
// before anything is drawn, so the card leaves out all that they hide.
class SolidParts {
public:
    static constexpr float kDepthStep = 1.f / 65536; // from one vertex to the next

    void Clear() { m_parts.clear(); }
    void Add(const Rect& area, uint32_t firstVertex, const Texture* texture) { m_parts.push_back({area, firstVertex, texture}); }
    void Draw(const Matrix4& view);

private:
    struct Part {
        Rect area;
        uint32_t firstVertex; // of its picture
        const Texture* texture;
    };
    bool MakeVertices();

    std::vector<Part> m_parts;
    std::vector<Vector3> m_vertices;
    std::vector<Vector3> m_uploaded;
    GpuHandle m_vertexArray{GpuHandle::Kind::VertexArray};
    GpuHandle m_vertexBuffer{GpuHandle::Kind::Buffer};
    GpuHandle m_indexBuffer{GpuHandle::Kind::Buffer};
};

} // namespace engine
