#include "engine/display/MeshBuffers.h"

#include "engine/display/GraphicsDevice.h"
#include "engine/display/Mesh.h"
#include "engine/display/VertexLayout.h"

#include <GLES3/gl3.h>
#include <cstddef>
#include <utility>

namespace engine {

namespace {

struct Vertex {
    Vector3 position;
    int8_t normal[4];
    uint16_t colour[4];
    Vector2 uv;
    uint8_t bones[4];
    uint8_t weights[4];
};

template <class Integer>
Integer Pack(float value, float most) {
    const float scaled = std::clamp(value, -1.f, 1.f) * most;
    return Integer(int(scaled + (scaled < 0 ? -0.5f : 0.5f))); // lround is a call, and faces need thousands in each frame
}

Vertex MakeVertex(const Mesh& mesh, size_t i, std::span<const Vector3> positions, std::span<const Vector3> normals) {
    Vertex vertex{.position = positions[i],
                  .normal = {0, 0, 127, 0},
                  .colour = {65535, 65535, 65535, 65535},
                  .uv = {0, 0},
                  .bones = {},
                  .weights = {255}};
    if (i < normals.size())
        for (int axis = 0; axis < 3; ++axis)
            vertex.normal[axis] = Pack<int8_t>(normals[i][axis], 127);
    if (i < mesh.colours.size()) {
        const Colour& colour = mesh.colours[i];
        const float channels[4] = {colour.r, colour.g, colour.b, colour.a};
        for (int channel = 0; channel < 4; ++channel)
            vertex.colour[channel] = Pack<uint16_t>(std::max(channels[channel], 0.f), 65535);
    }
    if (i < mesh.uvs[0].size())
        vertex.uv = mesh.uvs[0][i];
    if (i < mesh.weights.size()) {
        // The first weight takes what rounding leaves, so that the sum is exactly 1.
        int left = 255;
        for (size_t bone = 3; bone < 4; --bone) {
            vertex.bones[bone] = mesh.weights[i].bones[bone];
            vertex.weights[bone] =
                bone ? Pack<uint8_t>(std::max(mesh.weights[i].weights[bone], 0.f), 255) : uint8_t(std::max(left, 0));
            left -= vertex.weights[bone];
        }
    }
    return vertex;
}

void DefineVertices() {
    DefineVertex(sizeof(Vertex), {{3, GL_FLOAT, offsetof(Vertex, position)},
                                  {3, GL_BYTE, offsetof(Vertex, normal)},
                                  {4, GL_UNSIGNED_SHORT, offsetof(Vertex, colour)},
                                  {2, GL_FLOAT, offsetof(Vertex, uv)},
                                  {4, GL_UNSIGNED_BYTE, offsetof(Vertex, weights)},
                                  {4, GL_UNSIGNED_BYTE, offsetof(Vertex, bones), true}});
}

} // namespace

void MeshBuffers::Upload(const Mesh& mesh, std::span<const Vector3> positions, std::span<const Vector3> normals,
                         uint32_t version) {
    if (Has(version))
        return;
    const bool isNew = !m_vertexArray;
    const bool hasTriangles = !isNew && m_version && positions.data() != mesh.positions.data(); // only its form has changed
    m_version = version;
    static std::vector<Vertex> vertices;
    static std::vector<uint32_t> indices;
    vertices.clear();
    indices.clear();
    for (size_t i = 0; i < positions.size(); ++i)
        vertices.push_back(MakeVertex(mesh, i, positions, normals));
    glBindVertexArray(m_vertexArray.Make());
    GraphicsDevice::UploadVertices(m_vertices.Make(), vertices.data(), vertices.size() * sizeof(Vertex), false);
    if (!hasTriangles) {
        m_parts.clear();
        for (const std::vector<uint32_t>& triangles : mesh.parts) {
            m_parts.push_back({indices.size(), triangles.size()});
            indices.insert(indices.end(), triangles.begin(), triangles.end());
        }
        GraphicsDevice::UploadIndices(m_indices.Make(), indices.data(), indices.size() * sizeof(uint32_t), false);
    }
    if (isNew)
        DefineVertices();
    glBindVertexArray(0);
}

void MeshBuffers::Draw(size_t part) const {
    if (part >= m_parts.size() || !m_parts[part].indexCount)
        return;
    glBindVertexArray(m_vertexArray.Get());
    GraphicsDevice::DrawTriangles(m_parts[part].firstIndex, m_parts[part].indexCount);
    glBindVertexArray(0);
}

} // namespace engine
