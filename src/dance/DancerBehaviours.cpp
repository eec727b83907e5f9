/*
 * Lets the dancers' animators answer to the game. The state behaviours write parameters into the
 * animator that calls them, while DancerAnimEventListener passes the events that clips raise by
 * name on to the AnimControlMain in m_ac, and drops them while that reference is empty.
 */
#include "dance/DancerBehaviours.h"

#include "dance/AnimControlMain.h"
#include "engine/animation/Animator.h"
#include "engine/core/Random.h"

namespace game {

void DanceEnterIdleBehaviour::WhenEntered(engine::Animator& animator) {
    // AnimControlMain::GetIdleState reads this flag from the heroine's animator; ExitIdleState
    // clears it when a move begins.
    animator.SetBool("inIdle", true);
}
void AnimTalkBehaviour::WhenEntered(engine::Animator& animator) {
    // Flipped rather than drawn, so that the two gestures strictly alternate.
    animator.SetBool("talkAnimAlt", !animator.GetBool("talkAnimAlt"));
}
void MetaEnterIdleBehaviour::WhenLeft(engine::Animator& animator) {
    animator.SetFloat("Random", engine::RandomRange(0.f, 1.f));
    animator.SetSpeed(1);
}

void DancerAnimEventListener::Describe(engine::Describer<DancerAnimEventListener>& type) {
    type.Base<Component>()
        .Field<&DancerAnimEventListener::m_ac>("m_ac")
        .Action("AnimEvent_AttachCamera", &DancerAnimEventListener::AnimEvent_AttachCamera)
        .Action("AnimEvent_DetachCamera", &DancerAnimEventListener::AnimEvent_DetachCamera)
        .Action("AnimEvent_CameraDim", &DancerAnimEventListener::AnimEvent_CameraDim)
        .Action("AnimEvent_DancePause", &DancerAnimEventListener::AnimEvent_DancePause);
}
void DancerAnimEventListener::AnimEvent_AttachCamera(int boneIndex) {
    if (m_ac)
        m_ac->AttachCameraToAnimationStart(boneIndex);
}
void DancerAnimEventListener::AnimEvent_DetachCamera() {
    if (m_ac)
        m_ac->AttachCameraToAnimationEnd();
}
void DancerAnimEventListener::AnimEvent_CameraDim() {
    if (m_ac)
        m_ac->StartCameraDimmer("DimFast");
}
void DancerAnimEventListener::AnimEvent_DancePause() {
    if (m_ac)
        m_ac->DancePausePoint();
}

} // namespace game
