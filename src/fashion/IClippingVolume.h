// A closed shape that cuts away what lies inside it: the body under a dress, the hair under a hat.
#pragma once
#include "engine/core/Maths.h"
#include "engine/display/MeshRays.h"

#include <memory>
#include <optional>

namespace game {

class IClippingVolume {
public:
    virtual ~IClippingVolume() = default;
    // How far away the ray, with a direction of length 1, enters the shape from outside; none when it does not, or starts inside.
    virtual std::optional<float> Raycast(const engine::Vector3& origin, const engine::Vector3& direction,
                                         float maxDistance) const = 0;
};

// By the triangles of a mesh.
class MeshColliderClipper final : public IClippingVolume {
public:
    explicit MeshColliderClipper(const engine::Mesh& mesh) : m_collider(mesh) {}

    std::optional<float> Raycast(const engine::Vector3& origin, const engine::Vector3& direction,
                                 float maxDistance) const override {
        const auto hit = m_collider.Cast(origin, direction, maxDistance);
        return hit ? std::optional(hit->distance) : std::nullopt;
    }

private:
    engine::MeshRays m_collider;
};

} // namespace game
