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
    if (m_camRotNode && m_camDistNode)
        m_menu = {m_camDistNode->GetLocalPosition().z + m_ownDistance, m_camRotNode->GetLocalPosition().y + m_ownHeight};
    m_now = m_target = GetIdleView();
}

void DancersCamera::SetToMenu() {
    m_target = m_menu;
    Apply(m_menu);
}

void DancersCamera::FollowSideways(float offset) {
    constexpr float kFree = 0.4f;
    m_target.dolly = std::abs(offset) > kFree ? offset : 0;
}

void DancersCamera::Move(float seconds) {
    m_now.distance = Lerp(m_now.distance, m_target.distance, 0.5f * seconds);
    m_now.height = Lerp(m_now.height, m_target.height, 0.5f * seconds);
    m_now.yaw = Lerp(m_now.yaw, m_target.yaw, 0.5f * seconds);
    m_now.dolly = Lerp(m_now.dolly, m_target.dolly, seconds);
    Apply(m_now);
}

void DancersCamera::Apply(const View& view) {
    if (!m_camRotNode || !m_camDistNode)
        return;
    m_camRotNode->SetLocalAngles({0, view.yaw, 0});
    m_camRotNode->SetLocalPosition({view.dolly, view.height - m_ownHeight, 0});
    m_camDistNode->SetLocalPosition({0, 0, view.distance - m_ownDistance});
}

void DancersCamera::KeepInView(const engine::Camera& camera, const std::vector<engine::Ref<engine::Transform>>& heads) {
    constexpr float kAboveHead = 0.34f; // hair included, from the joint of the neck
    if (!m_camRotNode)
        return;
    const float slope = std::tan(engine::DegreesToRadians(camera.GetFieldOfView()) / 2) * (1 - 2 * m_coveredAbove);
    float missing = 0;
    for (const auto& head : heads) {
        if (!head || !head->GetObject().IsActiveInHierarchy())
            continue;
        const engine::Vector3 top = head->GetPosition() + engine::Vector3(0, kAboveHead, 0);
        const engine::Vector3 seen = camera.GetTransform().InverseTransformPoint(top); // z goes into the picture
        missing = std::max(missing, seen.y - std::abs(seen.z) * slope);
    }
    if (missing > 0)
        m_camRotNode->SetLocalPosition(m_camRotNode->GetLocalPosition() + engine::Vector3(0, missing, 0));
}

} // namespace game
