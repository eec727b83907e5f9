/*
 * Hands the outfit's renderer the partner's thighs and shins as obstacles each late frame, with
 * the level direction from his hips to the wearer's. WearsSkirt and FindJoints keep what they
 * found, so a mesh is judged and a skeleton searched only after a change. Without a skirt, a
 * partner or a joint, or when he is too far away or inactive, the obstacles are cleared.
 */
#include "fashion/SkirtGivesWay.h"

#include "engine/core/Transform.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/FitLegWear.h"

#include <glm/geometric.hpp>

namespace game {

using engine::SkinnedMeshRenderer;
using engine::Vector3;

namespace {

constexpr float kReach = 1.2f; // from hips to hips: further away no skirt touches him
constexpr float kThigh = 0.1f; // how thick a leg is in its trousers
constexpr float kShin = 0.08f;
constexpr float kBelowHip = 0.4f; // the part of the thigh that is left out: up there the two hold each other

Vector3 GetPlace(const engine::Ref<engine::SceneObject>& joint) {
    return joint->GetTransform().GetPosition();
}

} // namespace

void SkirtGivesWay::Describe(engine::Describer<SkirtGivesWay>& type) {
    type.Base<Component>().Field<&SkirtGivesWay::m_outfit>("m_outfit");
}

bool SkirtGivesWay::WearsSkirt() {
    if (!m_outfit || !m_outfit->GetMesh() || m_outfit->GetMesh() == m_lastMesh)
        return m_outfit && m_isSkirt;
    m_lastMesh = m_outfit->GetMesh();
    m_isSkirt = IsSkirt(*m_lastMesh);
    return m_isSkirt;
}

bool SkirtGivesWay::FindJoints() {
    CharacterCustomisation* const partner = CharacterCustomisation::InstanceMale();
    if (partner && partner != m_partner) {
        const engine::SceneObject& him = partner->GetObject();
        m_ownHips = GetObject().FindBelow("hips");
        m_hips = him.FindBelow("hips");
        m_legs = {{{him.FindBelow("thigh.L"), him.FindBelow("shin.L"), him.FindBelow("foot.L")},
                   {him.FindBelow("thigh.R"), him.FindBelow("shin.R"), him.FindBelow("foot.R")}}};
    }
    // Also forgets a partner who is gone, so the joints are looked up anew when one appears.
    m_partner = partner;
    const auto isThere = [](const engine::Ref<engine::SceneObject>& joint) { return bool(joint); };
    return m_partner && m_ownHips && m_hips && std::ranges::all_of(m_legs[0], isThere) && std::ranges::all_of(m_legs[1], isThere);
}

void SkirtGivesWay::EachLateFrame() {
    if (!m_outfit)
        return;
    // Zero stands for no skirt or no joints; the test below then returns before it reaches
    // m_partner, which may be null.
    Vector3 away = WearsSkirt() && FindJoints() ? GetPlace(m_ownHips) - GetPlace(m_hips) : Vector3(0, 0, 0);
    away.y = 0;
    const float distance = glm::length(away);
    if (distance == 0 || distance > kReach || !m_partner->GetObject().IsActiveInHierarchy())
        return m_outfit->ClearObstacles();
    std::array<SkinnedMeshRenderer::Obstacle, SkinnedMeshRenderer::kObstacles> obstacles;
    for (size_t leg = 0; leg < m_legs.size(); ++leg) {
        const auto& [hip, knee, ankle] = m_legs[leg];
        // Starts 40% of the way from hip to knee. The two legs fill places 0 to 3, so kObstacles
        // must be at least 4.
        obstacles[leg * 2] = {engine::Lerp(GetPlace(hip), GetPlace(knee), kBelowHip), GetPlace(knee), kThigh};
        obstacles[leg * 2 + 1] = {GetPlace(knee), GetPlace(ankle), kShin};
    }
    m_outfit->SetObstacles(away / distance, obstacles);
}

} // namespace game
