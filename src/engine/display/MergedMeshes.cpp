#include "engine/display/MergedMeshes.h"

#include "engine/core/Transform.h"
#include "engine/display/MeshRenderer.h"

#include <algorithm>
#include <array>
#include <glm/geometric.hpp>
#include <numeric>
#include <tuple>

namespace engine {

uint64_t MergedMeshes::GetSignature(std::span<const Member> members) {
    uint64_t hash = 14695981039346656037u;
    for (const Member& member : members)
        for (const uint64_t value :
             {uint64_t(member.renderer->GetId().slot) << 32 | member.renderer->GetId().generation,
              uint64_t(member.renderer->GetTransform().GetVersion()) << 32 | member.renderer->GetMesh()->GetVersion(),
              uint64_t(member.part) << 32 | uint32_t(member.layer), uint64_t(reinterpret_cast<uintptr_t>(member.material))})
            hash = (hash ^ value) * 1099511628211u;
    return hash;
}

void MergedMeshes::Merge(Group& group, std::span<const Member> members, const Vector3& eye) {
    auto merged = std::make_unique<Mesh>();
    std::vector<uint32_t>& triangles = merged->parts.emplace_back();
    static std::vector<uint32_t> places;
    size_t vertices = 0, corners = 0;
    for (const Member& member : members) {
        vertices += member.renderer->GetMesh()->positions.size();
        corners += member.renderer->GetMesh()->parts[member.part].size();
    }
    vertices = std::min(vertices, corners);
    merged->positions.reserve(vertices);
    merged->normals.reserve(vertices);
    merged->colours.reserve(vertices);
    merged->uvs[0].reserve(vertices);
    triangles.reserve(corners);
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

// By steps of distance: that hides nearly as much as an exact order and takes a small part of the time.
void MergedMeshes::SortTriangles(Group& group, const Vector3& eye) {
    constexpr size_t kSteps = 256;
    static std::vector<float> distances;
    static std::vector<uint32_t> unsorted;
    std::vector<uint32_t>& indices = group.mesh->parts[0];
    const std::vector<Vector3>& positions = group.mesh->positions;
    if (indices.empty())
        return;
    unsorted = indices;
    distances.clear();
    Vector3 sum(0, 0, 0);
    for (size_t i = 0; i < indices.size(); i += 3) {
        const Vector3 middle = (positions[indices[i]] + positions[indices[i + 1]] + positions[indices[i + 2]]) / 3.f;
        distances.push_back(glm::distance(middle + group.origin, eye));
        sum += middle;
    }
    group.middle = group.origin + sum / float(distances.size());

    const auto reach = std::ranges::minmax(distances);
    const float steps = float(kSteps - 1) / std::max(reach.max - reach.min, 0.001f);
    const auto stepOf = [&](float distance) { // broken files have places that are no numbers
        return size_t(std::fmin(std::fmax((distance - reach.min) * steps, 0.f), float(kSteps - 1)));
    };
    std::array<size_t, kSteps + 1> places{}; // where the triangles of each step begin
    for (const float distance : distances)
        ++places[stepOf(distance) + 1];
    std::partial_sum(places.begin(), places.end(), places.begin());
    for (size_t i = 0; i < distances.size(); ++i)
        std::copy_n(&unsorted[i * 3], 3, &indices[places[stepOf(distances[i])]++ * 3]);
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
    const uint64_t everything = GetSignature(m_members);
    if (std::exchange(m_signature, everything) == everything)
        return;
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
