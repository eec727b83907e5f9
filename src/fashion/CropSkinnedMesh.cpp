/*
 * Edits skinned meshes once when their components start, on a copy, so that whatever else uses the
 * same mesh keeps it unchanged. One component drops triangles by where their centre lies, the
 * other copies normals between vertices that nearly coincide. Both compare the stored vertex
 * positions as they are, without a transform or a pose.
 */
#include "fashion/CropSkinnedMesh.h"

#include "engine/core/Log.h"
#include "engine/core/Transform.h"
#include "engine/display/SkinnedMeshRenderer.h"

#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>

namespace game {

using engine::Mesh;
using engine::Vector3;

namespace {

// A copy that only this renderer shows.
std::shared_ptr<Mesh> TakeOwnMesh(engine::SkinnedMeshRenderer& renderer) {
    // The renderer and the caller share this copy, so later edits reach what is shown; both
    // callers end with MarkChanged for that reason.
    const auto own = std::make_shared<Mesh>(*renderer.GetMesh());
    renderer.SetMesh(engine::Asset<Mesh>(own));
    return own;
}

std::vector<size_t> FindWithin(const Mesh& mesh, const Vector3& low, const Vector3& high) {
    std::vector<size_t> found;
    // The shorter list sets the end, so an index found is valid for positions and normals alike.
    // Both comparisons are strict: a vertex exactly on a bound is left out, and equal bounds find
    // nothing.
    for (size_t i = 0; i < std::min(mesh.positions.size(), mesh.normals.size()); ++i)
        if (glm::all(glm::greaterThan(mesh.positions[i], low)) && glm::all(glm::lessThan(mesh.positions[i], high)))
            found.push_back(i);
    return found;
}

} // namespace

void CropSkinnedMesh::Describe(engine::Describer<CropSkinnedMesh>& type) {
    type.Base<Component>().Field<&CropSkinnedMesh::m_smr>("m_smr").Field<&CropSkinnedMesh::m_clipCube>("m_clipCube");
}

void CropSkinnedMesh::WhenStarted() {
    if (!m_smr || !m_smr->GetMesh() || !m_clipCube)
        return;
    const Vector3 middle = m_clipCube->GetTransform().GetPosition();
    // Half the scale lies on each side of the middle: a scale of 0.4 reaches from -0.2 to +0.2
    // around it.
    const Vector3 reach = m_clipCube->GetTransform().GetLocalScale() / 2.f;
    m_clipCube->SetActive(false);
    Mesh& mesh = *TakeOwnMesh(*m_smr);
    std::vector<uint32_t> kept;
    for (const std::vector<uint32_t>& part : mesh.parts)
        for (size_t i = 0; i + 2 < part.size(); i += 3) {
            // The centre alone decides, and triangles go or stay whole: one with a single corner
            // in the box can stay, and one that is removed can leave a jagged edge outside the
            // box.
            const Vector3 centre = (mesh.positions[part[i]] + mesh.positions[part[i + 1]] + mesh.positions[part[i + 2]]) / 3.f;
            if (!glm::all(glm::lessThanEqual(glm::abs(centre - middle), reach)))
                kept.insert(kept.end(), part.begin() + ptrdiff_t(i), part.begin() + ptrdiff_t(i) + 3);
        }
    engine::Log("NEW TRI COUNT " + std::to_string(kept.size() / 3));
    // What is left of all parts becomes a single part. The vertices stay where they are, so the
    // kept indices still fit.
    mesh.parts = {std::move(kept)};
    mesh.MarkChanged();
}

void CharacterNormalAlign::Describe(engine::Describer<CharacterNormalAlign>& type) {
    type.Base<Component>()
        .Field<&CharacterNormalAlign::m_smr_A>("m_smr_A")
        .Field<&CharacterNormalAlign::m_smr_B>("m_smr_B")
        .Field<&CharacterNormalAlign::m_boundsMin>("m_boundsMin")
        .Field<&CharacterNormalAlign::m_boundsMax>("m_boundsMax")
        .Field<&CharacterNormalAlign::m_tolerance>("m_tolerance");
}

void CharacterNormalAlign::Align() {
    if (!m_smr_A || !m_smr_B || !m_smr_A->GetMesh() || !m_smr_B->GetMesh())
        return;
    const Mesh& giver = *m_smr_A->GetMesh();
    Mesh& taker = *TakeOwnMesh(*m_smr_B);
    const std::vector<size_t> given = FindWithin(giver, m_boundsMin, m_boundsMax);
    const std::vector<size_t> taking = FindWithin(taker, m_boundsMin, m_boundsMax);
    // Each vertex of one list meets each of the other, so tight bounds keep this cheap. If several
    // givers are near enough, the last one in the list sets the normal. A tolerance of 0 matches
    // nothing, as no distance is below it.
    for (const size_t a : given)
        for (const size_t b : taking)
            if (glm::distance(giver.positions[a], taker.positions[b]) < m_tolerance)
                taker.normals[b] = giver.normals[a];
    taker.MarkChanged();
}

} // namespace game
