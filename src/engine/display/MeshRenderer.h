// Shows a mesh at the place of its object.
#pragma once
#include "engine/core/Component.h"
#include "engine/display/Material.h"
#include "engine/display/Mesh.h"

#include <memory>
#include <span>
#include <vector>

namespace engine {

class MeshRenderer : public Component {
public:
    static void Describe(Describer<MeshRenderer>& type);

    const Asset<Mesh>& GetMesh() const { return m_mesh; }
    virtual void SetMesh(Asset<Mesh> mesh);
    // One for each sub-mesh; a sub-mesh without one isn't drawn.
    const std::vector<Asset<Material>>& GetMaterials() const { return m_materials; }
    void SetMaterials(std::vector<Asset<Material>> materials);
    void SetMaterial(size_t index, Asset<Material> material);
    // A material that this renderer alone uses: a copy of the shared one from the first call on. None when there is none.
    Material* GetOwnMaterial(size_t index);

    // All that are switched on, in no order.
    static std::span<MeshRenderer* const> GetVisible();

    // For the renderer: what to draw, and the matrices of its bones relative to the eye, three rows each. What has no bones is
    // one.
    virtual const MeshBuffers& GetBuffers();
    virtual void AddBoneRows(const Vector3& eye, std::vector<Vector4>& rows) const;
    virtual void AddObstacleRows(const Vector3& /*eye*/, std::vector<Vector4>& /*rows*/) const {}

    // How many bones it brings along into a draw call that it shares with others. None: it has one of its own.
    virtual size_t CountSharedBones() const { return 1; }

    void WhenEnabled() override;
    void WhenDisabled() override;

protected:
    static void AddRows(Matrix4 matrix, const Vector3& eye, std::vector<Vector4>& rows);

private:
    friend class MergedMeshes;
    Asset<Mesh> m_mesh;
    std::vector<Asset<Material>> m_materials;
    std::vector<uint8_t> m_ownsMaterial;
    bool m_isMerged = false;
};

} // namespace engine
