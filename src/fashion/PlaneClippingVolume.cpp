/*
 * Turns a mesh into hulls made of planes and answers rays and points from these alone. Building
 * welds the corners, groups triangles that share corners, and takes one plane from each distinct
 * side. A ray is first tried against the box around the mesh, then against the planes of one hull
 * after another; it hits where it passes a plane from outside at a point that the hull's other
 * planes contain.
 */
#include "fashion/PlaneClippingVolume.h"

#include "engine/display/Mesh.h"

#include <glm/geometric.hpp>
#include <numeric>

namespace game {

using engine::Vector3;

float PlaneClippingVolume::Plane::HeightOf(const Vector3& point) const {
    // The normal has length 1, so this is a true distance. For an upward normal through y = 2,
    // distance is -2 and a point at y = 5 has height 3.
    return glm::dot(normal, point) + distance;
}

PlaneClippingVolume::PlaneClippingVolume(const engine::Mesh& mesh) : m_low(mesh.GetBounds().low), m_high(mesh.GetBounds().high) {
    // Corners in one place are one, whatever their pictures say.
    std::vector<Vector3> vertices;
    std::vector<uint32_t> welded;
    for (const Vector3& place : mesh.positions) {
        const auto same =
            std::ranges::find_if(vertices, [&](const Vector3& other) { return glm::dot(place - other, place - other) < 1e-10f; });
        // For a new place this is already the index it is about to get. It must be taken before
        // push_back, which can invalidate the iterator.
        welded.push_back(uint32_t(same - vertices.begin()));
        if (same == vertices.end())
            vertices.push_back(place);
    }
    for (const std::vector<uint32_t>& part : mesh.parts) {
        std::vector<Triangle> triangles;
        for (size_t i = 0; i + 2 < part.size(); i += 3) {
            const Triangle triangle{welded[part[i]], welded[part[i + 1]], welded[part[i + 2]]};
            if (triangle[0] != triangle[1] && triangle[1] != triangle[2] && triangle[2] != triangle[0])
                triangles.push_back(triangle);
        }
        // Each part is grouped by itself, so pieces in different parts never become one hull even
        // where they touch.
        AddHulls(triangles, vertices);
    }
}

void PlaneClippingVolume::AddHulls(const std::vector<Triangle>& triangles, const std::vector<Vector3>& vertices) {
    std::vector<uint32_t> piece(vertices.size()); // for each vertex another one of its piece, for the last one itself
    std::iota(piece.begin(), piece.end(), 0u);
    const auto findPiece = [&](uint32_t vertex) {
        while (piece[vertex] != vertex)
            vertex = piece[vertex] = piece[piece[vertex]];
        return vertex;
    };
    // Joins the groups of all three corners, so triangles linked through a chain of shared corners
    // end up with the same root.
    for (const Triangle& triangle : triangles)
        for (const uint32_t corner : triangle)
            piece[findPiece(corner)] = findPiece(triangle[0]);

    struct Candidate {
        uint32_t piece;
        Hull hull;
        Vector3 cornerSum{0, 0, 0};
    };
    std::vector<Candidate> candidates;
    for (const Triangle& triangle : triangles) {
        const uint32_t own = findPiece(triangle[0]);
        auto candidate = std::ranges::find(candidates, own, &Candidate::piece);
        if (candidate == candidates.end())
            candidate = candidates.insert(candidates.end(), {own, {}});
        const Vector3 a = vertices[triangle[0]], b = vertices[triangle[1]], c = vertices[triangle[2]];
        const Vector3 across = glm::cross(b - a, c - a);
        if (across == Vector3(0, 0, 0))
            continue; // its corners lie in a line
        const Vector3 normal = glm::normalize(across);
        const Plane plane{normal, -glm::dot(normal, a)};
        // A flat side of several triangles needs its plane once. Skipping before cornerSum is
        // added to keeps the sum at three corners for each plane, which the division below relies
        // on: 6 planes, 18 corners.
        if (std::ranges::find(candidate->hull, plane) != candidate->hull.end())
            continue;
        candidate->hull.push_back(plane);
        candidate->cornerSum += a + b + c;
    }
    // The mean of the corners must lie behind every plane. In a piece turned inside out the
    // normals point inwards, so it lies in front of them and the piece is dropped.
    for (Candidate& candidate : candidates)
        if (!candidate.hull.empty() && HullContains(candidate.hull, candidate.cornerSum / float(3 * candidate.hull.size())))
            m_hulls.push_back(std::move(candidate.hull));
}

bool PlaneClippingVolume::HullContains(const Hull& hull, const Vector3& point, const Plane* except) {
    return std::ranges::none_of(hull,
                                [&](const Plane& plane) { return !(except && plane == *except) && plane.HeightOf(point) > 0; });
}

bool PlaneClippingVolume::Contains(const Vector3& point) const {
    return std::ranges::any_of(m_hulls, [&](const Hull& hull) { return HullContains(hull, point); });
}

// Whether the ray comes through the box around all hulls in time.
bool PlaneClippingVolume::MayReach(const Vector3& origin, const Vector3& direction, float maxDistance) const {
    float enter = 0, leave = maxDistance;
    for (int axis = 0; axis < 3; ++axis) {
        if (direction[axis] == 0) {
            if (origin[axis] < m_low[axis] || origin[axis] > m_high[axis])
                return false;
            continue;
        }
        // For a box from 0 to 1, a start at -1 and direction 1 these are 1 and 2. With maxDistance
        // 0.5 leave is 0.5, less than enter, so the ray falls short.
        const float one = (m_low[axis] - origin[axis]) / direction[axis], other = (m_high[axis] - origin[axis]) / direction[axis];
        enter = std::max(enter, std::min(one, other));
        leave = std::min(leave, std::max(one, other));
    }
    return enter <= leave;
}

std::optional<float> PlaneClippingVolume::Raycast(const Vector3& origin, const Vector3& direction, float maxDistance) const {
    if (!MayReach(origin, direction, maxDistance))
        return std::nullopt;
    for (const Hull& hull : m_hulls)
        for (const Plane& plane : hull) {
            const float height = plane.HeightOf(origin), slope = glm::dot(direction, plane.normal);
            if (height <= 0 || slope >= 0)
                continue; // it starts behind that side, or leads away from it
            const float distance = -height / slope;
            // The hull lies wholly behind this plane, so if the ray can't get that far, no other
            // side of the hull can be hit in time either.
            if (distance > maxDistance)
                break;
            // The plane just hit is left out, since rounding may put the point slightly in front
            // of it.
            if (HullContains(hull, origin + direction * distance, &plane))
                return distance;
        }
    return std::nullopt;
}

} // namespace game
