/*
 * Gathers the drawable sub-meshes of many renderers into groups of one look and joins each group's
 * triangles in one buffer. Refresh drives it: Collect lists the sub-meshes with a hash for each,
 * and while the hash over all of them stays the same, nothing more is done. Otherwise groups that
 * lost a member are dropped, FindLoose picks the members without a group, and JoinLoose builds new
 * groups from them. AddBoneRows has to deliver matrices in the order in which AddMembers gave out
 * the bones, as the joined vertices refer to them by number.
 */
#include "engine/display/MergedMeshes.h"

#include "engine/core/Transform.h"
#include "engine/display/MeshRenderer.h"
#include "engine/display/SceneShaders.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <glm/geometric.hpp>
#include <numeric>
#include <thread>
#include <tuple>

namespace engine {

namespace {

constexpr uint32_t kVersion = 1; // of buffers that are written once
// In one group, unless a single piece has more: what comes or goes has no more than that joined anew.
constexpr size_t kMostTriangles = 12000;

constexpr uint64_t kFirstHash = 14695981039346656037u;
// The order of the values matters, since each is mixed into the product of those before it.
uint64_t AddToHash(uint64_t hash, uint64_t value) {
    return (hash ^ value) * 1099511628211u;
}

// Near triangles first, by steps of distance: that hides nearly as much as an exact order and takes a small part of the time.
void SortTriangles(std::vector<uint32_t>& indices, const std::vector<float>& distances) {
    constexpr size_t kSteps = 256;
    if (indices.empty())
        return;
    const std::vector<uint32_t> unsorted = indices;
    const auto reach = std::ranges::minmax(distances);
    // The lower bound keeps the division finite when all vertices are equally far away. With
    // distances from 10 to 61, steps is 255 / 51 = 5, and a triangle at a mean of 20 falls into
    // step 50.
    const float steps = float(kSteps - 1) / std::max(reach.max - reach.min, 0.001f);
    const auto stepOf = [&](size_t first) { // broken files have places that are no numbers
        const float sum = distances[unsorted[first]] + distances[unsorted[first + 1]] + distances[unsorted[first + 2]];
        // fmax returns its other operand for a NaN, so such a triangle lands in step 0 and not at
        // an index out of range.
        return size_t(std::fmin(std::fmax((sum / 3 - reach.min) * steps, 0.f), float(kSteps - 1)));
    };
    std::array<size_t, kSteps + 1> places{}; // where the triangles of each step begin
    for (size_t i = 0; i < unsorted.size(); i += 3)
        ++places[stepOf(i) + 1];
    // Counts were entered one slot further on, so the running sum leaves in each slot the
    // triangles before that step: counts 2, 0, 3 give the beginnings 0, 2, 2.
    std::partial_sum(places.begin(), places.end(), places.begin());
    for (size_t i = 0; i < unsorted.size(); i += 3)
        std::copy_n(&unsorted[i], 3, &indices[places[stepOf(i)]++ * 3]);
}

Mesh::BoneWeights MoveBones(const Mesh& mesh, size_t vertex, size_t boneCount, size_t firstBone) {
    Mesh::BoneWeights weights{{}, {1}};
    if (boneCount > 1 && vertex < mesh.weights.size())
        weights = mesh.weights[vertex];
    // Held to the piece's own bones, as a larger number would take the matrix of another piece:
    // with 3 bones from 10 on, bone 7 becomes 2 + 10 = 12.
    for (uint8_t& bone : weights.bones)
        bone = uint8_t(std::min<size_t>(bone, boneCount - 1) + firstBone);
    return weights;
}

} // namespace

bool MergedMeshes::Has(const MeshRenderer& renderer) {
    return renderer.m_isMerged;
}

bool MergedMeshes::IsFaded(const Material& material) {
    return material.blend != Material::Blend::Opaque && material.GetColour("_BaseColor").a <= 0;
}

void MergedMeshes::AddBoneRows(const Group& group, const Vector3& eye, std::vector<Vector4>& rows) {
    for (const Piece& piece : group.pieces) {
        const MeshRenderer* const renderer = piece.renderer.Get();
        if (renderer && renderer->IsActiveAndEnabled() && renderer->GetMesh())
            renderer->AddBoneRows(eye, rows);
        // Zeros stand in for what a missing or inactive renderer did not add, so that the rows of
        // later pieces stay in place. Pieces that end at bones 1 and 5 end at rows 3 and 15. This
        // counts from the start of rows, which must be empty at the call.
        rows.resize(piece.lastBone * 3, Vector4(0));
    }
}

MergedMeshes::Look MergedMeshes::GetLook(const Material& material, int layer, bool isSkinned) {
    return {layer,
            isSkinned,
            material.order,
            material.blend,
            material.isTwoSided,
            material.shader,
            material.GetTexture("_MainTex").Get()};
}

// Needs members sorted by look and then by material. The first one is taken however large it is,
// so only empty input gives an empty result, and the loop in JoinLoose gets on with each round.
std::span<const MergedMeshes::Member> MergedMeshes::FindGroup(std::span<const Member> members) {
    int surfaces = 0;
    size_t bones = 0, triangles = 0, count = 0;
    for (; count < members.size() && members[count].look == members.front().look; ++count) {
        const Member& member = members[count];
        const std::span<const Member> before = members.first(count);
        surfaces += before.empty() || member.material != before.back().material;
        // Sub-meshes of one renderer share its bones, which count once. With different materials
        // they may stand apart, hence the search through all members before.
        bones += std::ranges::find(before, member.renderer, &Member::renderer) == before.end() ? member.boneCount : 0;
        triangles += member.triangleCount;
        // The totals include the member at hand, which stays out if they are too high: after 7000
        // triangles, one of 6000 makes 13000 and begins the next group.
        if (count && (surfaces > kMostSurfaces || bones > kMostBones || triangles > kMostTriangles))
            break;
    }
    return members.first(count);
}

std::vector<MergedMeshes::Source> MergedMeshes::AddMembers(std::span<const Member> members, Group& group) {
    std::vector<Source> sources;
    const Material* last = nullptr;
    group.look = members.front().look;
    for (const Member& member : members) {
        group.members.push_back(member.id);
        group.triangleCount += member.triangleCount;
        if (std::exchange(last, member.material) != member.material)
            group.materials.push_back(member.renderer->GetMaterials()[member.part]);
        auto piece = std::ranges::find(group.pieces, member.renderer, [](const Piece& each) { return each.renderer.Get(); });
        if (piece == group.pieces.end()) {
            // Bones are numbered through the whole group: after a piece with 1 bone, one with 4
            // gets lastBone 5 and so firstBone 1.
            const size_t bones = group.pieces.empty() ? 0 : group.pieces.back().lastBone;
            piece = group.pieces.insert(piece, {member.renderer, bones + member.boneCount});
        }
        sources.push_back({member.renderer->GetMesh().Get(), member.part, member.boneCount, piece->lastBone - member.boneCount,
                           uint8_t(group.materials.size() - 1), member.renderer->GetTransform().GetWorldMatrix()});
    }
    // Refresh passes this list to std::ranges::includes, which needs it sorted.
    std::ranges::sort(group.members);
    return sources;
}

std::shared_ptr<const MeshBuffers::Packed> MergedMeshes::Join(const std::vector<Source>& sources, const Vector3& eye,
                                                              Group& group) {
    Mesh merged;
    std::vector<uint32_t>& triangles = merged.parts.emplace_back();
    std::vector<uint32_t> places;
    std::vector<float> distances; // of the vertices
    Vector3 sum(0, 0, 0);
    for (const Source& source : sources) {
        const Mesh& mesh = *source.mesh;
        // Starts over for each source, so vertices are shared within a member but not between
        // members.
        places.assign(mesh.positions.size(), ~0u);
        for (const uint32_t index : mesh.parts[source.part]) {
            if (places[index] == ~0u) { // vertices of other sub-meshes stay behind
                places[index] = uint32_t(merged.positions.size());
                // Stored as the mesh has it; the world place below serves only for distances and
                // the middle. That lets a piece move without a new join.
                merged.positions.push_back(mesh.positions[index]);
                merged.normals.push_back(index < mesh.normals.size() ? mesh.normals[index] : Vector3(0, 0, 1));
                merged.colours.push_back(index < mesh.colours.size() ? mesh.colours[index] : Colour());
                merged.uvs[0].push_back(index < mesh.uvs[0].size() ? mesh.uvs[0][index] : Vector2(0, 0));
                merged.weights.push_back(MoveBones(mesh, index, source.boneCount, source.firstBone));
                merged.surfaces.push_back(source.surface);
                const Vector3 place = source.world * Vector4(mesh.positions[index], 1);
                distances.push_back(glm::distance(place, eye));
                sum += place;
            }
            triangles.push_back(places[index]);
        }
    }
    group.middle = sum / float(std::max<size_t>(distances.size(), 1));
    if (group.look.blend == Material::Blend::Opaque)
        SortTriangles(triangles, distances);
    return MeshBuffers::Pack(merged);
}

// A new place has most of its triangles joined by other threads.
void MergedMeshes::JoinLoose(const Vector3& eye) {
    constexpr size_t kWorthAThread = 2000; // triangles
    struct Task {
        Group& group;
        std::vector<Source> sources;
        std::shared_ptr<const MeshBuffers::Packed> mesh;
    };
    std::vector<Task> tasks;
    size_t triangles = 0;
    // Each round takes off as many members as the new group got. Groups are held by pointer, so
    // the references in tasks outlast the growth of m_groups.
    for (std::span<const Member> left = m_loose; !left.empty(); left = left.subspan(m_groups.back()->members.size())) {
        Group& group = *m_groups.emplace_back(std::make_unique<Group>());
        tasks.push_back({group, AddMembers(FindGroup(left), group), nullptr});
        triangles += group.triangleCount;
    }
    std::atomic<size_t> next = 0;
    const auto join = [&] {
        // The counter hands each task to exactly one thread, which alone writes to its mesh and
        // group.
        for (size_t i = next++; i < tasks.size(); i = next++)
            tasks[i].mesh = Join(tasks[i].sources, eye, tasks[i].group);
    };
    {
        std::vector<std::jthread> helpers;
        // This thread counts too: 9000 triangles in 6 tasks on 8 hardware threads give min(6, 4,
        // 8) = 4, so 3 helpers. A hardware count of 0, for unknown, leaves all the work to this
        // thread.
        while (helpers.size() + 1 <
               std::min({tasks.size(), triangles / kWorthAThread, size_t(std::thread::hardware_concurrency())}))
            helpers.emplace_back(join);
        join();
    }
    // The jthreads were joined at the end of the block above, so every mesh is ready. Uploading
    // stays on the calling thread, as other threads do not have its GL context.
    for (const Task& task : tasks)
        task.group.buffers.Upload(*task.mesh, kVersion);
}

void MergedMeshes::Collect(std::span<MeshRenderer* const> renderers) {
    m_members.clear();
    for (MeshRenderer* renderer : renderers) {
        const size_t boneCount = renderer->GetMesh() ? renderer->CountSharedBones() : 0;
        renderer->m_isMerged = boneCount > 0;
        const size_t count = boneCount ? std::min(renderer->GetMaterials().size(), renderer->GetMesh()->parts.size()) : 0;
        for (size_t part = 0; part < count; ++part) {
            const Material* const material = renderer->GetMaterials()[part].Get();
            const Mesh& mesh = *renderer->GetMesh();
            if (!material || mesh.parts[part].empty() || IsFaded(*material))
                continue;
            const int layer = renderer->GetObject().GetLayer();
            // The id leaves out the transform, so moving a piece does not break up its group,
            // while a new mesh version, layer, bone count or material does.
            uint64_t hash = kFirstHash;
            for (const uint64_t value : {uint64_t(renderer->GetId().slot) << 32 | renderer->GetId().generation,
                                         uint64_t(mesh.GetVersion()) << 32 | uint32_t(layer), uint64_t(part) << 32 | boneCount,
                                         uint64_t(reinterpret_cast<uintptr_t>(material))})
                hash = AddToHash(hash, value);
            m_members.push_back({hash, {}, material, boneCount, mesh.parts[part].size() / 3, renderer, part});
        }
    }
}

// Those of the members that no group has.
void MergedMeshes::FindLoose() {
    std::vector<uint64_t> known;
    for (const auto& group : m_groups)
        known.insert(known.end(), group->members.begin(), group->members.end());
    std::ranges::sort(known);
    m_loose.clear();
    std::ranges::copy_if(m_members, std::back_inserter(m_loose),
                         [&](const Member& member) { return !std::ranges::binary_search(known, member.id); });
}

void MergedMeshes::Refresh(std::span<MeshRenderer* const> renderers, const Vector3& eye) {
    Collect(renderers);
    // Taken before the members are sorted, so a mere change in the order of renderers also gets
    // past the return below; the ids are then the same and the groups stay.
    uint64_t everything = kFirstHash;
    for (const Member& member : m_members)
        everything = AddToHash(everything, member.id);
    const bool isLost = !m_groups.empty() && !m_groups.front()->buffers.Has(kVersion); // with the card's memory
    if (std::exchange(m_signature, everything) == everything && !isLost)
        return;

    for (Member& member : m_members)
        member.look = GetLook(*member.material, member.renderer->GetObject().GetLayer(), member.boneCount > 1);
    std::ranges::sort(m_members, {}, &Member::id);
    // Both lists are sorted by id here. One changed member drops the whole group, and its other
    // members become loose.
    std::erase_if(m_groups, [&](const auto& group) {
        return isLost || !std::ranges::includes(m_members, group->members, {}, &Member::id);
    });
    FindLoose();
    const auto wantsMore = [&](const auto& group) {
        // Keeps small groups from piling up: one of 5000 triangles is dissolved when a piece of
        // the same look arrives, so that both can be joined together, while one of 6000 stays.
        return group->triangleCount < kMostTriangles / 2 &&
               std::ranges::find(m_loose, group->look, &Member::look) != m_loose.end();
    };
    // The members of dissolved groups must be listed as loose too, or they would end up in no
    // group.
    if (std::erase_if(m_groups, wantsMore))
        FindLoose();
    const auto keyOf = [](const Member& member) {
        // Look comes first because FindGroup takes a run of one look, then the material, so that
        // each needs few surfaces.
        return std::tuple(member.look, member.material, member.renderer->GetId().slot, member.part);
    };
    std::ranges::sort(m_loose, {}, keyOf);
    JoinLoose(eye);
}

} // namespace engine
