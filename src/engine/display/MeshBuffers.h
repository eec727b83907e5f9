// A mesh as the graphics card reads it.
#pragma once
#include "engine/core/Maths.h"
#include "engine/display/GpuHandle.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace engine {

class Mesh;

class MeshBuffers {
public:
    MeshBuffers() = default;
    // A copied mesh is uploaded anew.
    MeshBuffers(const MeshBuffers&) : MeshBuffers() {}
    MeshBuffers& operator=(const MeshBuffers&) {
        m_version = 0;
        return *this;
    }

    // Does nothing when it holds this version already. The positions and normals may be others than the mesh's own.
    void Upload(const Mesh& mesh, std::span<const Vector3> positions, std::span<const Vector3> normals, uint32_t version);
    // In two steps, the first of which any thread may take: for meshes of one part.
    struct Packed;
    static std::shared_ptr<const Packed> Pack(const Mesh& mesh);
    void Upload(const Packed& packed, uint32_t version);
    bool Has(uint32_t version) const { return m_vertexArray && m_version == version; }
    void Draw(size_t part) const;

private:
    void UploadForm(const Packed& packed);
    void UploadRest(const Packed& packed, std::span<const uint32_t> indices);

    struct Part {
        size_t firstIndex;
        size_t indexCount;
    };
    GpuHandle m_vertexArray{GpuHandle::Kind::VertexArray};
    GpuHandle m_form{GpuHandle::Kind::Buffer}; // places and normals
    GpuHandle m_look{GpuHandle::Kind::Buffer}; // all else about the vertices
    GpuHandle m_indices{GpuHandle::Kind::Buffer};
    std::vector<Part> m_parts;
    uint32_t m_version = 0;
};

} // namespace engine
