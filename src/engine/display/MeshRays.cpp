/*
 * Finds the nearest triangle that a ray hits from the front, by way of a tree of boxes. The
 * constructor copies all triangles of the mesh and has Split halve them, box by box, until few are
 * left in each. Cast then walks the tree with a stack, and every hit shortens the ray, so that
 * boxes further away drop out. The tree does not follow later changes of the mesh.
 */
#include "engine/display/MeshRays.h"

#include "engine/display/Mesh.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <limits>

namespace engine {

namespace {

constexpr uint32_t kLeafSize = 4;
// Greater than any limit in Cast, which is at most 1e30, so one comparison rejects both misses and
// boxes too far away.
constexpr float kMiss = std::numeric_limits<float>::infinity();

// Where a ray enters a box. The inverse direction may be infinite.
float FindEntry(const Vector3& low, const Vector3& high, const Vector3& origin, const Vector3& inverse, float limit) {
    // Starting at 0 means that a ray from inside the box enters at once. Along x from 0 with
    // direction 1, a box from 2 to 4 gives an entry of 2.
    float from = 0;
    float to = limit;
    for (int axis = 0; axis < 3; ++axis) {
        const float a = (low[axis] - origin[axis]) * inverse[axis];
        const float b = (high[axis] - origin[axis]) * inverse[axis];
        // A ray within the plane of a side gives no number there, which must not count.
        from = std::max(from, std::min(a, b));
        to = std::min(to, std::max(a, b));
    }
    // The slack keeps rounding from losing flat boxes, where both values are nearly the same.
    return from <= to * 1.00001f ? from : kMiss;
}

} // namespace

MeshRays::MeshRays(const Mesh& mesh) {
    // Counts on through all parts: after a part of 10 triangles, the next part begins with index
    // 10.
    uint32_t index = 0;
    for (const std::vector<uint32_t>& part : mesh.parts)
        for (size_t i = 0; i + 2 < part.size(); i += 3, ++index) {
            const Vector3 corner = mesh.positions[part[i]];
            m_triangles.push_back({corner, {mesh.positions[part[i + 1]] - corner, mesh.positions[part[i + 2]] - corner}, index});
        }
    if (m_triangles.empty())
        return;
    m_boxes.reserve(m_triangles.size());
    m_boxes.push_back({{}, 0, {}, uint32_t(m_triangles.size())});
    // Split appends to m_boxes, so the size is read anew each time and the loop also reaches the
    // new boxes.
    for (uint32_t i = 0; i < m_boxes.size(); ++i)
        Split(i);
}

void MeshRays::Split(uint32_t index) {
    // A copy, because first and count are overwritten below while the old values are still needed.
    const Box box = m_boxes[index];
    const auto first = m_triangles.begin() + box.first;
    const auto last = first + box.count;
    Vector3 low(1e30f), high(-1e30f), lowCentre(1e30f), highCentre(-1e30f);
    const auto centreOf = [](const Triangle& triangle) {
        return triangle.corner + (triangle.edges[0] + triangle.edges[1]) / 3.f;
    };
    for (auto triangle = first; triangle != last; ++triangle) {
        for (const Vector3& corner :
             {triangle->corner, triangle->corner + triangle->edges[0], triangle->corner + triangle->edges[1]}) {
            low = glm::min(low, corner);
            high = glm::max(high, corner);
        }
        lowCentre = glm::min(lowCentre, centreOf(*triangle));
        highCentre = glm::max(highCentre, centreOf(*triangle));
    }
    m_boxes[index].low = low;
    m_boxes[index].high = high;
    if (box.count <= kLeafSize)
        return;

    const Vector3 size = highCentre - lowCentre;
    const int axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
    const auto middle = first + box.count / 2;
    // Halving by number and not by place keeps the tree shallow even if all centres coincide: 9
    // triangles become 4 and 5, and the 5 become 2 and 3.
    std::nth_element(first, middle, last,
                     [&](const Triangle& a, const Triangle& b) { return centreOf(a)[axis] < centreOf(b)[axis]; });
    // A count of 0 marks an inner box, whose first is then the first of two neighbouring boxes and
    // no longer a triangle.
    m_boxes[index].first = uint32_t(m_boxes.size());
    m_boxes[index].count = 0;
    const uint32_t half = box.count / 2;
    m_boxes.push_back({{}, box.first, {}, half});
    m_boxes.push_back({{}, box.first + half, {}, box.count - half});
}

std::optional<MeshRays::Hit> MeshRays::Cast(Vector3 origin, Vector3 direction, float maxDistance) const {
    if (m_boxes.empty())
        return std::nullopt;
    const Vector3 inverse = 1.f / direction;
    std::optional<Hit> nearest;
    // Distances are in lengths of direction, which need not be 1; maxDistance is in the same
    // measure.
    float limit = std::min(maxDistance, 1e30f);
    struct Waiting {
        uint32_t box;
        float entry;
    } open[64]; // the depth of the tree is the logarithm of its size
    int count = 0;
    open[count++] = {0, FindEntry(m_boxes[0].low, m_boxes[0].high, origin, inverse, limit)};
    while (count) {
        const Waiting next = open[--count];
        // Checked again, as a hit may have shortened the ray since this box was put on the stack.
        if (next.entry > limit)
            continue;
        const Box& box = m_boxes[next.box];
        if (!box.count) {
            Waiting inner[2];
            for (uint32_t i = 0; i < 2; ++i) {
                const Box& child = m_boxes[box.first + i];
                inner[i] = {box.first + i, FindEntry(child.low, child.high, origin, inverse, limit)};
            }
            // The further one goes on the stack first, so that the nearer one is taken off first.
            if (inner[0].entry < inner[1].entry)
                std::swap(inner[0], inner[1]);
            for (const Waiting& each : inner) // the nearer one is looked at first
                if (each.entry <= limit)
                    open[count++] = each;
            continue;
        }
        for (uint32_t i = box.first; i < box.first + box.count; ++i) {
            const Triangle& triangle = m_triangles[i];
            const Vector3 across = glm::cross(direction, triangle.edges[1]);
            const float facing = glm::dot(triangle.edges[0], across);
            if (!(facing > 1e-12f)) // from behind, or along it
                continue;
            const Vector3 offset = origin - triangle.corner;
            const float u = glm::dot(offset, across);
            const Vector3 along = glm::cross(offset, triangle.edges[0]);
            const float v = glm::dot(direction, along);
            // u and v are still multiplied by facing, which saves the division for triangles that
            // are missed.
            if (!(u >= 0 && v >= 0 && u + v <= facing)) // also for a corner that is no number
                continue;
            const float distance = glm::dot(triangle.edges[1], along) / facing;
            if (!(distance >= 0 && distance <= limit))
                continue;
            limit = distance;
            // The weights of the three corners, which add up to 1: facing 2 with u and v at 0.5
            // gives 0.5, 0.25 and 0.25.
            nearest = Hit{distance, triangle.index, Vector3(facing - u - v, u, v) / facing};
        }
    }
    return nearest;
}

} // namespace engine
