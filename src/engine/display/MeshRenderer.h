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

    // Whether it has stood still for so long that it may be merged with others. Counts a frame.
    virtual bool RefreshRest();
    bool IsResting() const { return m_isResting; }

    // All that are switched on, in no order.
    static std::span<MeshRenderer* const> GetVisible();

    // For the renderer: what to draw, and the matrices of its bones relative to the eye, three rows each.
    virtual const MeshBuffers& GetBuffers();
    virtual void AddBoneRows(const Vector3& /*eye*/, std::vector<Vector4>& /*rows*/) const {}
    virtual void AddObstacleRows(const Vector3& /*eye*/, std::vector<Vector4>& /*rows*/) const {}

    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    Asset<Mesh> m_mesh;
    std::vector<Asset<Material>> m_materials;
    std::vector<uint8_t> m_ownsMaterial;
    bool m_isResting = false;
    uint64_t m_restVersion = 0; // of place and mesh
    int m_restFrames = 0;
    int m_restNeeded = 10; // grows when it moves again
};

} // namespace engine
