// How the couple answers to what happens in a level.
#include "dance/AnimControlMain.h"
#include "dance/DanceBucket.h"
#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/core/Transform.h"
#include "framework/GeneralHelpers.h"

#include <glm/geometric.hpp>

#include <cmath>

namespace game {

using engine::Animator;
using engine::Bind;

// Nor does anybody wait for a heroine without motions.
bool AnimControlMain::GetIdleState() const {
    // This is the animator's own view of things. m_inIdleState is the game's record, which changes
    // only through the methods here, so the two may differ for a while.
    return !m_animFemale || !m_animFemale->GetCurrentState().shortNameHash || m_animFemale->GetBool("inIdle");
}

// A move has ended: the next one that waits, or a rest.
void AnimControlMain::LeaveIdleState() {
    // What waits goes by importance: the victory, then five more moves, then the objectives. One
    // call starts one move, and the exchange clears the flag so that it starts once.
    if (std::exchange(m_queuedVictory, false)) {
        StartVictoryDance();
    } else if (std::exchange(m_queuedFiveMoreMovesAnimation, false)) {
        StartFiveMoreMovesAnim();
    } else if (m_queuedObjectiveAnimations > 0) {
        --m_queuedObjectiveAnimations;
        PlayObjectiveMove();
    } else {
        EnterIdleState();
    }
}

void AnimControlMain::EnterIdleState() {
    m_inIdleState = true;
    AttachCameraToAnimationEnd();
    m_camera.EaseTo(m_camera.GetIdleView());
}
void AnimControlMain::ExitIdleState() {
    m_inIdleState = false;
    // Only the heroine's flag matters, as GetIdleState reads no other. Were it left set, the next
    // PlayDanceAnim would take the couple for idle and let any move replace the one that has just
    // begun.
    if (m_animFemale)
        m_animFemale->SetBool("inIdle", false);
}

void AnimControlMain::RememberRest() {
    m_rest.clear();
    // A missing joint gets a matrix too, so that the indices stay those of m_hips, on which
    // IsAsAtRest relies.
    for (const auto& hips : m_hips)
        m_rest.push_back(hips ? hips->GetWorldMatrix() : engine::Matrix4(1));
}

// Near enough for another move to begin without anybody gliding there or spinning round.
bool AnimControlMain::IsAsAtRest() const {
    constexpr float kFar = 0.1f;     // metres
    constexpr float kTurned = 0.95f; // cosine
    for (size_t i = 0; i < m_rest.size(); ++i) {
        if (!m_hips[i])
            continue;
        const engine::Matrix4 now = m_hips[i]->GetWorldMatrix();
        const engine::Vector3 way(now[3] - m_rest[i][3]);
        // Column 3 is the place and column 2 the forward axis. Height is left out of the distance,
        // and a cosine of 0.95 allows a turn of about 18 degrees. With no rest remembered the loop
        // doesn't run and the answer is true.
        if (std::hypot(way.x, way.z) > kFar || glm::dot(engine::Vector3(now[2]), engine::Vector3(m_rest[i][2])) < kTurned)
            return false;
    }
    return true;
}

// False while a move plays that is at least as important.
bool AnimControlMain::PlayDanceAnim(std::string_view stateName, int number, Feedback feedback) {
    // True although nothing plays: the request counts as dealt with.
    if (m_forceNotDance)
        return true;
    // m_feedback is not reset when a move ends, so a finished one is forgotten here, before the
    // comparison. Equal importance is refused as well: a static step doesn't interrupt another.
    if (GetIdleState())
        m_feedback = Feedback::Idle;
    if (m_feedback >= feedback)
        return false;
    AttachCameraToAnimationEnd();
    AlignCharacterRoots();
    const std::string state = std::string(stateName) + std::to_string(number);
    ForBoth([&](Animator& dancer) { dancer.CrossFade(state, m_blendTime); });
    if (const float missed = GetMissedPart(); missed > 0) // the bar has just begun
        ForBoth([&](Animator& dancer) { dancer.CrossFade(state, m_blendTime, 0, missed); });
    m_feedback = feedback;
    ExitIdleState();
    return true;
}

void AnimControlMain::PlayAnimationFromMatch3(int number, int count, bool halfStep) {
    const auto drawYaw = [](float most) { return engine::RandomRange(-most, most); };
    if (halfStep) {
        // Of the half steps with a count of 3 or less, about half become a celebration, which
        // leaves the camera's target as it is; larger counts always get the half step.
        if (count <= 3 && engine::RandomRange(0.f, 1.f) <= 0.5f) {
            PlayDanceAnim("celebrate", engine::RandomRange(1, 4), Feedback::Celebrate);
            return;
        }
        PlayDanceAnim("Half_In_", number, Feedback::HalfStep);
        m_camera.EaseTo({engine::RandomRange(2.f, 3.f), 0.6f, drawYaw(20)});
        return;
    }
    PlayDanceAnim("Static_In_", number, Feedback::StaticStep);
    // PlayDanceAnim has played nothing in this case, so the camera must not come close either.
    if (m_forceNotDance)
        return;
    // Close up for the step itself; DanceBucketCameraOut takes the camera away again 1.5 seconds
    // later.
    m_camera.EaseTo({1, 0.6f, drawYaw(25)});
    CallLater(1.5, Bind<&AnimControlMain::DanceBucketCameraOut>(this));
}

void AnimControlMain::DanceBucketCameraOut() {
    // Asked when the time is up, not when the step began: by then the move may be over or the
    // victory under way, and the camera just eases back to a distance of 2.
    if (m_allowAnimatedCameras && !m_inQuibTime && !GetIdleState()) {
        const auto isHere = [](const auto& dancer) { return dancer && dancer->GetObject().IsActiveSelf(); };
        // The draw decides only if both are active. Whoever is alone is followed, and true is
        // passed on as bone index 1, false as 0.
        const bool ridesPartner = isHere(m_animMale) && (!isHere(m_animFemale) || engine::RandomRange(0, 2));
        AttachCameraToAnimationStart(ridesPartner);
    } else {
        m_camera.EaseTo({2, 0.6f, engine::RandomRange(-25.f, 25.f)});
    }
}

bool AnimControlMain::StepBucketActivated(const InstantMessageSystem::Parameters* parameters) {
    // The cast gives null for parameters of another kind, which are ignored. Buckets count from 0
    // and states from 1, so bucket 0 plays "Static_In_1".
    if (const auto* const bucket = dynamic_cast<const DanceBucket::InstantMessageParameters*>(parameters))
        PlayAnimationFromMatch3(bucket->m_bucketIndex + 1, 0, false);
    return true;
}

void AnimControlMain::PlayObjectiveMove() {
    // The count has no effect here, since it is read only for half steps.
    PlayAnimationFromMatch3(engine::RandomRange(0, 7), 10, false);
}
void AnimControlMain::AddAnimationFromMatch3Objective() {
    if (m_inIdleState)
        PlayObjectiveMove();
    else
        ++m_queuedObjectiveAnimations;
}

void AnimControlMain::EnableForceNotDance(bool on) {
    m_forceNotDance = on;
    if (!on)
        return;
    m_queuedObjectiveAnimations = 0;
    // Requests that follow then take the direct way into PlayDanceAnim, which ignores them,
    // instead of piling up in the queue until dancing is allowed again.
    m_inIdleState = true;
    SetTriggerOnBoth("danceIdle");
}

void AnimControlMain::OnLevelStart() {
    m_queuedFiveMoreMovesAnimation = false;
}
void AnimControlMain::RequestFiveMoreMovesAnim() {
    // Objectives that still wait are dropped, so that none of them plays after this animation.
    m_queuedObjectiveAnimations = 0;
    if (m_inIdleState)
        StartFiveMoreMovesAnim();
    else
        m_queuedFiveMoreMovesAnimation = true;
}
void AnimControlMain::StartFiveMoreMovesAnim() {
    AlignCharacterRoots();
    m_camera.EaseTo({0, 0.8f});
    SetTriggerOnBoth("fiveMoreMoves");
    // Lowest importance, although the couple is not idle: so the celebration in
    // EndFiveMoreMovesAnim can take over at once.
    m_feedback = Feedback::Idle;
    ExitIdleState();
}
void AnimControlMain::EndFiveMoreMovesAnim() {
    m_queuedFiveMoreMovesAnimation = false;
    PlayDanceAnim("celebrate", 1, Feedback::Celebrate);
    // Taken before SetCharactersToMatch3 places everything anew, and put back after it.
    const DancersCamera::View view = m_camera.GetView();
    SetCharactersToMatch3();
    m_camera.JumpTo(view); // only a level that begins is entered from afar
}

void AnimControlMain::PlayQuibTimeAnim() {
    m_inQuibTime = true;
    m_queuedObjectiveAnimations = 0;
    // A move that still plays is allowed to end: LeaveIdleState then starts the victory. An idle
    // couple begins at once.
    m_queuedVictory = !m_inIdleState;
    if (!m_queuedVictory)
        StartVictoryDance();
}
void AnimControlMain::StartVictoryDance() {
    AttachCameraToAnimationEnd();
    m_camera.EaseTo(m_camera.GetIdleView());
    SetTriggerOnBoth("victoryDance");
    EnableConfetti(false); // begins anew
    EnableConfetti(true);
    ExitIdleState();
}
void AnimControlMain::PlayQuibTimeOutroAnim(int stars) {
    // Otherwise LeaveIdleState could still start the victory dance after the outro.
    m_queuedVictory = false;
    // Set before the trigger, so that the number is there when the animator chooses its way.
    ForBoth([stars](Animator& dancer) { dancer.SetInteger("noOfStars", stars); });
    SetTriggerOnBoth("victoryOutro");
}

void AnimControlMain::PlayTournamentVictoryAnim() {
    SetTriggerOnBoth("tournamentVictory");
    GeneralHelpers::Enable(m_tournamentWinVFX.Get(), true);
}
void AnimControlMain::PlayResultsSequence(int stars) {
    AlignCharacterRoots();
    ForBoth([stars](Animator& dancer) { dancer.SetInteger("noOfStars", stars); });
    SetTriggerOnBoth("match3results");
    if (stars > 0)
        m_camera.EaseTo({2.85f, 0.7f}); // they throw their arms up
    ExitIdleState();
}
void AnimControlMain::EnableConfetti(bool on) {
    GeneralHelpers::Enable(m_resultsConfettiA.Get(), on);
    GeneralHelpers::Enable(m_resultsConfettiB.Get(), on);
}

void AnimControlMain::PlayDanceUpgradedAnimation(int stepIndex, int /*stepLevel*/) {
    SetShoeHeightLayerWeight();
    SetTriggerOnBoth("metaToDance");
    m_cameraTracksCharacters = true;
    // Kept in a member because the delayed call takes no argument; step 3 becomes the state
    // "Upgrade_3".
    m_upgradeStep = stepIndex;
    CallLater(1.5, Bind<&AnimControlMain::PlayDelayedUpgrade>(this));
}
void AnimControlMain::PlayDelayedUpgrade() {
    m_camera.EaseTo({5, 0.5f});
    ForBoth([this](Animator& dancer) {
        // A trigger that is still pending could pull the dancer out of the upgrade state again.
        dancer.ResetTrigger("danceIdle");
        dancer.CrossFade("Upgrade_" + std::to_string(m_upgradeStep), 0.25f);
    });
    ExitIdleState();
}

} // namespace game
