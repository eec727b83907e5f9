#include "engine/display/MergedMeshes.h"

#include "engine/core/Transform.h"
#include "engine/display/MeshRenderer.h"

#include <algorithm>
#include <array>
#include <glm/geometric.hpp>
#include <tuple>

namespace engine {

uint64_t MergedMeshes::GetSignature(std::span<const Member> members) {
    uint64_t hash = 14695981039346656037u;
    for (const Member& member : members)
        for (const uint64_t value :
             {uint64_t(member.renderer->GetId().slot) << 32 | member.renderer->GetId().generation,
              uint64_t(member.renderer->GetTransform().GetVersion()) << 32 | member.renderer->GetMesh()->GetVersion(),
              uint64_t(member.part)})
            hash = (hash ^ value) * 1099511628211u;
    return hash;
}

void MergedMeshes::Merge(Group& group, std::span<const Member> members, const Vector3& eye) {
    auto merged = std::make_unique<Mesh>();
    std::vector<uint32_t>& triangles = merged->parts.emplace_back();
    std::vector<uint32_t> places;
    group.origin = members.front().renderer->GetTransform().GetPosition();
    for (const Member& member : members) {
        const Mesh& mesh = *member.renderer->GetMesh();
        const Matrix4& world = member.renderer->GetTransform().GetWorldMatrix();
        places.assign(mesh.positions.size(), ~0u);
        for (const uint32_t index : mesh.parts[member.part]) {
            if (places[index] == ~0u) { // vertices of other sub-meshes stay behind
                places[index] = uint32_t(merged->positions.size());
                merged->positions.push_back(Vector3(world * Vector4(mesh.positions[index], 1)) - group.origin);
                const Vector3 normal = index < mesh.normals.size() ? mesh.normals[index] : Vector3(0, 0, 1);
                merged->normals.push_back(glm::normalize(Vector3(world * Vector4(normal, 0))));
                merged->colours.push_back(index < mesh.colours.size() ? mesh.colours[index] : Colour());
                merged->uvs[0].push_back(index < mesh.uvs[0].size() ? mesh.uvs[0][index] : Vector2(0, 0));
            }
            triangles.push_back(places[index]);
        }
    }
    merged->MarkChanged();
    group.mesh = std::move(merged);
    SortTriangles(group, eye);
}

void MergedMeshes::SortTriangles(Group& group, const Vector3& eye) {
    using Triangle = std::array<uint32_t, 3>;
    std::vector<uint32_t>& indices = group.mesh->parts[0];
    const std::vector<Vector3>& positions = group.mesh->positions;
    std::vector<std::pair<float, Triangle>> triangles;
    triangles.reserve(indices.size() / 3);
    Vector3 sum(0, 0, 0);
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        const Triangle corners{indices[i], indices[i + 1], indices[i + 2]};
        const Vector3 middle = (positions[corners[0]] + positions[corners[1]] + positions[corners[2]]) / 3.f + group.origin;
        triangles.emplace_back(glm::distance(middle, eye), corners);
        sum += middle;
    }
    if (triangles.empty())
        return;
    group.middle = sum / float(triangles.size());
    std::ranges::sort(triangles);
    indices.clear();
    for (const auto& [distance, corners] : triangles)
        indices.insert(indices.end(), corners.begin(), corners.end());
}

void MergedMeshes::Refresh(std::span<MeshRenderer* const> renderers, const Vector3& eye) {
    m_members.clear();
    for (MeshRenderer* renderer : renderers) {
        if (!renderer->RefreshRest())
            continue;
        const size_t count = std::min(renderer->GetMaterials().size(), renderer->GetMesh()->parts.size());
        for (size_t part = 0; part < count; ++part)
            if (const Material* material = renderer->GetMaterials()[part].Get())
                m_members.push_back({material, renderer->GetObject().GetLayer(), renderer, part});
    }
    const auto keyOf = [](const Member& member) {
        return std::tuple(member.material, member.layer, member.renderer->GetId().slot, member.part);
    };
    std::sort(m_members.begin(), m_members.end(), [&](const Member& a, const Member& b) { return keyOf(a) < keyOf(b); });

    size_t used = 0;
    for (auto first = m_members.begin(); first != m_members.end();) {
        const auto last = std::find_if(first, m_members.end(), [&](const Member& member) {
            return member.material != first->material || member.layer != first->layer;
        });
        const std::span<const Member> members(first, last);
        const uint64_t signature = GetSignature(members);
        const auto found = std::find_if(m_groups.begin() + ptrdiff_t(used), m_groups.end(), [&](const Group& group) {
            return group.material.Get() == first->material && group.layer == first->layer;
        });
        if (found == m_groups.end())
            m_groups.insert(m_groups.begin() + ptrdiff_t(used),
                            Group{first->renderer->GetMaterials()[first->part], first->layer, 0, {}, {}, {}});
        else
            std::swap(*found, m_groups[used]);
        Group& group = m_groups[used++];
        if (group.signature != signature)
            Merge(group, members, eye);
        group.signature = signature;
        first = last;
    }
    m_groups.resize(used);
}

} // namespace engine
