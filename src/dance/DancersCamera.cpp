/*
 * Steers two nested nodes that carry the camera. Callers set a target view; Move brings the
 * current view and the centre a part of the way there and writes both to the nodes through Apply.
 * KeepInView then corrects the nodes alone, so it has to come after Move, and the next Apply
 * starts again from the uncorrected view.
 */
#include "dance/DancersCamera.h"

#include "engine/core/Transform.h"
#include "engine/display/Camera.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Lerp;

void DancersCamera::Describe(engine::Describer<DancersCamera>& type) {
    type.Field<&DancersCamera::m_camRotNode>("m_camRotNode")
        .Field<&DancersCamera::m_camDistNode>("m_camDistNode")
        .Field<&DancersCamera::m_cameraDistIdle>("m_cameraDistIdle")
        .Field<&DancersCamera::m_camHeightIdle>("m_camHeightIdle")
        .Field<&DancersCamera::m_coveredAbove>("m_coveredAbove")
        .Field<&DancersCamera::m_ownDistance>("m_ownDistance")
        .Field<&DancersCamera::m_ownHeight>("m_ownHeight");
}

void DancersCamera::RememberMenuPlace() {
    // The reverse of Apply, which takes the camera's own distance and height off again, so
    // SetToMenu restores these two values.
    if (m_camRotNode && m_camDistNode)
        m_menu = {m_camDistNode->GetLocalPosition().z + m_ownDistance, m_camRotNode->GetLocalPosition().y + m_ownHeight};
    m_now = m_target = GetIdleView();
}

void DancersCamera::SetToMenu() {
    JumpTo(m_menu);
    m_target = m_menu;
    Apply(m_menu);
}

// Changes neither the target nor the nodes: the next Move eases from here towards whatever target
// was set before.
void DancersCamera::JumpTo(const View& view) {
    m_now = view;
    TurnAbout({0, 0, 0}, false);
}

void DancersCamera::TurnAbout(engine::Vector3 place, bool follows) {
    m_centreTarget = place;
    m_centre = follows ? m_centre : place;
}

void DancersCamera::FollowSideways(float offset) {
    constexpr float kFree = 0.4f;
    // EaseTo replaces the whole target and with it the dolly, so this has to be called again
    // afterwards.
    m_target.dolly = std::abs(offset) > kFree ? offset : 0;
}

void DancersCamera::Move(float seconds, const Pace& pace) {
    // A part of what remains, not a fixed speed: from 2.5 to 1 with a pace of 0.5 and 0.02
    // seconds, the first step goes 1% of the way, to 2.485.
    m_now.distance = Lerp(m_now.distance, m_target.distance, pace.distance * seconds);
    m_now.height = Lerp(m_now.height, m_target.height, pace.height * seconds);
    m_now.yaw = Lerp(m_now.yaw, m_target.yaw, pace.yaw * seconds);
    m_now.dolly = Lerp(m_now.dolly, m_target.dolly, seconds);
    m_centre = Lerp(m_centre, m_centreTarget, 1.5f * seconds);
    Apply(m_now);
}

void DancersCamera::Apply(const View& view) {
    if (!m_camRotNode || !m_camDistNode)
        return;
    m_camRotNode->SetLocalAngles({0, view.yaw, 0});
    m_camRotNode->SetLocalPosition(m_centre + engine::Vector3(view.dolly, view.height - m_ownHeight, 0));
    m_camDistNode->SetLocalPosition({0, 0, view.distance - m_ownDistance});
}

void DancersCamera::KeepInView(const engine::Camera& camera, const Joints& heads, const Joints& toes) {
    constexpr float kHeadRadius = 0.17f; // hair included; the joint is that of the neck
    constexpr float kBelowHead = 0.27f;  // of one who is in the air
    constexpr float kAboveLip = 0.9f;    // the lip of the stage stands out
    if (!m_camRotNode || !m_camDistNode)
        return;
    // Half the picture's height at a distance of one. Bars that hide 0.1 of the full height take
    // 0.2 of the upper half.
    const float below = std::tan(engine::DegreesToRadians(camera.GetFieldOfView()) / 2), above = below * (1 - 2 * m_coveredAbove);
    // Metres by which something sticks out of the picture, negative while there is room. Without
    // any active joint both stay at -1000 and nothing moves.
    float missingAbove = -1000, missingBelow = -1000;
    for (const auto& head : heads) {
        if (!head || !head->GetObject().IsActiveInHierarchy())
            continue;
        const engine::Vector3 middle = head->GetPosition() + head->GetUp() * kHeadRadius;
        const engine::Vector3 seen = camera.GetTransform().InverseTransformPoint(middle); // z goes into the picture
        missingAbove = std::max(missingAbove, seen.y + kHeadRadius - std::abs(seen.z) * above);
        missingBelow = std::max(missingBelow, kBelowHead - seen.y - std::abs(seen.z) * below);
    }
    for (const auto& toe : toes) {
        if (!toe || !toe->GetObject().IsActiveInHierarchy())
            continue;
        const engine::Vector3 place = toe->GetPosition();
        const engine::Vector3 floor = camera.GetTransform().InverseTransformPoint({place.x, 0, place.z});
        missingBelow = std::max(missingBelow, -floor.y - std::abs(floor.z) * below * kAboveLip);
    }
    // One stands while the other dances on the floor: only from further away both are seen.
    const float back = std::max(missingAbove + missingBelow, 0.f) / (above + below);
    // With 0.3 missing above, 0.2 below and both slopes 0.5, it goes back 0.5, which gains 0.25 on
    // each side; rising by 0.05 then settles both. If only one side lacks room and the other has
    // enough, back is 0 and this shift does it all.
    const float up = std::max(missingAbove - back * above, 0.f) - std::max(missingBelow - back * below, 0.f);
    m_camDistNode->SetLocalPosition(m_camDistNode->GetLocalPosition() + engine::Vector3(0, 0, back));
    m_camRotNode->SetLocalPosition(m_camRotNode->GetLocalPosition() + engine::Vector3(0, up, 0));
}

} // namespace game
