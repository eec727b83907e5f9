/*
 * Plays dance steps on test couples at the press of a key and keeps a camera beside one man.
 * AnimControl turns keys into animator states, lines the couples up before each step and lets one
 * shared speed glide towards a target that the keys change. DanceCamera works apart from it and
 * eases angle, height and distance towards the values set in the scene.
 */
#include "dance/AnimControl.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Input.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Transform.h"
#include "engine/display/Camera.h"

namespace game {

using engine::Input;
using engine::Vector3;

void AnimControl::Describe(engine::Describer<AnimControl>& type) {
    type.Base<Component>()
        .Field<&AnimControl::m_dancers>("m_dancers")
        .Field<&AnimControl::m_step>("m_step")
        .Field<&AnimControl::m_halfStep>("m_halfStep")
        .Field<&AnimControl::m_camera>("m_camera")
        .Field<&AnimControl::m_tileColours>("m_tileColours")
        .Field<&AnimControl::m_freezeTime>("m_freezeTime");
}

void AnimControl::EachFrame() {
    constexpr std::string_view kSteps = "1234567", kHalfSteps = "QWERT";
    // The key 3 plays m_step with a 3 behind it, "Static_3" unless the scene sets another prefix.
    for (size_t i = 0; i < kSteps.size(); ++i)
        if (Input::WasKeyPressed(engine::KeyOf(kSteps[i])))
            Dance(m_step + std::to_string(i + 1), m_dancers.size());
    for (size_t i = 0; i < kHalfSteps.size(); ++i)
        if (Input::WasKeyPressed(engine::KeyOf(kHalfSteps[i])))
            Dance(m_halfStep + std::to_string(i + 1), 2);
    if (Input::WasKeyPressed(engine::KeyOf('F')))
        Freeze();
    if (Input::WasKeyPressed(engine::KeyOf('G')))
        m_animTargetSpeed = 2;
    if (Input::WasKeyPressed(engine::KeyOf('J')))
        AlignCouples();
    // The speed changes by 3 a second, so going from 1 down to 0.05 takes about a third of a
    // second.
    m_animSpeed = engine::MoveTowards(m_animSpeed, m_animTargetSpeed, 3 * engine::Clock::GetDeltaTime());
    for (const auto& dancer : m_dancers)
        if (dancer)
            dancer->SetSpeed(m_animSpeed);
}

void AnimControl::Dance(const std::string& state, size_t dancers) {
    constexpr float kBlend = 0.1f;
    AlignCouples();
    for (size_t i = 0; i < std::min(dancers, m_dancers.size()); ++i)
        if (m_dancers[i])
            m_dancers[i]->CrossFade(state, kBlend);
}

void AnimControl::Freeze() {
    constexpr float kFrozen = 0.05f;
    m_animTargetSpeed = kFrozen;
    // With no colours there would be no index to draw, so the empty list is ruled out first.
    if (m_camera && !m_tileColours.empty())
        m_camera->clearColour = m_tileColours[size_t(engine::RandomRange(0, int(m_tileColours.size())))];
    // The thaw sets the target to 1 whatever it was before, so a double speed does not come back
    // after a freeze.
    CallLater(double(m_freezeTime), engine::Bind<&AnimControl::UnfreezeAnim>(this));
}

void AnimControl::AlignCouples() {
    // Partners sit next to each other in the list, and the second is put where the first stands. A
    // last dancer without a partner is left alone.
    for (size_t i = 0; i + 1 < m_dancers.size(); i += 2)
        if (m_dancers[i] && m_dancers[i + 1])
            m_dancers[i + 1]->GetTransform().CopyPlace(m_dancers[i]->GetTransform());
}

void DanceCamera::Describe(engine::Describer<DanceCamera>& type) {
    type.Base<Component>()
        .Field<&DanceCamera::m_male_root>("m_male_root")
        .Field<&DanceCamera::m_camRoot>("m_camRoot")
        .Field<&DanceCamera::m_camArm>("m_camArm")
        .Field<&DanceCamera::m_heightTarget>("m_heightTarget")
        .Field<&DanceCamera::m_distTarget>("m_distTarget")
        .Field<&DanceCamera::m_rotAngleTarget>("m_rotAngleTarget");
}

void DanceCamera::WhenStarted() {
    Ease(1);
}

void DanceCamera::EachFrame() {
    Ease(engine::Clock::GetDeltaTime());
}

void DanceCamera::Ease(float part) {
    // A part of 1 lands on the target at once, as at the start; later each frame covers its own
    // seconds as a share of what is left, a sixtieth at 60 frames a second.
    m_now = engine::Lerp(m_now, Vector3(m_rotAngleTarget, m_heightTarget, m_distTarget), part);
    if (!m_male_root || !m_camRoot || !m_camArm)
        return;
    // The arm hangs below the root, so turning the root swings the camera round the man at that
    // distance. The root takes his position but not his rotation, and the view stays steady while
    // he spins.
    m_camArm->SetLocalPosition({0, m_now.y, m_now.z});
    m_camRoot->SetLocalAngles({0, m_now.x, 0});
    m_camRoot->SetPosition(m_male_root->GetPosition());
}

} // namespace game
