// A clipping volume of a few flat sides: far cheaper than a mesh where the shape is that plain.
#pragma once
#include "fashion/IClippingVolume.h"

#include <array>
#include <vector>

namespace game {

// Each piece of the mesh that hangs together counts as a hull without dents. One that is inside out is left out.
class PlaneClippingVolume final : public IClippingVolume {
public:
    explicit PlaneClippingVolume(const engine::Mesh& mesh);

    // By the first hull that is hit, even if another one is nearer.
    std::optional<float> Raycast(const engine::Vector3& origin, const engine::Vector3& direction,
                                 float maxDistance) const override;
    bool Contains(const engine::Vector3& point) const;

private:
    struct Plane {
        engine::Vector3 normal;
        float distance;
        bool operator==(const Plane&) const = default;
        float HeightOf(const engine::Vector3& point) const; // above 0 outside
    };
    using Hull = std::vector<Plane>;
    using Triangle = std::array<uint32_t, 3>;

    static bool HullContains(const Hull& hull, const engine::Vector3& point, const Plane* except = nullptr);
    void AddHulls(const std::vector<Triangle>& triangles, const std::vector<engine::Vector3>& vertices);
    bool MayReach(const engine::Vector3& origin, const engine::Vector3& direction, float maxDistance) const;

    std::vector<Hull> m_hulls;
    engine::Vector3 m_low;
    engine::Vector3 m_high;
};

} // namespace game
