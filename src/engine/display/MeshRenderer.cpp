/*
 * Holds the mesh and materials of an object and hands the renderer what it draws. Enabling and
 * disabling keep one shared list of renderers up to date, which GetVisible shows. Materials are
 * shared until GetOwnMaterial copies one; m_ownsMaterial, kept as long as m_materials, remembers
 * which entries are copies.
 */
#include "engine/display/MeshRenderer.h"

#include "engine/core/Transform.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {
std::vector<MeshRenderer*>& Visible() {
    // Never deleted, so renderers that are disabled while the program ends still find it.
    static auto* visible = new std::vector<MeshRenderer*>;
    return *visible;
}
} // namespace

void MeshRenderer::Describe(Describer<MeshRenderer>& type) {
    type.Base<Component>()
        .Property<&MeshRenderer::GetMesh, &MeshRenderer::SetMesh>("mesh")
        .Property<&MeshRenderer::GetMaterials, &MeshRenderer::SetMaterials>("materials");
}

void MeshRenderer::SetMesh(Asset<Mesh> mesh) {
    m_mesh = std::move(mesh);
}

void MeshRenderer::SetMaterials(std::vector<Asset<Material>> materials) {
    m_materials = std::move(materials);
    m_ownsMaterial.assign(m_materials.size(), false);
}

void MeshRenderer::SetMaterial(size_t index, Asset<Material> material) {
    if (m_materials.size() <= index) {
        m_materials.resize(index + 1);
        m_ownsMaterial.resize(index + 1);
    }
    m_materials[index] = std::move(material);
    m_ownsMaterial[index] = false;
}

Material* MeshRenderer::GetOwnMaterial(size_t index) {
    if (index >= m_materials.size() || !m_materials[index])
        return nullptr;
    // Copies on the first call only; later calls give the same copy, with its changes.
    if (!std::exchange(m_ownsMaterial[index], true))
        m_materials[index] = Asset<Material>(std::make_shared<Material>(*m_materials[index]));
    return m_materials[index].Get();
}

std::span<MeshRenderer* const> MeshRenderer::GetVisible() {
    return Visible();
}

const MeshBuffers& MeshRenderer::GetBuffers() {
    return m_mesh->GetBuffers();
}

void MeshRenderer::AddBoneRows(const Vector3& eye, std::vector<Vector4>& rows) const {
    AddRows(GetTransform().GetWorldMatrix(), eye, rows);
}

void MeshRenderer::AddRows(Matrix4 matrix, const Vector3& eye, std::vector<Vector4>& rows) {
    // Done before the rows are written, so they are relative to the eye: x 1005 seen from x 1000
    // gives 5.
    matrix[3] -= Vector4(eye, 0);
    for (int row = 0; row < 3; ++row)
        rows.emplace_back(matrix[0][row], matrix[1][row], matrix[2][row], matrix[3][row]);
}

void MeshRenderer::WhenEnabled() {
    m_isMerged = false;
    Visible().push_back(this);
}

void MeshRenderer::WhenDisabled() {
    // The list has no order, so the last one fills the gap and nothing has to shift.
    const auto place = std::find(Visible().begin(), Visible().end(), this);
    *place = Visible().back();
    Visible().pop_back();
}

} // namespace engine
