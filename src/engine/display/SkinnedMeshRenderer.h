// Shows a mesh that follows bones and can take on other forms: characters and their clothes.
#pragma once
#include "engine/display/MeshRenderer.h"

#include <array>

namespace engine {

class SkinnedMeshRenderer final : public MeshRenderer {
public:
    static void Describe(Describer<SkinnedMeshRenderer>& type);

    void SetMesh(Asset<Mesh> mesh) override;
    // In the order of the mesh's bind poses. Bones are ordinary objects.
    const std::vector<Ref<SceneObject>>& GetBones() const { return m_bones; }
    void SetBones(std::vector<Ref<SceneObject>> bones) { m_bones = std::move(bones); }

    // How far the mesh has taken on one of its blend shapes: 0 not at all, 1 wholly. Unknown ones are left out.
    float GetBlendWeight(size_t shape) const { return shape < m_blendWeights.size() ? m_blendWeights[shape] : 0; }
    void SetBlendWeight(size_t shape, float weight);
    int FindBlendShape(std::string_view name) const; // -1 for none

    // Somebody's leg, say: a line with a thickness. What of the mesh would pass through it gives way, in that one direction.
    struct Obstacle {
        Vector3 from;
        Vector3 to;
        float radius;
    };
    static constexpr size_t kObstacles = 4;
    void SetObstacles(const Vector3& direction, const std::array<Obstacle, kObstacles>& obstacles);
    void ClearObstacles() { m_obstacleRows.clear(); }

    // The mesh as it stands now, in the space of this object: for rays, and for clothes cut to fit.
    Mesh BakeMesh() const;

    size_t CountSharedBones() const override;
    const MeshBuffers& GetBuffers() override;
    void AddBoneRows(const Vector3& eye, std::vector<Vector4>& rows) const override;
    void AddObstacleRows(const Vector3& eye, std::vector<Vector4>& rows) const override;

private:
    Matrix4 GetBoneMatrix(size_t bone) const;
    void Blend(std::vector<Vector3>& positions, std::vector<Vector3>& normals) const;

    std::vector<Ref<SceneObject>> m_bones;
    std::vector<float> m_blendWeights;
    std::vector<Vector4> m_obstacleRows; // as the shader wants them, but in the world
    uint32_t m_blendVersion = 0;         // of the weights
    uint32_t m_blendedMesh = 0;          // what the buffers below were made from
    uint32_t m_blendedVersion = 0;
    uint32_t m_uploadVersion = 0;
    MeshBuffers m_blendedBuffers;
};

} // namespace engine
