/*
 * Cuts a mesh along the surface of a volume and drops what lies inside, spread over several
 * frames. Each triangle is tested along its edges in both directions; it passes whole, is replaced
 * by its outer pieces, or vanishes. Edges that lost both ends are marked, the mark spreads over
 * shared edges, and marked triangles are left out at the end. The mesh is written only after the
 * last pause, and its old vertices stay, so old indices remain valid.
 */
#include "fashion/MeshClipper.h"

#include <algorithm>
#include <cstring>
#include <glm/geometric.hpp>

namespace game {

using engine::Mesh;
using engine::Vector3;

namespace {

constexpr size_t kTrianglesAtATime = 600;

// The order counts: Join(1, 2) and Join(2, 1) differ, so ClipEdge can tell the two ways along an
// edge apart. GetEdgeID sorts first to lose that difference.
uint64_t Join(uint32_t first, uint32_t second) {
    return uint64_t(second) << 32 | first;
}

engine::Colour Blend(const engine::Colour& a, const engine::Colour& b, float part) {
    return engine::Lerp(a, b, part);
}
template <class Vector>
Vector Blend(const Vector& a, const Vector& b, float part) {
    return engine::Lerp(a, b, part);
}
Mesh::BoneWeights Blend(const Mesh::BoneWeights& a, const Mesh::BoneWeights& b, float part) {
    return BoneWeightLerper::Lerp(a, b, part);
}

} // namespace

Mesh::BoneWeights BoneWeightLerper::Lerp(const Mesh::BoneWeights& a, const Mesh::BoneWeights& b, float fraction) {
    struct Entry {
        uint8_t bone;
        float weight;
    };
    std::array<Entry, 8> entries;
    size_t count = 0;
    const auto add = [&](const Mesh::BoneWeights& weights, float factor) {
        for (size_t i = 0; i < 4; ++i) {
            const float weight = weights.weights[i] * factor;
            if (weight <= 0)
                continue;
            const auto end = entries.begin() + ptrdiff_t(count);
            const auto found =
                std::find_if(entries.begin(), end, [&](const Entry& entry) { return entry.bone == weights.bones[i]; });
            if (found != end)
                found->weight += weight;
            else
                entries[count++] = {weights.bones[i], weight};
        }
    };
    add(a, 1 - fraction);
    add(b, fraction);
    std::sort(entries.begin(), entries.begin() + ptrdiff_t(count),
              [](const Entry& one, const Entry& other) { return one.weight > other.weight; });
    // Dropping the weakest bones takes weight away, so the rest is scaled back to a sum of 1. Of
    // 0.32, 0.24, 0.2, 0.16 and 0.08 the last goes, the sum is 0.92 and 0.32 becomes about 0.35.
    count = std::min<size_t>(count, 4);
    float sum = 0;
    for (size_t i = 0; i < count; ++i)
        sum += entries[i].weight;
    Mesh::BoneWeights result;
    for (size_t i = 0; i < count; ++i) {
        result.bones[i] = entries[i].bone;
        result.weights[i] = entries[i].weight / sum;
    }
    return result;
}

engine::Routine MeshClipper::Clip(std::shared_ptr<Mesh> mesh, std::shared_ptr<const IClippingVolume> volume, Islands islands) {
    // The shared pointers live as long as the routine and keep alive what the clipper refers to.
    // Nobody else may change the mesh between the pauses: its parts are walked here and its
    // positions were copied at the start.
    MeshClipper clipper(*mesh, *volume, islands);
    for (const std::vector<uint32_t>& part : mesh->parts) {
        for (size_t i = 0; i + 2 < part.size(); i += 3) {
            clipper.ClipTriangle(part[i], part[i + 1], part[i + 2]);
            if (i / 3 % kTrianglesAtATime == kTrianglesAtATime - 1)
                co_yield engine::NextFrame();
        }
        clipper.m_partEnds.push_back(clipper.m_newTris.size());
    }
    co_yield engine::NextFrame();
    clipper.SpreadInside();
    co_yield engine::NextFrame();
    clipper.AddNewVerts();
    mesh->parts = clipper.FinalTris();
    mesh->MarkChanged();
}

MeshClipper::MeshClipper(Mesh& mesh, const IClippingVolume& volume, Islands islands) :
    m_mesh(mesh), m_volume(volume), m_islands(islands), m_newVerts(mesh.positions),
    m_vertIDsDirect(mesh.positions.size(), kNone) {
    size_t corners = 0;
    for (const std::vector<uint32_t>& part : mesh.parts)
        corners += part.size();
    m_clipResults.reserve(corners * 2);
    m_newTris.reserve(corners / 3);
    m_edges.reserve(mesh.positions.size() * 2);
    m_vertIDs.reserve(mesh.positions.size());
}

size_t MeshClipper::PlaceHash::operator()(const Vector3& place) const {
    uint32_t bits[3];
    std::memcpy(bits, &place, sizeof bits);
    return (size_t(bits[0]) * 73856093) ^ (size_t(bits[1]) * 19349663) ^ (size_t(bits[2]) * 83492791);
}

// Vertices in one place get one number, so edges meet across seams. The number is remembered by
// index, in a list that is stretched once cuts have added vertices.
uint32_t MeshClipper::VertID(uint32_t index) {
    if (index >= m_vertIDsDirect.size())
        m_vertIDsDirect.resize(m_newVerts.size(), kNone);
    int& id = m_vertIDsDirect[index];
    if (id == kNone)
        id = int(m_vertIDs.try_emplace(m_newVerts[index], uint32_t(m_vertIDs.size())).first->second);
    return uint32_t(id);
}

uint64_t MeshClipper::GetEdgeID(uint32_t a, uint32_t b) {
    const uint32_t one = VertID(a);
    const uint32_t other = VertID(b);
    return Join(std::min(one, other), std::max(one, other));
}

// The new vertex where the way from outside to inside enters the volume.
int MeshClipper::ClipEdge(uint32_t outside, uint32_t inside) {
    // kNone goes in first, so a way that meets nothing is remembered too and costs only one ray.
    const auto [result, isNew] = m_clipResults.try_emplace(Join(outside, inside), kNone);
    if (!isNew)
        return result->second;
    const Vector3 start = m_newVerts[outside];
    const Vector3 way = m_newVerts[inside] - start;
    const float length = glm::length(way);
    if (!(length > 0))
        return kNone;
    const std::optional<float> enter = m_volume.Raycast(start, way / length, length);
    if (!enter || *enter < 0 || *enter > length)
        return kNone;
    // Both lists grow together, so cut k belongs to vertex k after those of the mesh. A hit at 0.5
    // on an edge of length 2 gives frac 0.25.
    m_cuts.push_back({outside, inside, *enter / length});
    m_newVerts.push_back(start + way * m_cuts.back().frac);
    return result->second = int(m_newVerts.size() - 1);
}

MeshClipper::EdgeInfo& MeshClipper::AddEdge(uint32_t a, uint32_t b, bool inside) {
    EdgeInfo& edge = m_edges[GetEdgeID(a, b)];
    edge.inside |= inside;
    return edge;
}

void MeshClipper::AddTriangle(const Triangle& triangle) {
    // A place in the edge lists is triangle times 3 plus corner, so place 7 is corner 1 of
    // triangle 2. m_nextOnEdge must get one entry for each corner to stay in step.
    const int index = int(m_newTris.size());
    m_newTris.push_back(triangle);
    for (size_t corner = 0; corner < 3; ++corner) {
        EdgeInfo& edge = AddEdge(triangle[corner], triangle[(corner + 1) % 3], false);
        m_nextOnEdge.push_back(std::exchange(edge.firstTriangle, index * 3 + int(corner)));
    }
}

// Adds what can be seen of the triangle b, c, d beyond the cut a before b. Gives the number of triangles.
int MeshClipper::ClipForward(uint32_t a, uint32_t b, int bc, uint32_t c, int cd, uint32_t d) {
    if (ClipEdge(a, b) != kNone)
        return 0;
    // Goes round from the cut by way of b, c and d until the next cut closes the outline. The
    // order of corners is kept, so the pieces face the way the triangle did.
    std::array<uint32_t, 5> polygon{a, b};
    size_t size = 2;
    int last = bc;
    if (last == kNone) {
        polygon[size++] = c;
        last = cd;
    }
    if (last == kNone) {
        polygon[size++] = d;
        last = ClipEdge(d, a);
    }
    if (last == kNone) {
        AddTriangle({b, c, d});
        // The result is read as the number of corners kept from b onwards, so the uncut triangle
        // gives 3. An outline of a, b, c and a last cut gives 4 - 2 = 2, for b and c.
        return 3;
    }
    polygon[size++] = uint32_t(last);
    for (size_t i = 1; i + 1 < size; ++i)
        AddTriangle({polygon[0], polygon[i], polygon[i + 1]});
    return int(size) - 2;
}

// From above one gets in, and from there upwards never in again.
bool MeshClipper::IsInside(const Vector3& place) const {
    const Vector3 up(0, 1, 0);
    return m_volume.Raycast(place + up, -up, 1) && !m_volume.Raycast(place, up, 1);
}

void MeshClipper::ClipTriangle(uint32_t p, uint32_t q, uint32_t r) {
    const int pq = ClipEdge(p, q);
    const int qr = ClipEdge(q, r);
    const int rp = ClipEdge(r, p);
    const int qp = ClipEdge(q, p);
    const int rq = ClipEdge(r, q);
    const int pr = ClipEdge(p, r);
    // Without a cut the triangle is taken to lie on one side as a whole, so p answers for all
    // three corners. What is added here can still fall to SpreadInside.
    if (pq == kNone && qr == kNone && rp == kNone && qp == kNone && rq == kNone && pr == kNone) {
        if (m_islands == Islands::Stay || !IsInside(m_newVerts[p]))
            AddTriangle({p, q, r});
        return;
    }

    bool isKept[3] = {false, false, false}; // p, q, r
    const auto clip = [&](int cut, size_t first, uint32_t b, int bc, uint32_t c, int cd, uint32_t d) {
        const int count = cut == kNone ? 0 : ClipForward(uint32_t(cut), b, bc, c, cd, d);
        for (size_t i = 0; i < size_t(count); ++i)
            isKept[(first + i) % 3] = true;
    };
    // Each call starts at the cut next to one corner. With only p outside, the last one makes the
    // outline pr, p, pq and keeps p alone; then the edge from q to r is marked below.
    clip(qp, 1, q, qr, r, rp, p);
    clip(rq, 2, r, rp, p, pq, q);
    clip(pr, 0, p, pq, q, qr, r);
    if (!isKept[0] && !isKept[1] && !isKept[2])
        return;
    const uint32_t corners[3] = {p, q, r};
    for (size_t i = 0; i < 3; ++i)
        if (!isKept[i] && !isKept[(i + 1) % 3])
            AddEdge(corners[i], corners[(i + 1) % 3], true);
}

// An edge goes on the stack only when its mark is first set, so the loop ends even where triangles
// form a ring. The pointers hold because an unordered_map doesn't move its elements.
void MeshClipper::SpreadInside() {
    std::vector<EdgeInfo*> stack;
    for (auto& [id, edge] : m_edges)
        if (edge.inside)
            stack.push_back(&edge);
    while (!stack.empty()) {
        const EdgeInfo& edge = *stack.back();
        stack.pop_back();
        for (int place = edge.firstTriangle; place != kNone; place = m_nextOnEdge[size_t(place)]) {
            const Triangle& triangle = m_newTris[size_t(place) / 3];
            for (size_t corner = 0; corner < 3; ++corner) {
                EdgeInfo& next = m_edges[GetEdgeID(triangle[corner], triangle[(corner + 1) % 3])];
                if (!std::exchange(next.inside, true))
                    stack.push_back(&next);
            }
        }
    }
}

void MeshClipper::AddNewVerts() {
    if (m_cuts.empty())
        return;
    const size_t before = m_mesh.positions.size();
    const auto grow = [&](auto& channel) {
        if (channel.size() != before)
            return;
        channel.reserve(before + m_cuts.size());
        // This must follow the order of the cuts: ClipForward can cut an edge that itself ends in
        // a cut, whose values have to be in the channel by then.
        for (const EdgeClipResult& cut : m_cuts)
            channel.push_back(Blend(channel[cut.outside], channel[cut.inside], cut.frac));
    };
    grow(m_mesh.normals);
    grow(m_mesh.tangents);
    grow(m_mesh.colours);
    grow(m_mesh.weights);
    for (auto& uvs : m_mesh.uvs)
        grow(uvs);
    // Blending shortens normals: half way between (1, 0, 0) and (0, 1, 0) the length is about
    // 0.71.
    for (size_t i = before; i < m_mesh.normals.size(); ++i)
        m_mesh.normals[i] = glm::normalize(m_mesh.normals[i]);
    for (size_t i = before; i < m_mesh.tangents.size(); ++i)
        m_mesh.tangents[i] = glm::normalize(m_mesh.tangents[i]);
    m_mesh.positions = m_newVerts;
}

std::vector<std::vector<uint32_t>> MeshClipper::FinalTris() {
    std::vector<std::vector<uint32_t>> parts;
    size_t next = 0;
    // A part that lost everything still gets an empty entry, so sub-meshes keep their numbers.
    // Ends of 4 and 9 mean triangles 0 to 3 and 4 to 8.
    for (const size_t end : m_partEnds) {
        std::vector<uint32_t>& triangles = parts.emplace_back();
        triangles.reserve((end - next) * 3);
        for (; next < end; ++next) {
            const Triangle& triangle = m_newTris[next];
            // After SpreadInside a triangle has all three edges marked or none, so one is enough.
            if (!m_edges[GetEdgeID(triangle[0], triangle[1])].inside)
                triangles.insert(triangles.end(), triangle.begin(), triangle.end());
        }
    }
    return parts;
}

} // namespace game
