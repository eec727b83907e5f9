/*
 * Runs a choreography as a list of stages, paced by the heroine's animator. BeginDanceSequence
 * copies the stages and darkens the camera; a second later SequenceStartCharacters puts the couple
 * in place, and from then on EachFrame calls NextStage whenever her state nears its end. Each
 * stage sends a message, plays its state and places the camera. When the stages run out or are
 * skipped, End darkens the camera again and the menu is restored one and a half seconds later.
 */
#include "dance/AnimControlDanceSequence.h"

#include "dance/AnimControlMain.h"
#include "dance/DanceAnimContainer.h"
#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/core/Transform.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/CharacterCustomisation.h"
#include "framework/ParseEnum.h"
#include "services/AdjustQualitySettings.h"

namespace game {

using engine::Bind;
using Attach = Choreography::ChoreographyCameraAttach;
using Who = Choreography::ChoreographyAnimatedCharacters;

void AnimControlDanceSequence::Describe(engine::Describer<AnimControlDanceSequence>& type) {
    type.Base<Component>()
        .Field<&AnimControlDanceSequence::m_animScript>("m_animScript")
        .Field<&AnimControlDanceSequence::m_ID>("m_ID")
        .Field<&AnimControlDanceSequence::m_manualTest>("m_manualTest")
        .Field<&AnimControlDanceSequence::m_outTransitionNormalizedStart>("m_outTransitionNormalizedStart");
}

void AnimControlDanceSequence::WhenCreated() {
    // Without an id nothing is listened to. WhenDestroyed makes the same test and builds the same
    // key, so that what was added is what is removed.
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
    // A style that brings no choreography of a kind leaves the one from the style before it in
    // place.
    const auto take = [](auto& own, const auto& brought) { own = brought ? brought : own; };
    take(m_choreography, style.m_choreography);
    take(m_endOfDayChoreographyIntro, style.m_endOfDayChoreographyIntro);
    take(m_endOfDayChoreographyOutro, style.m_endOfDayChoreographyOutro);
}

bool AnimControlDanceSequence::BeginDanceSequence(const Choreography* choreography) {
    // m_isStarting covers the second before m_sequenceActive is set. Without it a second call in
    // that time would replace the stages and order a second start.
    if (m_sequenceActive || m_isStarting)
        return false;
    if (!choreography)
        choreography = m_choreography.Get();
    // The stages are copied, so a style taken during the dance does not change it. Without any
    // choreography the list is empty, and the first NextStage ends the sequence.
    m_stages = choreography ? choreography->m_sequence : std::vector<Stage>();
    m_partnerCostume = choreography ? choreography->m_maleDancerOverride : std::string();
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
    InstantMessageSystem::SendMessage(AdjustQualitySettings::QUALITY_OVERRIDE_ENERGYSAVER_MESSAGE);
    if (CharacterCameraController* const camera = CharacterCameraController::Instance())
        camera->SetScreenMode(ScreenMode::Menu);
    if (!m_animScript)
        return;
    if (!m_partnerCostume.empty())
        DressPartner(m_partnerCostume);
    // This comes before the partner is placed, because it moves both dancers to their menu places
    // and turns them to zero. He is then put in the middle and turned, and AlignCharacterRoots
    // copies that to her.
    m_animScript->SetCharactersToMenu();
    if (const auto partner = m_animScript->AnimMale()) {
        partner->GetTransform().SetLocalPosition({0, 0, 0});
        partner->GetTransform().SetLocalAngles({0, m_animScript->GetStartRotation(), 0});
    }
    m_animScript->AlignCharacterRoots();
    // The jump sets where the glide begins: the first value goes from 4 to 3 while the second
    // stays at 0.7.
    m_animScript->GetCameraRig().JumpTo({4, 0.7f});
    m_animScript->GetCameraRig().EaseTo({3, 0.7f});
    for (const auto& dancer : GetDancers(Who::Both)) {
        dancer->Play("metaIdle"); // whoever was still walking stands here now
        // SetCharactersToMenu has set this trigger, and Play has already brought the dancer there.
        // Left standing, it could pull the dancer out of the choreography later.
        dancer->ResetTrigger("metaIdle");
        dancer->SetBool("InChoreography", true);
    }
    // SetCharactersToMenu gave the heels layer its full weight; this brings it down to the limit
    // for dances.
    m_animScript->SetShoeHeightLayerWeight();
    m_animScript->EndCameraDimmer();
}

void AnimControlDanceSequence::DressPartner(const std::string& costume) {
    CharacterCustomisation* const partner = CharacterCustomisation::InstanceMale();
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    CharacterCostumeDefault* const chosen =
        partner && catalogue && catalogue->IsLoaded() ? partner->GetCostume(costume) : nullptr;
    // While the catalogue is not loaded, or the partner has no such costume, he keeps his clothes
    // and m_changedMale stays as it was.
    if (!chosen)
        return;
    partner->GetObject().SetActive(true);
    partner->SetRendererCostume(chosen->GetCostume(catalogue->GetCatalogueManager()), false);
    m_changedMale = true;
}

void AnimControlDanceSequence::DressPartnerAsAlways() {
    CharacterCustomisation* const partner = CharacterCustomisation::InstanceMale();
    // The mark is cleared even if he is gone. Whoever was not dressed for the dance is not touched
    // here.
    if (!std::exchange(m_changedMale, false) || !partner)
        return;
    partner->SetRendererCostume(partner->GetPlayerCostume(), false);
    // DressPartner may have switched him on for a dance style without a partner. The one caller
    // has already checked m_animScript.
    partner->GetObject().SetActive(m_animScript->HasPartner());
}

std::vector<engine::Ref<engine::Animator>> AnimControlDanceSequence::GetDancers(Who who) const {
    // She comes before him, and a missing dancer is left out, so callers need not check what they
    // get.
    std::vector<engine::Ref<engine::Animator>> dancers;
    if (m_animScript && m_animScript->AnimFemale() && who != Who::Male)
        dancers.push_back(m_animScript->AnimFemale());
    if (m_animScript && m_animScript->AnimMale() && who != Who::Female)
        dancers.push_back(m_animScript->AnimMale());
    return dancers;
}

// A stage starts near the end of the state before it, and the next one only after its own state has begun.
void AnimControlDanceSequence::EachFrame() {
    // The test flag stays set until a sequence has really been accepted.
    if (m_manualTest && m_choreography)
        m_manualTest = !BeginDanceSequence(nullptr);
    if (!m_sequenceActive)
        return;
    const auto heroine = m_animScript ? m_animScript->AnimFemale() : nullptr;
    const engine::AnimatorStateInfo state = heroine ? heroine->GetCurrentState() : engine::AnimatorStateInfo();
    const bool isMissing = state.length <= 0, isNearEnd = state.normalisedTime > m_outTransitionNormalizedStart;
    // With a limit of 0.95, her state at 0.96 calls NextStage, which sets m_inTransition. The old
    // state is still the current one for a while, and the flag keeps it from using up more stages;
    // once the new state reports a small time, the flag falls. The first stage does not wait for
    // the idle state to end. A state without length is passed over, so a missing animation cannot
    // stop the sequence.
    if ((isNearEnd || isMissing || m_currentIndex == 0) && !m_inTransition)
        NextStage();
    else if (!isNearEnd || isMissing)
        m_inTransition = false;
}

void AnimControlDanceSequence::NextStage() {
    if (m_currentIndex >= m_stages.size())
        return End();
    m_inTransition = m_animScript && m_animScript->AnimFemale();
    // A copy, since a listener to the message below may skip the sequence, and that clears
    // m_stages.
    const Stage stage = m_stages[m_currentIndex];
    const ChoreographyStageMessageParameter parameters(stage);
    InstantMessageSystem::SendMessage(CHOREOGRAPHY_STAGE_MESSAGE, &parameters);
    // The index is raised here, and its old value tells whether this is the first stage, which
    // starts without a blend.
    PlayStage(stage, m_currentIndex++ == 0);
    if (m_animScript)
        PlaceCamera(stage);
}

void AnimControlDanceSequence::PlayStage(const Stage& stage, bool isFirst) {
    // A stage of type Travel with index 2 plays "Travel_2" unless it names its animation itself.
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
    // A place that still waits from the stage before must not be used for this one. In a cut the
    // couple moves at once; with a blend the move waits for AttachCameraDelayed, where the change
    // of camera covers the jump.
    m_placeAtCameraCut.reset();
    if (stage.m_repositionCharacters && isCut)
        m_animScript->PlaceCouple(stage.m_characterPosition);
    else if (stage.m_repositionCharacters)
        m_placeAtCameraCut = stage.m_characterPosition;
    if (stage.m_AttachCamera == Attach::None)
        return FilmCouple(stage.m_type == Choreography::DanceMoveType::Travel, isCut);
    // This gives 1 for him and 0 for her, as AttachCameraToAnimationStart expects.
    const int bone = stage.m_AttachCamera == Attach::Male;
    if (isCut)
        return m_animScript->AttachCameraToAnimationStart(bone);
    // During a blend the camera stands still for half a second before it goes to the dancer's
    // bone.
    m_animScript->DetachCameraStatic();
    CallLater(0.5, Bind<&AnimControlDanceSequence::AttachCameraDelayed>(this, bone));
}

// From where it dances now; a couple on its way gets room in front of it.
void AnimControlDanceSequence::FilmCouple(bool isTravelling, bool isCut) {
    // The stage before may have left the camera on a bone, where MoveCamera would not place it.
    m_animScript->AttachCameraToAnimationEnd();
    DancersCamera& camera = m_animScript->GetCameraRig();
    if (const auto partner = m_animScript->AnimMale())
        camera.TurnAbout(partner->GetTransform().GetPosition() + partner->GetTransform().GetForward() * (isTravelling ? 2.f : 0),
                         !isCut);
    camera.EaseTo({engine::RandomRange(3.f, 5.f), 0.4f, engine::RandomRange(-10.f, 10.f)});
}

void AnimControlDanceSequence::AttachCameraDelayed(int boneIndex) {
    // The sequence may have ended in the half second since this call was ordered.
    if (!m_sequenceActive || !m_animScript)
        return;
    m_animScript->ReAttachCameraFromStatic(boneIndex);
    if (m_placeAtCameraCut)
        m_animScript->PlaceCouple(*m_placeAtCameraCut);
}

void AnimControlDanceSequence::EachLateFrame() {
    // SetCharactersToMenu has turned off the tracking with which AnimControlMain moves the camera
    // in a level, so it is moved from here, at a pace of its own.
    if (m_sequenceActive && m_animScript)
        m_animScript->MoveCamera({.height = 1.5f, .yaw = 3.5f});
}

void AnimControlDanceSequence::SkipSequence() {
    if (m_sequenceActive)
        End();
}

void AnimControlDanceSequence::End() {
    // Cleared before the finished message goes out, so that a listener can begin the next
    // choreography at once. That one starts a second later, after the quality has been restored
    // below, and so its own override holds.
    m_sequenceActive = false;
    m_stages.clear();
    for (const auto& dancer : GetDancers(Who::Both))
        dancer->SetBool("InChoreography", false);
    if (m_animScript)
        m_animScript->StartCameraDimmer();
    CallLater(1.5, Bind<&AnimControlDanceSequence::ResetCharactersToMenuFromChoreography>(this));
    if (!m_ID.empty())
        InstantMessageSystem::SendMessage(GetFinishedInstantMessageKey(m_ID));
    InstantMessageSystem::SendMessage(AdjustQualitySettings::QUALITY_RESTORE_ENERGYSAVER_MESSAGE);
}

void AnimControlDanceSequence::ResetCharactersToMenuFromChoreography() {
    // A choreography begun by a listener to the finished message is active after one second,
    // before this call at one and a half, and must not be thrown back to the menu. The partner's
    // usual clothes then wait for the end of that one.
    if (!m_animScript || m_sequenceActive)
        return;
    m_animScript->SetCharactersToMenu();
    m_animScript->EndCameraDimmer();
    DressPartnerAsAlways();
}

} // namespace game
