// A skirt that swings: rings of points below the object, held together by springs. What hangs on the points is the scene's.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

namespace game {

class DressCloth final : public engine::Component {
public:
    static void Describe(engine::Describer<DressCloth>& type);
    void WhenStarted() override;
    void EachFrame() override;

    // For what hangs on it. The points of ring 0 are part of the object; none before it has started.
    engine::Transform* GetPoint(int ring, int spoke) const;
    std::vector<engine::Ref<engine::SceneObject>> GetFreePoints() const;
    // Takes the free points along, from where the object was to where it is.
    void Carry(const engine::Matrix4& way);

private:
    struct SpringPoint {
        engine::Ref<engine::Transform> transform;
        engine::Vector3 vel{0, 0, 0};
        bool isFixed = false; // moves with the object
    };
    struct SpringEdge {
        size_t p1;
        size_t p2;
        float length;
        float strength;
    };
    void AddPoint(int ring, int spoke);
    void AddEdge(size_t p1, size_t p2, float strength);
    void Pull(const SpringEdge& edge, float seconds);
    void Step(float seconds);

    int32_t m_axisCount = 0; // points in a ring
    int32_t m_spanCount = 0; // rings
    float m_radius = 0;
    float m_radiusIncr = 0; // from ring to ring
    float m_spanHeight = 0;
    engine::Ref<engine::SceneObject> m_pointMarker; // copied for each point
    engine::Vector3 m_gravity{0, 0, 0};
    float m_springStrength = 0;  // from ring to ring
    float m_hSpringStrength = 0; // within a ring
    float m_damping = 0;         // a second

    std::vector<SpringPoint> m_points;
    std::vector<SpringEdge> m_edges;
};

} // namespace game
