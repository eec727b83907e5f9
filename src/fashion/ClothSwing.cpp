/*
 * Ties a cloth to a bone of its wearer and turns the way it hangs into a lean of the wearer's
 * joints. Each frame has two halves: EachFrame takes back the last lean, so that animation starts
 * from clean joints, and EachLateFrame moves the cloth after the body, notes how the joints now
 * stand and leans them. m_isLeaning links the halves, and m_place and m_turn carry the cloth's
 * last pose from frame to frame.
 */
#include "fashion/ClothSwing.h"

#include "engine/core/Clock.h"
#include "engine/core/Transform.h"
#include "fashion/DressCloth.h"

#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

namespace game {

using engine::Quaternion;
using engine::Vector3;

namespace {

constexpr Vector3 kDown(0, -1, 0);
constexpr float kFastestWay = 8;       // in metres a second: who is faster was put there
constexpr float kFastestTurn = 1500;   // in degrees a second
constexpr float kUprightEnough = 0.3f; // a body upside down has no heading

// The part of a turn that is one about the vertical.
Quaternion GetHeading(const Quaternion& turn, const Quaternion& last) {
    // Keeps w and y and scales them back to length 1. After half a turn about x both are 0, no
    // heading can be told, and the last one is kept.
    const float length = std::hypot(turn.w, turn.y);
    return length < kUprightEnough ? last : Quaternion(turn.w / length, 0, turn.y / length, 0);
}

// A quaternion and its negative are the same turn, hence the absolute value. Rounding can push the
// dot product above 1, where acos has no result.
float GetAngle(const Quaternion& from, const Quaternion& to) {
    return engine::RadiansToDegrees(2 * std::acos(std::min(std::abs(glm::dot(from, to)), 1.f)));
}

} // namespace

void ClothSwing::Describe(engine::Describer<ClothSwing>& type) {
    type.Base<Component>()
        .Field<&ClothSwing::m_body>("m_body")
        .Field<&ClothSwing::m_wall>("m_wall")
        .Field<&ClothSwing::m_joints>("m_joints")
        .Field<&ClothSwing::m_spokes>("m_spokes")
        .Field<&ClothSwing::m_onlyTurns>("m_onlyTurns")
        .Field<&ClothSwing::m_strength>("m_strength")
        .Field<&ClothSwing::m_most>("m_most");
}

void ClothSwing::WhenStarted() {
    m_cloth = GetComponent<DressCloth>();
    const engine::SceneObject* const wearer = GetObject().GetParent();
    const auto find = [wearer](const std::string& bone) {
        engine::SceneObject* const object = wearer && !bone.empty() ? wearer->FindBelow(bone) : nullptr;
        return object ? &object->GetTransform() : nullptr;
    };
    m_bodyBone = find(m_body);
    m_wallBone = find(m_wall.empty() ? m_body : m_wall);
    // With 8 spokes, entry 10 belongs to ring 2, spoke 2. Ring 0 is the top and has no joint.
    // Empty or unknown names are skipped but still count, so the others keep their places.
    for (size_t i = 0; i < m_joints.size(); ++i)
        if (engine::Transform* const joint = find(m_joints[i]))
            m_leaning.push_back({&joint->GetObject(), int(i) / m_spokes + 1, int(i) % m_spokes});
    m_place = GetTransform().GetPosition();
    m_turn = GetTransform().GetRotation();
}

// An animator starts from what is the joints' own. And the cloth waits where it was: whoever has put its wearer somewhere else
// made no wind.
void ClothSwing::EachFrame() {
    Straighten();
    GetTransform().SetPosition(m_place);
    GetTransform().SetRotation(m_turn);
}
void ClothSwing::WhenDisabled() {
    Straighten();
}
void ClothSwing::WhenDestroyed() {
    for (const auto& point : m_points)
        engine::Destroy(point.Get());
}
// Acts once for each lean. A second time would write an old rotation over what the joints have
// been given since.
void ClothSwing::Straighten() {
    if (!std::exchange(m_isLeaning, false))
        return;
    for (const Joint& joint : m_leaning)
        if (joint.object)
            joint.object->GetTransform().SetLocalRotation(joint.local);
}

void ClothSwing::FollowBody() {
    const Vector3 lastPlace = m_place;
    const Quaternion lastTurn = m_turn;
    m_place = m_bodyBone->GetPosition();
    m_turn = m_onlyTurns ? GetHeading(m_bodyBone->GetRotation(), lastTurn) : m_bodyBone->GetRotation();
    GetTransform().SetPosition(m_place);
    GetTransform().SetRotation(m_turn);

    // Keeps the limits above zero while the clock stands still. At 0.02 seconds they are 0.16
    // metres and 30 degrees.
    const float seconds = std::max(engine::Clock::GetDeltaTime(), 0.001f);
    const bool wasPutThere =
        glm::distance(m_place, lastPlace) > kFastestWay * seconds || GetAngle(m_turn, lastTurn) > kFastestTurn * seconds;
    // An ordinary move isn't passed on to Carry; only jumps are, and steps if the cloth is to know
    // of turns alone.
    if (!wasPutThere && !m_onlyTurns)
        return;
    // A jump carries the cloth along with place and turn. For a mere step the turn is left out
    // here, so the cloth still lags behind it.
    const Quaternion way = wasPutThere ? m_turn * glm::inverse(lastTurn) : Quaternion(1, 0, 0, 0);
    m_cloth->Carry(glm::translate(engine::Matrix4(1), m_place) * glm::mat4_cast(way) *
                   glm::translate(engine::Matrix4(1), -lastPlace));
}

void ClothSwing::EachLateFrame() {
    if (!m_cloth || !m_bodyBone || !m_wallBone)
        return;
    FollowBody();
    if (m_points.empty())
        m_points = m_cloth->GetFreePoints();
    // All joints are noted before the first one leans: a joint that leans also turns those below
    // it, and their own pose would be lost.
    for (Joint& joint : m_leaning)
        if (joint.object) {
            joint.local = joint.object->GetTransform().GetLocalRotation();
            joint.world = joint.object->GetTransform().GetRotation();
        }
    m_isLeaning = true;
    for (const Joint& joint : m_leaning)
        if (joint.object)
            Lean(joint);
}

void ClothSwing::Lean(const Joint& joint) const {
    const engine::Transform* const top = m_cloth->GetPoint(0, joint.spoke);
    const engine::Transform* const upper = m_cloth->GetPoint(joint.ring - 1, joint.spoke);
    const engine::Transform* const lower = m_cloth->GetPoint(joint.ring, joint.spoke);
    if (!top || !upper || !lower)
        return;
    const Quaternion toBody = glm::inverse(m_turn);
    Vector3 way = toBody * (lower->GetPosition() - upper->GetPosition());
    const float length = glm::length(way);
    if (length <= 0)
        return;
    way /= length;

    const Vector3 outwards = glm::normalize(toBody * (top->GetPosition() - m_place) + Vector3(0, 0, 1e-6f));
    const Vector3 wall = m_wallBone == m_bodyBone ? kDown : toBody * (m_wallBone->GetRotation() * kDown);
    // Pushes the cloth's direction out until it points no further inwards than the wall. If the
    // wall hangs straight down and the cloth points 0.2 inwards, 0.2 is added.
    way += outwards * std::max(glm::dot(wall - way, outwards), 0.f);

    const Vector3 axis = glm::cross(kDown, glm::normalize(way));
    const float sine = glm::length(axis);
    // Hanging straight down leaves no axis to turn about, and dividing by the sine would fail.
    if (sine < 1e-4f)
        return;
    // A hang of 30 degrees at a strength of 0.5 leans the joint by 15; m_most cuts off what is
    // more.
    const float angle =
        std::min(std::atan2(sine, glm::dot(kDown, glm::normalize(way))) * m_strength, engine::DegreesToRadians(m_most));
    // The direction was measured against m_turn, which may be the heading alone. The lean is
    // applied in the bone's full rotation, so it bends with the body. It starts from the noted
    // world rotation, so leans don't add up from joint to joint.
    const Quaternion body = m_bodyBone->GetRotation();
    const Quaternion lean = body * glm::angleAxis(angle, axis / sine) * glm::inverse(body);
    joint.object->GetTransform().SetRotation(lean * joint.world);
}

} // namespace game
