#include "dance/AnimControlDanceSequence.h"

#include "dance/AnimControlMain.h"
#include "dance/DanceAnimContainer.h"
#include "engine/animation/Animator.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Transform.h"
#include "framework/ParseEnum.h"

namespace game {

using engine::Bind;
using Attach = Choreography::ChoreographyCameraAttach;
using Who = Choreography::ChoreographyAnimatedCharacters;

void AnimControlDanceSequence::Describe(engine::Describer<AnimControlDanceSequence>& type) {
    type.Base<Component>()
        .Field<&AnimControlDanceSequence::m_animScript>("m_animScript")
        .Field<&AnimControlDanceSequence::m_ID>("m_ID")
        .Field<&AnimControlDanceSequence::m_outTransitionNormalizedStart>("m_outTransitionNormalizedStart");
}

void AnimControlDanceSequence::WhenCreated() {
    if (!m_ID.empty())
        InstantMessageSystem::AddListener(GetTriggerInstantMessageKey(m_ID),
                                          Bind<&AnimControlDanceSequence::BeginDanceSequenceTrigger>(this));
}
void AnimControlDanceSequence::WhenDestroyed() {
    if (!m_ID.empty())
        InstantMessageSystem::RemoveListener(GetTriggerInstantMessageKey(m_ID),
                                             Bind<&AnimControlDanceSequence::BeginDanceSequenceTrigger>(this));
}

void AnimControlDanceSequence::TakeStyle(const DanceAnimContainer& style) {
    const auto take = [](auto& own, const auto& brought) { own = brought ? brought : own; };
    take(m_choreography, style.m_choreography);
    take(m_endOfDayChoreographyIntro, style.m_endOfDayChoreographyIntro);
    take(m_endOfDayChoreographyOutro, style.m_endOfDayChoreographyOutro);
}

bool AnimControlDanceSequence::BeginDanceSequence(const Choreography* choreography) {
    if (m_sequenceActive || m_isStarting)
        return false;
    if (!choreography)
        choreography = m_choreography.Get();
    m_stages = choreography ? choreography->m_sequence : std::vector<Stage>();
    m_isStarting = true;
    if (m_animScript)
        m_animScript->StartCameraDimmer();
    CallLater(1, Bind<&AnimControlDanceSequence::SequenceStartCharacters>(this));
    return true;
}

void AnimControlDanceSequence::SequenceStartCharacters() {
    m_isStarting = false;
    m_sequenceActive = true;
    m_currentIndex = 0;
    m_inTransition = false;
    InstantMessageSystem::SendMessage("QUALITY_OVERRIDE_ENERGYSAVER");
    if (!m_animScript)
        return;
    m_animScript->SetCharactersToMenu();
    if (const auto partner = m_animScript->AnimMale())
        partner->GetTransform().SetLocalPosition({0, 0, 0});
    m_animScript->AlignCharacterRoots();
    m_animScript->GetCameraRig().JumpTo({4, 0.7f});
    m_animScript->GetCameraRig().EaseTo({3, 0.7f});
    for (const auto& dancer : GetDancers(Who::Both)) {
        dancer->ResetTrigger("metaIdle");
        dancer->SetBool("InChoreography", true);
    }
    m_animScript->SetShoeHeightLayerWeight();
}

std::vector<engine::Ref<engine::Animator>> AnimControlDanceSequence::GetDancers(Who who) const {
    std::vector<engine::Ref<engine::Animator>> dancers;
    if (m_animScript && m_animScript->AnimFemale() && who != Who::Male)
        dancers.push_back(m_animScript->AnimFemale());
    if (m_animScript && m_animScript->AnimMale() && who != Who::Female)
        dancers.push_back(m_animScript->AnimMale());
    return dancers;
}

// A stage starts near the end of the state before it, and the next one only after its own state has begun.
void AnimControlDanceSequence::EachFrame() {
    if (!m_sequenceActive)
        return;
    const auto heroine = m_animScript ? m_animScript->AnimFemale() : nullptr;
    const bool isNearEnd = !heroine || heroine->GetCurrentState().normalisedTime > m_outTransitionNormalizedStart;
    if ((isNearEnd || m_currentIndex == 0) && !m_inTransition)
        NextStage();
    else if (!isNearEnd)
        m_inTransition = false;
}

void AnimControlDanceSequence::NextStage() {
    if (m_currentIndex >= m_stages.size())
        return End();
    m_inTransition = m_animScript && m_animScript->AnimFemale();
    const Stage stage = m_stages[m_currentIndex];
    const ChoreographyStageMessageParameter parameters(stage);
    InstantMessageSystem::SendMessage(CHOREOGRAPHY_STAGE_MESSAGE, &parameters);
    PlayStage(stage, m_currentIndex++ == 0);
    if (m_animScript)
        PlaceCamera(stage);
}

void AnimControlDanceSequence::PlayStage(const Stage& stage, bool isFirst) {
    const std::string state = stage.m_specificAnimName.empty() ? GetEnumName(stage.m_type) + "_" + std::to_string(stage.m_index)
                                                               : stage.m_specificAnimName;
    for (const auto& dancer : GetDancers(stage.m_charactersToAnimate))
        if (isFirst)
            dancer->Play(state);
        else
            dancer->CrossFade(state, stage.m_blendTime);
}

void AnimControlDanceSequence::PlaceCamera(const Stage& stage) {
    const bool isCut = stage.m_blendTime <= 0;
    m_placeAtCameraCut.reset();
    if (stage.m_repositionCharacters && isCut)
        m_animScript->PlaceCouple(stage.m_characterPosition);
    else if (stage.m_repositionCharacters)
        m_placeAtCameraCut = stage.m_characterPosition;
    if (stage.m_AttachCamera == Attach::None) {
        m_animScript->AttachCameraToAnimationEnd();
        m_animScript->GetCameraRig().EaseTo({engine::RandomRange(3.f, 5.f), 0.4f, engine::RandomRange(-10.f, 10.f)});
        return;
    }
    const int bone = stage.m_AttachCamera == Attach::Male;
    if (isCut)
        return m_animScript->AttachCameraToAnimationStart(bone);
    m_animScript->DetachCameraStatic();
    CallLater(0.5, Bind<&AnimControlDanceSequence::AttachCameraDelayed>(this, bone));
}

void AnimControlDanceSequence::AttachCameraDelayed(int boneIndex) {
    if (!m_sequenceActive || !m_animScript)
        return;
    m_animScript->ReAttachCameraFromStatic(boneIndex);
    if (m_placeAtCameraCut)
        m_animScript->PlaceCouple(*m_placeAtCameraCut);
}

void AnimControlDanceSequence::EachLateFrame() {
    if (m_sequenceActive && m_animScript)
        m_animScript->MoveCamera();
}

void AnimControlDanceSequence::SkipSequence() {
    if (m_sequenceActive)
        End();
}

void AnimControlDanceSequence::End() {
    m_sequenceActive = false;
    m_stages.clear();
    for (const auto& dancer : GetDancers(Who::Both))
        dancer->SetBool("InChoreography", false);
    if (m_animScript)
        m_animScript->StartCameraDimmer();
    CallLater(1.5, Bind<&AnimControlDanceSequence::ResetCharactersToMenuFromChoreography>(this));
    if (!m_ID.empty())
        InstantMessageSystem::SendMessage(GetFinishedInstantMessageKey(m_ID));
    InstantMessageSystem::SendMessage("QUALITY_RESTORE_ENERGYSAVER");
}

void AnimControlDanceSequence::ResetCharactersToMenuFromChoreography() {
    if (m_animScript && !m_sequenceActive)
        m_animScript->SetCharactersToMenu();
}

} // namespace game
