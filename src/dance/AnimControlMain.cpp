/*
 * Keeps the couple on the stage: their dance style, places, turning, animation speed and camera.
 * Requests for a dance are held by priority, LoadNextDance loads one scene at a time, and
 * TakeStyle hands its controllers and places to the dancers. SetCharactersToMenu and
 * SetCharactersToMatch3 bring the couple into a known state for the menu or a level. EachFrame
 * sets the speed from the freeze target and the pulse of the music; EachLateFrame then corrects
 * places and moves the camera. m_room, m_cameraTracksCharacters and m_cameraIsAnimated tell these
 * parts what they may touch.
 */
#include "dance/AnimControlMain.h"

#include "dance/DanceBucket.h"
#include "dance/DanceStepManager.h"
#include "dance/MaterialTimeController.h"
#include "engine/animation/Animator.h"
#include "engine/audio/MusicPlayer.h"
#include "engine/canvas/Input.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Transform.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/SceneLoading.h"
#include "engine/display/Camera.h"
#include "engine/display/ModelsAhead.h"
#include "engine/display/RenderTexture.h"
#include "engine/display/Screen.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/CharacterCostumeSwapper.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/WardrobeCurtainManager.h"
#include "framework/ParseEnum.h"
#include "framework/TimeUtil.h"
#include "match3/play/BoardView.h"
#include "match3/play/LevelStory.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Animator;
using engine::Bind;
using engine::Vector3;

namespace {

constexpr int kHeelsLayer = 2;
constexpr float kHighestHeelsInDances = 0.6f;
constexpr int kTournamentScreen = 1;
constexpr float kHurry = 1.5f; // of who makes room for new scenery, or for a victory

std::string_view GetPartnerFor(DanceType dance) {
    return dance == DanceType::Jive ? "male_partner2" : dance == DanceType::ChaCha ? "male_partner3" : "male_partner";
}

} // namespace

void AnimControlMain::AnimDataSceneInfo::Describe(engine::Describer<AnimDataSceneInfo>& type) {
    type.Field<&AnimDataSceneInfo::m_danceType>("m_danceType")
        .Field<&AnimDataSceneInfo::m_sceneName>("m_sceneName")
        .Field<&AnimDataSceneInfo::m_motions>("m_motions");
}

void AnimControlMain::Describe(engine::Describer<AnimControlMain>& type) {
    type.Base<Component>()
        .Field<&AnimControlMain::m_animMale>("m_animMale")
        .Field<&AnimControlMain::m_animFemale>("m_animFemale")
        .Field<&AnimControlMain::m_characterCamera>("m_characterCamera")
        .Field<&AnimControlMain::m_cameraDimmerAnim>("m_cameraDimmerAnim")
        .Field<&AnimControlMain::m_resultsConfettiA>("m_resultsConfettiA")
        .Field<&AnimControlMain::m_resultsConfettiB>("m_resultsConfettiB")
        .Field<&AnimControlMain::m_tournamentWinVFX>("m_tournamentWinVFX")
        .Field<&AnimControlMain::m_danceSequenceScript>("m_danceSequenceScript")
        .Field<&AnimControlMain::m_camera>("m_camera")
        .Field<&AnimControlMain::m_animDataScenes>("m_animDataScenes")
        .Field<&AnimControlMain::m_blendTime>("m_blendTime")
        .Field<&AnimControlMain::m_freezeSpeed>("m_freezeSpeed")
        .Action("AddAnimationFromMatch3Objective", &AnimControlMain::AddAnimationFromMatch3Objective);
}

AnimControlMain* AnimControlMain::Instance() {
    return engine::FindComponentOfType<AnimControlMain>();
}

DanceType AnimControlMain::GetCurrentDance() {
    // Until a dance has been chosen, or where there is no couple, the answer is the dance stored
    // last by OnDiaryTodayUpdated, and a waltz if none was stored.
    const AnimControlMain* const dancers = Instance();
    if (dancers && dancers->m_currentDance != DanceType::Any)
        return dancers->m_currentDance;
    return ParseEnumWithDefault(engine::Preferences::GetText(PLAYER_PREFS_CURRENT_DANCE_TYPE, "Waltz"), DanceType::Waltz);
}

void AnimControlMain::WhenStarted() {
    // The places set in the scene are remembered before anything moves, because the later resets
    // go back to them. TakeStyle may replace those of the two dancers.
    m_stageCentre = GetTransform().GetLocalPosition();
    ForBoth([this](Animator& dancer) {
        const auto add = [&dancer](DancersCamera::Joints& joints, std::string_view name) {
            if (const engine::SceneObject* const joint = dancer.GetObject().FindBelow(name))
                joints.push_back(&joint->GetTransform());
        };
        add(m_heads, "head");
        add(m_toes, "toe.L");
        add(m_toes, "toe.R");
        add(m_hips, "hips");
    });
    if (m_animMale)
        m_maleStartPos = m_animMale->GetTransform().GetLocalPosition();
    if (m_animFemale)
        m_femaleStartPos = m_animFemale->GetTransform().GetLocalPosition();
    if (m_characterCamera) {
        m_cameraStartPos = m_characterCamera->GetTransform().GetLocalPosition();
        m_cameraHolder = m_characterCamera->GetObject().GetParent();
    }
    m_camera.RememberMenuPlace();
    EnableConfetti(false);
    InstantMessageSystem::AddListener(LevelStory::TODAY_UPDATED, Bind<&AnimControlMain::OnDiaryTodayUpdated>(this));
    InstantMessageSystem::AddListener(DanceBucket::BUCKET_ACTIVATION_MESSAGE, Bind<&AnimControlMain::StepBucketActivated>(this));
    // This is asked before the diary, so the first load is for this dance; the diary's request
    // then waits in the map until that load has ended.
    if (LevelBuckets::NextSteps) // chosen for the level that begins
        LoadDance(LevelBuckets::NextSteps->dance, DancePriority_Replay);
    OnDiaryTodayUpdated();
}

void AnimControlMain::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(LevelStory::TODAY_UPDATED, Bind<&AnimControlMain::OnDiaryTodayUpdated>(this));
    InstantMessageSystem::RemoveListener(DanceBucket::BUCKET_ACTIVATION_MESSAGE,
                                         Bind<&AnimControlMain::StepBucketActivated>(this));
    DimScenery(false); // the place stays
    if (m_danceScene)
        engine::UnloadScene(*m_danceScene);
}

void AnimControlMain::SetTriggerOnBoth(std::string_view trigger) {
    ForBoth([trigger](Animator& dancer) { dancer.SetTrigger(trigger); });
}

// --- The dance ---

bool AnimControlMain::OnDiaryTodayUpdated() {
    if (const std::optional<DanceType> dance = DanceStepManager::GetDanceOfTheDay()) {
        // The day's dance is stored so that a day without one goes on with the last.
        engine::Preferences::SetText(PLAYER_PREFS_CURRENT_DANCE_TYPE, GetEnumName(*dance));
        LoadDance(*dance, DancePriority_Diary);
    } else {
        LoadDance(ParseEnumWithDefault(engine::Preferences::GetText(PLAYER_PREFS_CURRENT_DANCE_TYPE, "Waltz"), DanceType::Waltz),
                  DancePriority_Diary);
    }
    return false;
}

void AnimControlMain::LoadDance(DanceType danceType, int priority) {
    const auto request = m_danceTypeRequests.find(priority);
    // Each priority holds one dance. The same request again does nothing, and another dance takes
    // the place of the earlier one.
    if (request != m_danceTypeRequests.end() && request->second == danceType)
        return;
    m_danceTypeRequests[priority] = danceType;
    LoadNextDance();
}

void AnimControlMain::LoadNextDance() {
    if (m_loadingDance)
        return;
    // A request for Any counts as none. With Waltz from the diary and Jive at a higher priority
    // the couple dances Jive; once the higher one is set to Any, Waltz is found again.
    DanceType next = DanceType::Any;
    for (const auto& [priority, dance] : m_danceTypeRequests) // the highest comes last
        next = dance == DanceType::Any ? next : dance;
    if (next == DanceType::Any || next == m_currentDance)
        return;
    if (CharacterCustomisation* const partner = CharacterCustomisation::InstanceMale())
        partner->SetCharacterID(std::string(GetPartnerFor(next)));
    const auto scene = std::ranges::find(m_animDataScenes, next, &AnimDataSceneInfo::m_danceType);
    if (scene == m_animDataScenes.end())
        return;
    // Both are set before the routine starts: the flag holds back a second load, and
    // GetCurrentDance already names the coming dance while its scene is loading.
    m_loadingDance = true;
    m_currentDance = next;
    StartRoutine(LoadDanceScene(*scene));
}

// The style is taken by value because the routine goes on over many frames and keeps its own copy.
engine::Routine AnimControlMain::LoadDanceScene(AnimDataSceneInfo style) {
    const auto motions = engine::ModelsAhead::Begin(style.m_motions); // a large file
    if (m_danceScene) {                                               // the first one is loaded behind a loading screen
        if (motions)
            co_yield motions;
        if (m_danceScene)
            co_yield engine::UnloadScene(*m_danceScene);
    }
    const std::shared_ptr<engine::SceneLoad> load = engine::LoadScene(style.m_sceneName);
    m_danceScene = load->GetScene(); // it goes with the couple, which may not wait for it
    co_yield load;
    m_container = engine::FindComponentOfType<DanceAnimContainer>();
    if (m_container) {
        const auto isShown = [](const auto& dancer) { return dancer && dancer->GetObject().IsActiveSelf(); };
        // Equal values mean that somebody has to appear or go: he is shown (true) and the style
        // disables him (true). The curtain is used in that case, so that nobody pops in or out in
        // plain sight.
        const bool changes = isShown(m_animMale) == m_container->m_disableMaleCharacter ||
                             isShown(m_animFemale) == m_container->m_disableFemaleCharacter;
        if (changes)
            co_yield WardrobeCurtainManager::EnableCurtain(false);
        TakeStyle(*m_container);
        if (changes) {
            EnableDancers();
            co_yield WardrobeCurtainManager::DisableCurtain(true);
        }
    }
    // This has to be cleared first, or LoadNextDance would return at once and a request made
    // during the load would be left lying.
    m_loadingDance = false;
    LoadNextDance(); // whoever waits for it gets the one that was asked for meanwhile
}

// The couple goes on with what it does, in the new manner.
void AnimControlMain::TakeStyle(const DanceAnimContainer& style) {
    const bool inLevel = m_cameraTracksCharacters;
    if (m_animMale)
        m_animMale->SetController(style.m_maleAnim);
    if (m_animFemale)
        m_animFemale->SetController(style.m_femaleAnim);
    if (m_danceSequenceScript)
        m_danceSequenceScript->TakeStyle(style);
    // The new start places and rotation are taken before the couple is set up again below, since
    // that is where they take effect.
    if (style.m_animParameters) {
        m_startRotation = style.m_animParameters->m_startRotation;
        m_allowAnimatedCameras = style.m_animParameters->m_allowAnimatedCameras;
        m_maleStartPos = style.m_animParameters->m_maleMenuPosition;
        m_femaleStartPos = style.m_animParameters->m_femaleMenuPosition;
    }
    if (inLevel)
        SetCharactersToMatch3();
    else
        SetCharactersToMenu();
}

void AnimControlMain::EnableDancers() {
    if (m_animMale)
        m_animMale->GetObject().SetActive(!m_container->m_disableMaleCharacter);
    if (m_animFemale)
        m_animFemale->GetObject().SetActive(!m_container->m_disableFemaleCharacter);
}

int AnimControlMain::RandomDanceStep(DanceType danceType) {
    // Any stands for the dance of the day here; without one it is handed on to GetSteps as it is.
    if (danceType == DanceType::Any)
        danceType = DanceStepManager::GetDanceOfTheDay().value_or(DanceType::Any);
    std::vector<int> steps;
    for (const DanceStepDefinition* const step : DanceStepManager::Instance().GetSteps(danceType))
        if (DanceStepManager::IsStepUnlocked(step->id))
            steps.push_back(step->animationStepIndex);
    if (steps.empty())
        steps = {1, 2, 3, 4, 5};
    size_t drawn = size_t(engine::RandomRange(0, int(steps.size())));
    // ms_previousRandomIndex holds the number of a step, not a place in the list. With the steps
    // 2, 4 and 5, a 4 drawn after a 4 becomes a 5. If there is a single step, the remainder leads
    // back to it and it repeats.
    if (steps[drawn] == ms_previousRandomIndex)
        drawn = (drawn + 1) % steps.size();
    return ms_previousRandomIndex = steps[drawn];
}

// --- Places ---

void AnimControlMain::PlaceCouple(Vector3 fromStageCentre) {
    // The common parent is moved and both dancers are set to its middle. Whoever wants them side
    // by side, as the menu does, has to place them after this call.
    GetTransform().SetLocalPosition(m_stageCentre + fromStageCentre);
    ForBoth([](Animator& dancer) { dancer.GetTransform().SetLocalPosition({0, 0, 0}); });
}

void AnimControlMain::AlignCharacterRoots() {
    if (!m_animMale || !m_animFemale)
        return;
    m_animFemale->GetTransform().SetPosition(m_animMale->GetTransform().GetPosition());
    m_animFemale->GetTransform().SetRotation(m_animMale->GetTransform().GetRotation());
}

void AnimControlMain::SetShoeHeightLayerWeight() {
    // A shoe height of 1 counts as 0.6 in a dance, while 0.4 stays as it is; the menu uses the
    // full height. Controllers without this layer are left alone.
    if (m_animFemale && m_animFemale->GetLayerCount() > kHeelsLayer)
        m_animFemale->SetLayerWeight(kHeelsLayer, std::min(m_animFemale->GetFloat("ShoeHeight"), kHighestHeelsInDances));
}

void AnimControlMain::SetCharactersToMenu() {
    m_room = Room::AtHome;
    PlaceCouple({0, 0, 0});
    // The camera must be back at its holder before SetCameraToMenu, because MoveCamera does not
    // place one that hangs on a bone.
    AttachCameraToAnimationEnd();
    const auto place = [](const auto& dancer, Vector3 position) {
        if (!dancer)
            return;
        dancer->GetTransform().SetLocalPosition(position);
        dancer->GetTransform().SetLocalAngles({0, 0, 0});
    };
    place(m_animMale, m_maleStartPos);
    place(m_animFemale, m_femaleStartPos);
    m_characterYaw = m_turnSpeed = 0;
    SetTriggerOnBoth("metaIdle");
    ForBoth([](Animator& dancer) { dancer.SetBool("DoUpgradeOutro", false); });
    if (m_animMale) {
        // A step aside that was asked for but not yet taken would otherwise send him off after he
        // has been placed.
        m_animMale->ResetTrigger("wardrobeStepLeft");
        m_animMale->ResetTrigger("wardrobeStepRight");
    }
    if (m_animFemale && m_animFemale->GetLayerCount() > kHeelsLayer)
        m_animFemale->SetLayerWeight(kHeelsLayer, m_animFemale->GetFloat("ShoeHeight"));
    // Speed and target are set together, so that the couple does not glide out of a freeze but
    // moves at full speed at once.
    m_animSpeed = m_animTargetSpeed = 1;
    m_animFreezable = false;
    SetCameraToMenu();
}

void AnimControlMain::SetCharactersToMatch3() {
    m_room = Room::AtHome;
    PlaceCouple({0, 0, 0});
    SetShoeHeightLayerWeight();
    // The yaw is kept equal to the way the couple really faces, so that a later turn goes on from
    // there without a jump. He is turned first, and AlignCharacterRoots copies place and rotation
    // to her.
    m_characterYaw = m_startRotation;
    if (m_animMale) {
        m_animMale->GetTransform().SetLocalPosition({0, 0, 0});
        m_animMale->GetTransform().SetLocalAngles({0, m_startRotation, 0});
    }
    AlignCharacterRoots();
    SetTriggerOnBoth("danceIdle");
    ForBoth([](Animator& dancer) { dancer.SetBool("DoUpgradeOutro", false); });
    m_animSpeed = m_animTargetSpeed = 1;
    m_animFreezable = m_inQuibTime = m_queuedVictory = false;
    m_feedback = Feedback::Idle;
    SetCameraToMatch3();
}

void AnimControlMain::GoToTournamentPose(int id) {
    const std::string pose = "TournamentPose_" + std::to_string(id);
    if (m_animMale)
        m_animMale->GetTransform().SetLocalPosition(m_maleStartPos);
    if (m_animFemale)
        m_animFemale->GetTransform().SetLocalPosition(m_femaleStartPos);
    ForBoth([&](Animator& dancer) {
        dancer.GetTransform().SetLocalAngles({0, 0, 0});
        dancer.Play(pose);
    });
}

void AnimControlMain::SetMenuScreen(int screen, int lastScreen) {
    // The spotlight is set before the test for an unchanged screen, so it is right even when the
    // same screen is reported again.
    if (CharacterCameraController* const camera = CharacterCameraController::Instance())
        camera->SetTournamentSpotLight(screen == kTournamentScreen);
    if (screen == lastScreen)
        return;
    if (screen == kTournamentScreen) {
        GoToTournamentPose(engine::RandomRange(1, 11));
        DimScenery(true);
    } else if (lastScreen == kTournamentScreen) {
        if (m_animMale) {
            m_animMale->ResetTrigger("wardrobeStepLeft");
            m_animMale->ResetTrigger("wardrobeStepRight");
        }
        SetTriggerOnBoth("metaIdle");
        DimScenery(false);
    }
}

void AnimControlMain::DimScenery(bool on) {
    // Each fade runs as a routine of the scenery's own controller and not of this component, which
    // also calls this while it is being destroyed.
    for (engine::Component* const each : engine::FindComponentsOfType(engine::TypeOf<MaterialTimeController>()))
        each->StartRoutine(static_cast<MaterialTimeController*>(each)->Dim(on));
}

void AnimControlMain::FrontEndIntroAnim() {
    AttachCameraToAnimationStart(0);
    ForBoth([](Animator& dancer) { dancer.GetTransform().SetLocalPosition({0, 0, 0}); });
    SetTriggerOnBoth("envIntro");
}

static bool IsIn(Animator& dancer, std::string_view state) {
    // A state counts from the moment the animator begins to blend into it.
    return dancer.GetCurrentState().Is(state) || dancer.GetNextState().Is(state);
}

void AnimControlMain::WardrobeAnimationStart() {
    // From 0.3 on he already stands aside and needs no further step.
    if (!m_animMale || m_animMale->GetTransform().GetLocalPosition().x >= 0.3f)
        return;
    m_animMale->SetTrigger("wardrobeStepLeft");
    m_animMale->ResetTrigger("wardrobeStepRight");
}
void AnimControlMain::WardrobeAnimationEnd() {
    if (!m_animMale)
        return;
    m_animMale->ResetTrigger("wardrobeStepLeft"); // he may not have begun to go
    // He steps back if he has got beyond 0.7 or is on his way aside. If the step was merely asked
    // for and he still stands near his place, taking back the trigger is enough.
    if (m_animMale->GetTransform().GetLocalPosition().x > 0.7f || IsIn(*m_animMale, "wardrobeStepLeft"))
        m_animMale->SetTrigger("wardrobeStepRight");
}

static void StepAside(const engine::Ref<Animator>& dancer, std::string_view way, std::string_view back) {
    if (!dancer)
        return;
    dancer->SetTrigger(way);
    dancer->ResetTrigger(back);
}
void AnimControlMain::SceneryUpgradeMoveOffscreen() {
    // A second call while they are away does nothing, but a couple on its way back can be sent
    // aside again.
    if (std::exchange(m_room, Room::Made) == Room::Made)
        return;
    StepAside(m_animMale, "wardrobeStepLeft", "wardrobeStepRight");
    StepAside(m_animFemale, "wardrobeStepRight", "wardrobeStepLeft");
    m_cameraTracksCharacters = false;
}
void AnimControlMain::SceneryUpgradeMoveOnscreen() {
    // Whoever is at home or already coming back must not be given another step towards the middle.
    if (m_room != Room::Made)
        return;
    m_room = Room::ComingBack;
    StepAside(m_animMale, "wardrobeStepRight", "wardrobeStepLeft");
    StepAside(m_animFemale, "wardrobeStepLeft", "wardrobeStepRight");
}

void AnimControlMain::AdmireScenery() {
    if (m_cameraTracksCharacters) // a level has other things to dance about
        return;
    if (m_animFemale)
        m_animFemale->CrossFade("surprise", 0.1f);
    if (m_animMale)
        m_animMale->CrossFade("laugh", 0.1f);
}

void AnimControlMain::RotateCharacters(float angle) {
    // The angle is also gathered in m_turned, from which TurnOn works out how fast she is being
    // turned.
    m_characterYaw += angle;
    m_turned += angle;
    if (m_animFemale)
        m_animFemale->GetTransform().SetLocalAngles({0, m_characterYaw, 0});
}
// Who was turned has weight, and eases out.
void AnimControlMain::TurnOn() {
    constexpr float kBrake = 0.3f; // seconds in which she would lose all speed at once
    constexpr float kFastest = 540, kSlowest = 8;
    // The lower limit keeps the division below from meeting a frame of zero length. m_turned is
    // emptied here, so each frame measures its own turn.
    const float seconds = std::max(engine::Clock::GetDeltaTime(), 0.001f), turned = std::exchange(m_turned, 0);
    if (turned != 0) {
        // Half of the measured speed is taken over each frame, which smooths an uneven finger.
        // From rest, 10 degrees in a sixtieth of a second are 600 a second, and she gets 300.
        m_turnSpeed = std::clamp(engine::Lerp(m_turnSpeed, turned / seconds, 0.5f), -kFastest, kFastest);
        return;
    }
    if (m_turnSpeed == 0)
        return;
    RotateCharacters(m_turnSpeed * seconds);
    // RotateCharacters has just added her own movement to m_turned. Left there, it would pass for
    // a finger in the next frame and she would not slow down.
    m_turned = 0;
    // At 60 frames a second she keeps five sixths of her speed each frame, so 300 becomes 250. A
    // frame of a tenth of a second or longer stops her at once. Since the factor alone would take
    // long to bring her to rest, anything below kSlowest is set to zero.
    m_turnSpeed *= std::max(1 - 3 * seconds / kBrake, 0.f);
    if (std::abs(m_turnSpeed) < kSlowest)
        m_turnSpeed = 0;
}
void AnimControlMain::RotateCharacterFemale(float angle) {
    if (m_animFemale)
        m_animFemale->GetTransform().SetLocalAngles(m_animFemale->GetTransform().GetLocalAngles() + Vector3(0, angle, 0));
}
void AnimControlMain::ResetCharacterRotation(float fraction, bool lerping) {
    m_turnSpeed = 0;
    if (m_characterYaw == 0)
        return;
    // RotateCharacterFemale turns her without changing m_characterYaw, so her real angle is read
    // once when the way back begins.
    if (lerping && !m_lerping && m_animFemale)
        m_characterYaw = m_animFemale->GetTransform().GetLocalAngles().y;
    m_lerping = lerping && fraction < 1;
    // The start angle is kept while the fraction grows, and it is first brought to the shorter way
    // round: 270 becomes -90, and half way back she stands at -45. At 1 the yaw is zero and the
    // turn is over.
    m_characterYaw = fraction < 1 ? engine::DeltaAngle(0, m_characterYaw) : 0;
    if (m_animFemale)
        m_animFemale->GetTransform().SetLocalAngles({0, engine::Lerp(m_characterYaw, 0.f, fraction), 0});
}

// --- The camera ---

void AnimControlMain::SetCameraToMenu() {
    m_cameraTracksCharacters = false;
    m_camera.SetToMenu();
}

void AnimControlMain::SetCameraToMatch3() {
    // The camera comes off a bone first; then it jumps far out, and the ease brings it in from 12
    // to 2.5.
    AttachCameraToAnimationEnd();
    m_cameraTracksCharacters = true;
    m_camera.JumpTo({12, 1.2f});
    m_camera.EaseTo({2.5f, 0.6f});
}

void AnimControlMain::AttachCameraToAnimationStart(int boneIndex) {
    // Zero means her camera bone and any other index his. If the bone or the camera is missing,
    // nothing changes and the camera stays where it is.
    const auto dancer = boneIndex ? m_animMale : m_animFemale;
    engine::SceneObject* const bone = dancer ? dancer->GetObject().FindBelow("camera") : nullptr;
    if (!bone || !m_characterCamera)
        return;
    m_characterCamera->GetObject().SetParent(bone, false);
    m_characterCamera->GetTransform().SetLocalPosition({0, 0, 0});
    m_cameraIsAnimated = true;
}
void AnimControlMain::AttachCameraToAnimationEnd() {
    // The flag is taken down by the first call, so the resets can call this without knowing where
    // the camera is.
    if (!std::exchange(m_cameraIsAnimated, false) || !m_characterCamera || !m_cameraHolder)
        return;
    m_characterCamera->GetObject().SetParent(m_cameraHolder.Get(), false);
    m_characterCamera->GetTransform().SetLocalPosition(m_cameraStartPos);
}
// Leaves the camera under this object instead of under a dancer. Marking it as animated makes
// MoveCamera leave it alone and lets AttachCameraToAnimationEnd bring it home later.
void AnimControlMain::DetachCameraStatic() {
    if (m_characterCamera)
        m_characterCamera->GetObject().SetParent(&GetObject());
    m_cameraTracksCharacters = false;
    m_cameraIsAnimated = true; // it is not where it belongs
}
void AnimControlMain::ReAttachCameraFromStatic(int boneIndex) {
    AttachCameraToAnimationStart(boneIndex);
    if (m_characterCamera)
        m_characterCamera->GetTransform().SetLocalAngles({0, 180, 0});
}
void AnimControlMain::StartCameraDimmer(std::string_view trigger) {
    if (!m_cameraDimmerAnim)
        return;
    // The animator is told to stay dark before it is triggered; EndCameraDimmer takes that back
    // when the change behind it is done.
    m_cameraDimmerAnim->SetBool("StaysDark", true);
    m_cameraDimmerAnim->SetTrigger(trigger);
}
void AnimControlMain::EndCameraDimmer() {
    if (m_cameraDimmerAnim)
        m_cameraDimmerAnim->SetBool("StaysDark", false);
}
void AnimControlMain::DancePausePoint() {
    if (m_animFreezable)
        m_animTargetSpeed = m_freezeSpeed;
}

void AnimControlMain::EachFrame() {
    // The speed moves by 2.5 a second, so a change of 1 takes 0.4 seconds.
    m_animSpeed = engine::MoveTowards(m_animSpeed, m_animTargetSpeed, 2.5f * engine::Clock::GetDeltaTime());
    // The two factors are multiplied, so a couple frozen to zero stays still whatever the music
    // does. Away from home or with a victory waiting, the music is not followed and kHurry
    // applies.
    const float speed = m_animSpeed * (m_room != Room::AtHome || m_queuedVictory ? kHurry : KeepTime());
    ForBoth([speed](Animator& dancer) {
        if (dancer.GetSpeed() != speed)
            dancer.SetSpeed(speed);
    });
    TurnOn();
    if (m_debugAnimTestKeys)
        ReadTestKeys();
}

void AnimControlMain::ReadTestKeys() {
    for (int step = 1; step <= 5; ++step)
        if (engine::Input::WasKeyPressed(engine::KeyOf(char('0' + step))))
            PlayAnimationFromMatch3(step, 0, false);
    if (engine::Input::WasKeyPressed(engine::KeyOf('I')))
        FrontEndIntroAnim();
}

void AnimControlMain::QuickCharacterScreenshot() const {
    constexpr int kTimes = 4;
    if (!m_characterCamera)
        return;
    // Four times the screen in both directions makes sixteen times the pixels.
    const engine::Vector2 size = engine::Screen::GetSize() * float(kTimes);
    const auto picture = std::make_shared<engine::RenderTexture>(int(size.x), int(size.y));
    // The target is remembered and put back after the single extra drawing, so that the camera
    // goes on filling what it filled before.
    const engine::Asset<engine::Texture> before = m_characterCamera->GetTarget();
    m_characterCamera->SetTarget(engine::Asset<engine::Texture>(picture));
    m_characterCamera->Draw();
    m_characterCamera->SetTarget(before);
    const std::string name = "ScreenCapture_" + std::to_string(TimeUtil::GetUnixTimestampNow()) + ".png";
    engine::WriteFile(engine::Folders::GetPersistent() / name, engine::WritePng(picture->TakePicture()));
}

// None while nobody plays, or when a move has its own tempo. Its "one" stands half a beat after its beginning.
std::optional<AnimControlMain::Timing> AnimControlMain::GetTiming() const {
    constexpr double kWhole = 0.02;
    const auto pulse = engine::MusicPlayer::GetPulse();
    if (!pulse || !m_animFemale)
        return {};
    // During a blend the move that is coming counts, since its feet are the ones that must land
    // with the music.
    const engine::AnimatorStateInfo move =
        m_animFemale->IsInTransition() ? m_animFemale->GetNextState() : m_animFemale->GetCurrentState();
    // Lengths are counted in beats here. A move of 4 seconds at 2 beats a second has 8 beats; a
    // quarter through it, foot is 1.5. If the music stands at beat 10, the move's "one" belongs to
    // beat 8.5, which is half a beat after a bar of four.
    const double length = double(move.length) * pulse->perSecond, foot = double(move.normalisedTime) * length - 0.5;
    const auto isWhole = [length](int bar) { return std::abs(std::remainder(length, bar)) <= kWhole; };
    // A move that does not last a whole number of beats, within 0.02, would drift against the
    // music with each round.
    if (length < 1 || !isWhole(1))
        return {};
    // A move of 8 beats fits bars of four and is held to the bar. One of 6 beats does not, and is
    // held to the beat alone, with 1 for its bar.
    return Timing{foot, pulse->beat - foot, length, isWhole(pulse->bar) ? double(pulse->bar) : 1, pulse->perSecond};
}

// Moves begin when the player wants them, seldom on the beat: the couple hurries or lingers until its feet land with the music.
// If the next bar is near, it takes a long breath before the first step.
float AnimControlMain::KeepTime() const {
    constexpr double kEagerness = 0.8, kMost = 0.3, kBreath = 0.7; // seconds
    const std::optional<Timing> timing = GetTiming();
    if (!timing)
        return 1;
    // Positive when the move's "one" would fall before the nearest bar, negative when it would
    // fall after it.
    const double early = -std::remainder(timing->behind, timing->bar);
    // With foot at -0.5 and half a beat too early, the speed is 0.5 / 1 = 0.5: the half beat that
    // is left takes a whole one, and the first step lands on the bar. The lower limit of 0.1 keeps
    // the couple from standing quite still.
    if (timing->foot < 0 && early > 0 && early < kBreath * timing->perSecond)
        return float(std::max(timing->foot / (timing->foot - early), 0.1));
    // A quarter of a beat behind gives 1 + 0.8 * 0.25 = 1.2. Half a beat would give 1.4 and is
    // held at 1.3, so that the hurry does not show too much.
    return 1 + float(std::clamp(kEagerness * std::remainder(timing->behind, 1), -kMost, kMost));
}

// Of a move that begins a little after its bar: it goes along from there.
float AnimControlMain::GetMissedPart() const {
    const std::optional<Timing> timing = GetTiming();
    const double late = timing ? std::remainder(timing->behind, timing->bar) : 0;
    // With a delay of half a beat, a move of 8 beats begins at 0.0625 of its length. Up to 0.3
    // beats are left for KeepTime to catch up, and from a whole beat on nothing is skipped.
    return late > 0.3 && late < 1 ? float(late / timing->length) : 0;
}

// A rest begins when a move ends, or the tune does, and that may be in the middle of a bar: it goes on from there.
void AnimControlMain::FindBar() {
    constexpr double kBlend = 0.4; // seconds
    if (!m_inIdleState || !m_animFemale || m_animFemale->IsInTransition() || !m_animFemale->GetCurrentState().Is("danceIdle"))
        return;
    const std::optional<Timing> timing = GetTiming();
    // Up to half a beat is left to KeepTime, which mends it by speed. The test for a transition
    // above keeps the blend started here from being started again before it is over.
    if (!timing || std::abs(std::remainder(timing->behind, timing->bar)) <= 0.5)
        return;
    // Beat 10 of the music plus the half beat before the "one" is 10.5, which is 2.5 into a bar of
    // four. A rest of 8 beats is therefore entered at 0.3125 of its length. Rounding down rather
    // than cutting off keeps the result positive for a negative beat as well.
    const double beat = timing->behind + timing->foot + 0.5, inBar = beat - std::floor(beat / timing->bar) * timing->bar;
    ForBoth([&](Animator& dancer) {
        // The blend is given as a part of the move: 0.4 seconds at 2 beats a second are 0.8 beats,
        // a tenth of a move of 8.
        dancer.CrossFade("danceIdle", float(kBlend * timing->perSecond / timing->length), 0, float(inBar / timing->length));
    });
}

// Who was called back on the way aside has less far to go; who had to talk on the way back still arrives.
void AnimControlMain::ComeHome() {
    constexpr float kPace = 0.8f; // metres a second
    const auto come = [this](const engine::Ref<Animator>& dancer, std::string_view wayBack, float home, float side) {
        if (!dancer)
            return true;
        const bool walks = IsIn(*dancer, wayBack);
        Vector3 place = dancer->GetTransform().GetLocalPosition();
        // He stands aside towards positive x and she towards negative, and side turns both into a
        // distance that is positive until home is reached. With her home at -0.2, she has 0.6 left
        // at -0.8.
        const float left = (place.x - home) * side;
        // The walk may carry a dancer past home when it began part of the way out, so the place is
        // held there. If another move has cut the walk short, the rest of the way is made up by
        // sliding.
        if (walks && left < 0)
            place.x = home;
        else if (!walks && left > 0 && m_room == Room::ComingBack)
            place.x = engine::MoveTowards(place.x, home, kPace * engine::Clock::GetDeltaTime());
        dancer->GetTransform().SetLocalPosition(place);
        return left <= 0;
    };
    // Both are called before the results are joined; in one condition her place would not be
    // corrected while he is still on his way.
    const bool heIsHome = come(m_animMale, "wardrobeStepRight", m_maleStartPos.x, 1);
    const bool sheIsHome = come(m_animFemale, "wardrobeStepLeft", m_femaleStartPos.x, -1);
    if (m_room == Room::ComingBack && heIsHome && sheIsHome)
        m_room = Room::AtHome;
}

// The animators have posed the couple by now.
void AnimControlMain::EachLateFrame() {
    // This comes before the test for tracking, because dancers also step aside and return while
    // the camera does not follow them.
    ComeHome();
    if (!m_cameraTracksCharacters)
        return;
    if (m_inIdleState)
        RememberRest();
    else if (GetIdleState() || (m_queuedVictory && IsAsAtRest()))
        LeaveIdleState();
    FindBar();
    // The distance is measured from the stage root, so moving the whole couple does not count as a
    // step sideways.
    if (!m_hips.empty() && m_hips.front()) // hers
        m_camera.FollowSideways(m_hips.front()->GetPosition().x - GetTransform().GetPosition().x);
    MoveCamera();
}

void AnimControlMain::MoveCamera(const DancersCamera::Pace& pace) {
    // The rig moves on even while the camera hangs on a bone, and just the placing is left out.
    // When the camera comes back, it joins the rig where the rig has got to by then.
    m_camera.Move(engine::Clock::GetDeltaTime(), pace);
    if (m_characterCamera && !m_cameraIsAnimated)
        m_camera.KeepInView(*m_characterCamera, m_heads, m_toes);
}

} // namespace game
