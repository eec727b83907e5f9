/*
 * Shows a mesh bent by bones and altered by blend shapes. Blend shapes are added on the processor
 * into buffers of this renderer, which are uploaded again only when the weights or the mesh
 * change; bones and obstacles go to the shader as rows relative to the eye. BakeMesh does the
 * blending and the bones on the processor instead, and leaves obstacles out.
 */
#include "engine/display/SkinnedMeshRenderer.h"

#include "engine/core/Transform.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_inverse.hpp>

namespace engine {

void SkinnedMeshRenderer::Describe(Describer<SkinnedMeshRenderer>& type) {
    type.Base<MeshRenderer>().Field<&SkinnedMeshRenderer::m_bones>("bones").Field<&SkinnedMeshRenderer::m_blendWeights>(
        "blendWeights");
}

void SkinnedMeshRenderer::SetMesh(Asset<Mesh> mesh) {
    MeshRenderer::SetMesh(std::move(mesh));
    // The weights stay, but now apply to the shapes of another mesh, so the blended buffers are
    // out of date.
    ++m_blendVersion;
}

void SkinnedMeshRenderer::SetBlendWeight(size_t shape, float weight) {
    if (!GetMesh() || shape >= GetMesh()->blendShapes.size() || GetBlendWeight(shape) == weight)
        return;
    // Grows only as far as needed; shapes in between start at 0, and GetBlendWeight gives 0 for
    // those past the end.
    m_blendWeights.resize(std::max(m_blendWeights.size(), shape + 1));
    m_blendWeights[shape] = weight;
    ++m_blendVersion;
}

int SkinnedMeshRenderer::FindBlendShape(std::string_view name) const {
    if (!GetMesh())
        return -1;
    const std::vector<Mesh::BlendShape>& shapes = GetMesh()->blendShapes;
    const auto found =
        std::find_if(shapes.begin(), shapes.end(), [&](const Mesh::BlendShape& shape) { return shape.name == name; });
    return found == shapes.end() ? -1 : int(found - shapes.begin());
}

// Takes a vertex from the mesh's space to the world: the bind pose leads into the bone's space,
// the bone's matrix out of it. A bone that is missing or gone falls back to this object's own
// matrix, so its vertices stay with the object in their unbent form.
Matrix4 SkinnedMeshRenderer::GetBoneMatrix(size_t bone) const {
    const SceneObject* object = bone < m_bones.size() ? m_bones[bone].Get() : nullptr;
    return object ? object->GetTransform().GetWorldMatrix() * GetMesh()->bindPoses[bone] : GetTransform().GetWorldMatrix();
}

// Adds each shape's offsets times its weight, so shapes that touch the same vertex add up: an
// offset of 0.02 at weight 0.5 moves it by 0.01. A shape lists only the vertices it moves, and its
// indices must lie within positions. Normals may be fewer or absent, and are no longer of unit
// length afterwards.
void SkinnedMeshRenderer::Blend(std::vector<Vector3>& positions, std::vector<Vector3>& normals) const {
    const std::vector<Mesh::BlendShape>& shapes = GetMesh()->blendShapes;
    for (size_t i = 0; i < std::min(shapes.size(), m_blendWeights.size()); ++i) {
        const Mesh::BlendShape& shape = shapes[i];
        const float weight = m_blendWeights[i];
        if (weight == 0)
            continue;
        for (size_t j = 0; j < shape.vertices.size(); ++j) {
            positions[shape.vertices[j]] += shape.positions[j] * weight;
            if (j < shape.normals.size() && shape.vertices[j] < normals.size())
                normals[shape.vertices[j]] += shape.normals[j] * weight;
        }
    }
}

// Without any weight the mesh's own buffers serve, shared with others that show it.
const MeshBuffers& SkinnedMeshRenderer::GetBuffers() {
    Mesh& mesh = *GetMesh();
    const bool isBlended = std::any_of(m_blendWeights.begin(), m_blendWeights.end(), [](float weight) { return weight != 0; });
    if (!isBlended)
        return mesh.GetBuffers();
    if (m_blendedMesh != mesh.GetVersion())
        m_blendedBuffers = {}; // its triangles may be others
    // Either cause, another mesh or other weights, moves one upload version on, and that alone
    // decides below whether to upload.
    if (m_blendedMesh != mesh.GetVersion() || m_blendedVersion != m_blendVersion) {
        m_blendedMesh = mesh.GetVersion();
        m_blendedVersion = m_blendVersion;
        ++m_uploadVersion;
    }
    if (!m_blendedBuffers.Has(m_uploadVersion)) {
        // Static to reuse their memory; all renderers share them, and both are overwritten before
        // use.
        static std::vector<Vector3> positions, normals; // faces move in every frame
        positions = mesh.positions;
        normals = mesh.normals;
        Blend(positions, normals);
        m_blendedBuffers.Upload(mesh, positions, normals, m_uploadVersion);
    }
    return m_blendedBuffers;
}

void SkinnedMeshRenderer::AddBoneRows(const Vector3& eye, std::vector<Vector4>& rows) const {
    // At least one matrix, since the shader reads a bone even for a mesh without bind poses.
    for (size_t bone = 0; bone < std::max<size_t>(GetMesh()->bindPoses.size(), 1); ++bone)
        AddRows(GetBoneMatrix(bone), eye, rows);
}

// Lamps and birds, not people: these change their clothes, and two of them have more bones than a draw call can take.
size_t SkinnedMeshRenderer::CountSharedBones() const {
    constexpr size_t kMost = 16;
    const size_t count = GetMesh() ? GetMesh()->bindPoses.size() : 0;
    return count <= kMost && m_obstacleRows.empty() && GetMesh()->blendShapes.empty() ? count : 0;
}

// Makes 1 + 4 * 2 = 9 rows, the size of u_obstacles in the shader. The 1 behind the direction
// tells it that there are obstacles; the radius travels with the start of each line.
void SkinnedMeshRenderer::SetObstacles(const Vector3& direction, const std::array<Obstacle, kObstacles>& obstacles) {
    m_obstacleRows = {Vector4(direction, 1)};
    for (const Obstacle& obstacle : obstacles) {
        m_obstacleRows.emplace_back(obstacle.from, obstacle.radius);
        m_obstacleRows.emplace_back(obstacle.to, 0);
    }
}

void SkinnedMeshRenderer::AddObstacleRows(const Vector3& eye, std::vector<Vector4>& rows) const {
    // The list must come in empty: that is how the first row is known to be the direction, which
    // must not be shifted by the eye as places are. The 0 keeps the radius untouched.
    for (const Vector4& row : m_obstacleRows)
        rows.push_back(rows.empty() ? row : row - Vector4(eye, 0));
}

Mesh SkinnedMeshRenderer::BakeMesh() const {
    if (!GetMesh())
        return {};
    const Mesh& source = *GetMesh();
    Mesh baked;
    baked.positions = source.positions;
    baked.normals = source.normals;
    baked.tangents = source.tangents;
    baked.colours = source.colours;
    baked.uvs = source.uvs;
    baked.parts = source.parts;
    // Shapes come before bones, as in drawing, because their offsets are in the mesh's unbent
    // space.
    Blend(baked.positions, baked.normals);

    // Bone matrices lead to the world, so this brings the result back into the object's space.
    const Matrix4 toObject = glm::affineInverse(GetTransform().GetWorldMatrix());
    std::vector<Matrix4> bones;
    for (size_t bone = 0; bone < source.bindPoses.size(); ++bone)
        bones.push_back(toObject * GetBoneMatrix(bone));
    // Vertices without weights, and meshes without bind poses, keep their blended form.
    for (size_t i = 0; i < std::min(baked.positions.size(), source.weights.size()) && !bones.empty(); ++i) {
        Matrix4 matrix(0);
        for (size_t j = 0; j < 4; ++j)
            matrix += bones[std::min<size_t>(source.weights[i].bones[j], bones.size() - 1)] * source.weights[i].weights[j];
        baked.positions[i] = matrix * Vector4(baked.positions[i], 1);
        // The 0 leaves out the movement of the bone, since a direction only turns; scaling and
        // blending change its length, hence the normalizing.
        if (i < baked.normals.size())
            baked.normals[i] = glm::normalize(Vector3(matrix * Vector4(baked.normals[i], 0)));
        // The tangent's w is no part of the direction and is carried over as it is.
        if (i < baked.tangents.size())
            baked.tangents[i] =
                Vector4(glm::normalize(Vector3(matrix * Vector4(Vector3(baked.tangents[i]), 0))), baked.tangents[i].w);
    }
    baked.MarkChanged();
    return baked;
}

} // namespace engine
