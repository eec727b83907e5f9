/*
 * Keeps what is derived from a mesh's lists in step with them. MarkChanged repairs the triangles,
 * measures the bounds and gives a new version, by which GetBuffers knows whether to upload again.
 */
#include "engine/display/Mesh.h"

#include <algorithm>
#include <atomic>
#include <glm/common.hpp>
#include <glm/matrix.hpp>

namespace engine {

void Mesh::MarkChanged() {
    static std::atomic<uint32_t> latest = 0; // models are read on several threads
    // One counter serves all meshes, so two of them do not get the same version, and 0 is left for
    // a mesh never marked.
    m_version = ++latest;
    for (std::vector<uint32_t>& triangles : parts) {
        triangles.resize(triangles.size() / 3 * 3);
        for (size_t i = 0; i < triangles.size(); i += 3)
            for (size_t corner = 0; corner < 3; ++corner)
                if (triangles[i + corner] >= positions.size())
                    triangles[i] = triangles[i + 1] = triangles[i + 2] = 0;
    }
    m_bounds = {};
    if (positions.empty())
        return;
    m_bounds = {positions[0], positions[0]};
    for (const Vector3& position : positions) {
        m_bounds.low = glm::min(m_bounds.low, position);
        m_bounds.high = glm::max(m_bounds.high, position);
    }
}

std::optional<Vector3> Mesh::FindBone(std::string_view name) const {
    const auto bone = std::ranges::find(boneNames, name);
    const auto index = size_t(bone - boneNames.begin());
    // The inverse leads from the bone to the mesh, and its last column is the bone's origin there.
    return index < bindPoses.size() ? std::optional(Vector3(glm::inverse(bindPoses[index])[3])) : std::nullopt;
}

const MeshBuffers& Mesh::GetBuffers() {
    m_buffers.Upload(*this, positions, normals, m_version);
    return m_buffers;
}

} // namespace engine
