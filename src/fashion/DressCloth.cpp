/*
 * Simulates a skirt as rings of copied markers joined by springs. The points are made ring by ring
 * and spoke by spoke, and both the springs and GetPoint find them by index through that order. A
 * frame is cut into short steps; in each, the springs first change the velocities and then the
 * free points move. Ring 0 hangs on the object and follows it, while the lower rings belong to the
 * scene and get their places from the steps or from Carry.
 */
#include "fashion/DressCloth.h"

#include "engine/core/Clock.h"
#include "engine/core/Transform.h"
#include "engine/data/Clone.h"

#include <glm/geometric.hpp>

namespace game {

using engine::Vector3;

namespace {

// Between these parts of its length a spring rests.
constexpr float kLongest = 1.1f;
// A spring built with a length of 0.5 does nothing between 0.4 and 0.55.
constexpr float kShortest = 0.8f;
constexpr float kLongestStep = 0.03f; // in seconds: a longer frame is cut, or the springs would throw the points away

} // namespace

void DressCloth::WhenStarted() {
    if (!m_pointMarker)
        return;
    for (int ring = 0; ring < m_spanCount; ++ring)
        for (int spoke = 0; spoke < m_axisCount; ++spoke)
            AddPoint(ring, spoke);
}

void DressCloth::AddPoint(int ring, int spoke) {
    // The spokes share the full circle evenly: of 8, spoke 2 stands at a quarter turn, where the
    // offset points along z.
    const float angle = 2 * engine::kPi / float(m_axisCount) * float(spoke);
    const float radius = m_radius + m_radiusIncr * float(ring);
    const Vector3 offset(std::cos(angle) * radius, -m_spanHeight * float(ring), std::sin(angle) * radius);
    engine::SceneObject& marker = engine::Clone(*m_pointMarker, ring == 0 ? &GetObject() : nullptr);
    marker.GetTransform().SetPosition(GetTransform().GetPosition() + offset);
    marker.GetTransform().SetRotation({1, 0, 0, 0});
    if (ring > 0)
        marker.MoveToScene(GetObject().GetScene()); // they leave with it
    m_points.push_back({&marker.GetTransform(), {0, 0, 0}, ring == 0});
    if (ring == 0)
        return;
    // With 8 points in a ring, ring 1 and spoke 3 make index 11, and the spring goes up to index
    // 3, the same spoke one ring higher. That point has to exist already, so rings can't be added
    // in another order.
    const size_t point = m_points.size() - 1;
    AddEdge(point, point - size_t(m_axisCount), m_springStrength);
    if (spoke == 0)
        return;
    AddEdge(point, point - 1, m_hSpringStrength);
    // The last spoke closes the ring: index 15 less its spoke 7 is 8, the first point of ring 1.
    if (spoke == m_axisCount - 1)
        AddEdge(point, point - size_t(spoke), m_hSpringStrength);
}

void DressCloth::AddEdge(size_t p1, size_t p2, float strength) {
    // The distance at creation becomes the spring's own length, so both points must be in place
    // before this is called, and the cloth starts without tension.
    const float length = glm::distance(m_points[p1].transform->GetPosition(), m_points[p2].transform->GetPosition());
    m_edges.push_back({p1, p2, length, strength});
}

// The force grows with the square of how far the spring is beyond its rest.
void DressCloth::Pull(const SpringEdge& edge, float seconds) {
    SpringPoint& one = m_points[edge.p1];
    SpringPoint& other = m_points[edge.p2];
    const Vector3 way = one.transform->GetPosition() - other.transform->GetPosition();
    const float length = glm::length(way);
    const float tooLong = std::max(length - kLongest * edge.length, 0.f);
    const float tooShort = std::max(kShortest * edge.length - length, 0.f);
    if (length <= 0 || (tooLong <= 0 && tooShort <= 0))
        return;
    // At most one of the two is above 0. A positive force draws the ends together, a negative one
    // pushes them apart: a spring of length 1 gives 0.04 when stretched to 1.3 and -0.09 when
    // squeezed to 0.5.
    const float force = tooLong * tooLong - tooShort * tooShort;
    const Vector3 change = way / length * (force * edge.strength * seconds);
    // Two free ends take half of the change each; beside a fixed end the free one takes it all, so
    // their speed towards each other changes by the same amount.
    if (!one.isFixed)
        one.vel -= other.isFixed ? change : change / 2.f;
    if (!other.isFixed)
        other.vel += one.isFixed ? change : change / 2.f;
}

void DressCloth::EachFrame() {
    // Pull and Step use the transforms unchecked, so this has to come before them. A single lost
    // point ends the simulation for good: the lists are emptied, and GetPoint returns null from
    // then on.
    for (const SpringPoint& point : m_points)
        if (!point.transform) // somebody took the cloth apart
            return m_points.clear(), m_edges.clear();
    const float seconds = engine::Clock::GetDeltaTime();
    // A frame of 0.05 seconds becomes 2 steps of 0.025. The lower limit of 1 avoids a division by
    // 0 when no time has passed.
    const float steps = std::max(std::ceil(seconds / kLongestStep), 1.f);
    for (int step = 0; step < int(steps); ++step)
        Step(seconds / steps);
}

void DressCloth::Step(float seconds) {
    // All springs are worked out from the same positions before any point moves, so their order
    // hardly matters.
    for (const SpringEdge& edge : m_edges)
        Pull(edge, seconds);
    const float left = std::max(1 - m_damping * seconds, 0.f); // strong damping must not turn it around
    for (SpringPoint& point : m_points) {
        if (point.isFixed)
            continue;
        point.vel = (point.vel + m_gravity * seconds) * left;
        // Uses the velocity just updated, not the one from before; springs stay steadier that way.
        point.transform->SetPosition(point.transform->GetPosition() + point.vel * seconds);
    }
}

engine::Transform* DressCloth::GetPoint(int ring, int spoke) const {
    // The cast turns a negative index into a huge one, which the range check then refuses. A spoke
    // outside the ring is not noticed, though: it lands in a neighbouring ring.
    const size_t index = size_t(ring * m_axisCount + spoke);
    return index < m_points.size() ? m_points[index].transform.Get() : nullptr;
}

std::vector<engine::Ref<engine::SceneObject>> DressCloth::GetFreePoints() const {
    std::vector<engine::Ref<engine::SceneObject>> points;
    for (const SpringPoint& point : m_points)
        if (!point.isFixed && point.transform)
            points.emplace_back(&point.transform->GetObject());
    return points;
}

// Ring 0 is skipped because it follows its parent by itself and would otherwise move twice. The 1
// as fourth coordinate lets the matrix's translation count. Velocities are kept as they are, not
// turned along.
void DressCloth::Carry(const engine::Matrix4& way) {
    for (const SpringPoint& point : m_points)
        if (!point.isFixed && point.transform)
            point.transform->SetPosition(Vector3(way * engine::Vector4(point.transform->GetPosition(), 1)));
}

void DressCloth::Describe(engine::Describer<DressCloth>& type) {
    type.Base<Component>()
        .Field<&DressCloth::m_axisCount>("m_axisCount")
        .Field<&DressCloth::m_spanCount>("m_spanCount")
        .Field<&DressCloth::m_radius>("m_radius")
        .Field<&DressCloth::m_radiusIncr>("m_radiusIncr")
        .Field<&DressCloth::m_spanHeight>("m_spanHeight")
        .Field<&DressCloth::m_pointMarker>("m_pointMarker")
        .Field<&DressCloth::m_gravity>("m_gravity")
        .Field<&DressCloth::m_springStrength>("m_springStrength")
        .Field<&DressCloth::m_hSpringStrength>("m_hSpringStrength")
        .Field<&DressCloth::m_damping>("m_damping");
}

} // namespace game
