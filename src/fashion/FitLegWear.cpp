#include "fashion/FitLegWear.h"

#include "engine/display/MeshRays.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <optional>

namespace game {

using engine::Mesh;
using engine::Vector3;

namespace {

constexpr float kReach = 0.3f;     // beyond all trousers
constexpr float kGap = 0.013f;     // cloth and leather are that thick
constexpr float kThinnest = 0.02f; // whatever goes inside keeps some of its form

// The left shin; the right one mirrors it.
struct Shin {
    Vector3 knee;
    Vector3 ankle;

    // Its middle, as high as the place and on the same side.
    Vector3 GetMiddle(const Vector3& place) const {
        Vector3 middle = knee + (ankle - knee) * ((knee.y - place.y) / (knee.y - ankle.y));
        if (place.x < 0)
            middle.x = -middle.x;
        return middle;
    }
};

// How far from the middle of the shin the mesh's outside is, in the direction of the place.
std::optional<float> GetRadius(const engine::MeshRays& mesh, const Vector3& middle, const Vector3& outwards) {
    const bool isInwards = middle.x * outwards.x < 0; // the other leg begins half-way
    const float reach = isInwards ? std::min(kReach, std::abs(middle.x / outwards.x)) : kReach;
    const auto hit = mesh.Cast(middle + outwards * reach, -outwards, reach);
    return hit ? std::optional(reach - hit->distance) : std::nullopt;
}

// A vertex that the other mesh is around, and how far from the middle both are.
struct Covered {
    size_t vertex;
    Vector3 middle;
    float distance;
    float radius;
};

std::vector<Covered> FindCovered(const Mesh& mesh, const Mesh& other, const Shin& shin) {
    Mesh shins; // the rest of it would only cost time
    shins.positions = other.positions;
    std::vector<uint32_t>& triangles = shins.parts.emplace_back();
    for (const std::vector<uint32_t>& part : other.parts)
        for (size_t i = 0; i + 2 < part.size(); i += 3)
            if (other.positions[part[i]].y < shin.knee.y)
                triangles.insert(triangles.end(), part.begin() + ptrdiff_t(i), part.begin() + ptrdiff_t(i) + 3);
    const engine::MeshRays rays(shins);
    std::vector<Covered> found;
    for (size_t i = 0; i < mesh.positions.size(); ++i) {
        const Vector3& place = mesh.positions[i];
        const Vector3 middle = shin.GetMiddle(place);
        const float distance = glm::distance(place, middle);
        if (place.y > shin.knee.y || distance < kThinnest)
            continue;
        if (const auto radius = GetRadius(rays, middle, (place - middle) / distance))
            found.push_back({i, middle, distance, *radius});
    }
    return found;
}

// None when it is inside already.
std::shared_ptr<Mesh> Tuck(const Mesh& inner, const std::vector<Covered>& vertices) {
    std::shared_ptr<Mesh> result;
    for (const Covered& each : vertices) {
        const float wanted = std::max(each.radius - kGap, kThinnest);
        if (each.distance <= wanted)
            continue;
        if (!result)
            result = std::make_shared<Mesh>(inner);
        Vector3& place = result->positions[each.vertex];
        place = each.middle + (place - each.middle) * (wanted / each.distance);
    }
    if (result)
        result->MarkChanged();
    return result;
}

} // namespace

// Below the hips, trousers have nothing in the middle.
bool IsSkirt(const Mesh& outfit) {
    return std::ranges::any_of(outfit.positions, [](const Vector3& place) {
        return place.y < 0.72f && std::abs(place.x) < 0.02f && std::abs(place.z) > 0.075f;
    });
}

LegWear FitLegWear(const Mesh& outfit, const Mesh& shoes) {
    const std::optional<Vector3> knee = outfit.FindBone("shin.L");
    const std::optional<Vector3> ankle = outfit.FindBone("foot.L");
    if (!knee || !ankle || knee->y <= ankle->y || IsSkirt(outfit))
        return {};
    const Shin shin{*knee, *ankle};
    const std::vector<Covered> covered = FindCovered(shoes, outfit, shin);
    const auto wider = std::ranges::count_if(covered, [](const Covered& each) { return each.distance > each.radius; });
    if (size_t(wider) * 2 > covered.size())
        return {Tuck(outfit, FindCovered(outfit, shoes, shin)), nullptr};
    return {nullptr, Tuck(shoes, covered)};
}

} // namespace game
