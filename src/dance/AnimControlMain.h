// The couple behind the menu and above the board: loads their dance, poses them and lets them answer to what happens in a level.
#pragma once
#include "dance/AnimControlDanceSequence.h"
#include "dance/DanceAnimContainer.h"
#include "dance/DancersCamera.h"
#include "player/DanceType.h"

#include <map>
#include <optional>
#include <string>

namespace engine {
class Animator;
class Camera;
} // namespace engine

namespace game {

class AnimControlMain final : public engine::Component {
public:
    static void Describe(engine::Describer<AnimControlMain>& type);
    void WhenStarted() override;
    void EachFrame() override;
    void EachLateFrame() override;
    void WhenDestroyed() override;

    // Of the loaded scenes; none while there are no dancers.
    static AnimControlMain* Instance();

    // Who asks for a dance. The highest request that names a style holds; each is replaced by the next of its priority.
    static constexpr int DancePriority_Diary = 1;
    static constexpr int DancePriority_Replay = 2;
    static constexpr int DancePriority_Tournament = 3;
    static constexpr int DancePriority_DanceUnlock = 4;
    static constexpr std::string_view PLAYER_PREFS_CURRENT_DANCE_TYPE = "CurrentDanceType";

    void LoadDance(DanceType danceType, int priority);
    bool LoadingDance() const { return m_loadingDance; }
    DanceType CurrentDanceType() const { return m_currentDance; }
    // The same wherever there may be no dancers: then it is the dance that they had last.
    static DanceType GetCurrentDance();
    // The number of a step that the player has learnt, seldom twice the same. Any: of the latest day's style.
    static int RandomDanceStep(DanceType danceType);

    engine::Ref<engine::Animator> AnimFemale() const { return m_animFemale; }
    engine::Ref<engine::Animator> AnimMale() const { return m_animMale; }
    engine::Ref<engine::Camera> CharacterCamera() const { return m_characterCamera; }

    void SetCharactersToMenu();
    void SetCharactersToMatch3();
    void SetCameraToMenu();
    void SetCameraToMatch3();
    // A step on its way; the couple's heads stay in the picture.
    void MoveCamera(const DancersCamera::Pace& pace = {});
    // The menu went from one screen to another.
    void SetMenuScreen(int screen, int lastScreen);
    void GoToTournamentPose(int id); // 1 to 10
    void FrontEndIntroAnim();

    // The partner steps aside while the heroine dresses, and back.
    void WardrobeAnimationStart();
    void WardrobeAnimationEnd();
    // The couple makes room for new scenery, and comes back. It does either only once.
    void SceneryUpgradeMoveOffscreen();
    void SceneryUpgradeMoveOnscreen();
    bool MakesRoom() const { return m_room == Room::Made; }
    void AdmireScenery();

    // In degrees. She turns on for a moment when the finger has gone; the second one turns her without remembering it.
    void RotateCharacters(float angle);
    void RotateCharacterFemale(float angle);
    // Turns her back as the fraction goes to 1: from where she stood at the first call with lerping, else from where she is.
    void ResetCharacterRotation(float fraction, bool lerping);

    // A level tells what happened. A half step answers a match: the colour that vanished most, and how many pieces; a whole one
    // is the move of that number.
    void PlayAnimationFromMatch3(int number, int count, bool halfStep);
    void AddAnimationFromMatch3Objective();
    void OnLevelStart();
    void RequestFiveMoreMovesAnim();
    void EndFiveMoreMovesAnim();
    // The victory dance begins as soon as the couple's move has brought it back to its place.
    void PlayQuibTimeAnim();
    void PlayQuibTimeOutroAnim(int stars);
    bool GetIdleState() const;
    // Keeps the couple still while a tutorial talks.
    void EnableForceNotDance(bool on);

    void PlayTournamentVictoryAnim();
    void PlayResultsSequence(int stars);
    void EnableConfetti(bool on);
    void PlayDanceUpgradedAnimation(int stepIndex, int stepLevel);

    // The camera rides on the heroine (0) or her partner (1), and comes back.
    void AttachCameraToAnimationStart(int boneIndex);
    void AttachCameraToAnimationEnd();
    void DetachCameraStatic();
    void ReAttachCameraFromStatic(int boneIndex);
    // The stage darkens, and stays dark until the couple stands where it belongs.
    void StartCameraDimmer(std::string_view trigger = "Dim");
    void EndCameraDimmer();
    // The couple moves slowly, as if held in a picture, and again as always.
    void FreezeAnim() { m_animTargetSpeed = m_freezeSpeed; }
    void UnfreezeAnim() { m_animTargetSpeed = 1; }
    void DancePausePoint();

    // For choreographies.
    DancersCamera& GetCameraRig() { return m_camera; }
    void AlignCharacterRoots();
    void SetShoeHeightLayerWeight();
    void PlaceCouple(engine::Vector3 fromStageCentre);
    float GetStartRotation() const { return m_startRotation; }
    bool HasPartner() const { return !m_container || !m_container->m_disableMaleCharacter; }

    // For developers: the keys 1 to 5 dance those steps, I is the entrance.
    bool m_debugAnimTestKeys = false;
    // What the camera sees, four times as large as the screen, as a file in the player's folder.
    void QuickCharacterScreenshot() const;

private:
    struct AnimDataSceneInfo {
        static void Describe(engine::Describer<AnimDataSceneInfo>& type);

        DanceType m_danceType = DanceType::Any;
        std::string m_sceneName;
        std::string m_motions; // the model file with the style's own motions: it is read on the way
    };
    // A move that was made for the tune, in beats.
    struct Timing {
        double foot;   // since the move's own "one"
        double behind; // the tune
        double length;
        double bar; // 1 for moves that aren't made of whole ones
        double perSecond;
    };
    // What the couple does, by what it may interrupt.
    enum class Feedback { Idle, Celebrate, HalfStep, StaticStep };

    bool OnDiaryTodayUpdated();
    bool StepBucketActivated(const InstantMessageSystem::Parameters* parameters);
    void LoadNextDance();
    engine::Routine LoadDanceScene(AnimDataSceneInfo style);
    void TakeStyle(const DanceAnimContainer& style);
    void EnableDancers();
    template <class Call>
    void ForBoth(Call&& call) const;
    void SetTriggerOnBoth(std::string_view trigger);
    bool PlayDanceAnim(std::string_view stateName, int number, Feedback feedback);
    void PlayObjectiveMove();
    std::optional<Timing> GetTiming() const;
    float KeepTime() const;
    float GetMissedPart() const;
    void FindBar();
    void TurnOn();
    void StartFiveMoreMovesAnim();
    void StartVictoryDance();
    void EnterIdleState();
    void ExitIdleState();
    void ComeHome();
    void LeaveIdleState();
    void RememberRest();
    bool IsAsAtRest() const;
    void DanceBucketCameraOut();
    void PlayDelayedUpgrade();
    void DimScenery(bool on);
    void ReadTestKeys();

    engine::Ref<engine::Animator> m_animMale;
    engine::Ref<engine::Animator> m_animFemale;
    engine::Ref<engine::Camera> m_characterCamera;
    engine::Ref<engine::Animator> m_cameraDimmerAnim;
    engine::Ref<engine::SceneObject> m_resultsConfettiA;
    engine::Ref<engine::SceneObject> m_resultsConfettiB;
    engine::Ref<engine::SceneObject> m_tournamentWinVFX;
    engine::Ref<AnimControlDanceSequence> m_danceSequenceScript;
    DancersCamera m_camera;
    std::vector<AnimDataSceneInfo> m_animDataScenes;
    float m_blendTime = 0.1f; // of dance moves, as a part of each
    float m_freezeSpeed = 0.05f;

    std::map<int, DanceType> m_danceTypeRequests; // by priority
    DanceType m_currentDance = DanceType::Any;
    bool m_loadingDance = false;
    engine::Ref<engine::Scene> m_danceScene; // of the style
    engine::Ref<DanceAnimContainer> m_container;

    engine::Vector3 m_stageCentre{0, 0, 0}; // where the scene has put the couple
    engine::Vector3 m_cameraStartPos{0, 0, 0};
    engine::Ref<engine::SceneObject> m_cameraHolder; // where the camera belongs between animations
    engine::Vector3 m_maleStartPos{0, 0, 0};
    engine::Vector3 m_femaleStartPos{0, 0, 0};
    float m_startRotation = 0;
    bool m_allowAnimatedCameras = false;
    DancersCamera::Joints m_heads;
    DancersCamera::Joints m_toes;
    DancersCamera::Joints m_hips;
    std::vector<engine::Matrix4> m_rest; // of the hips, when the couple last waited in its hold

    float m_characterYaw = 0;
    float m_turned = 0;    // in this frame, in degrees
    float m_turnSpeed = 0; // a second
    bool m_lerping = false;
    enum class Room { AtHome, Made, ComingBack };
    Room m_room = Room::AtHome; // that the couple makes for new scenery
    float m_animSpeed = 1;
    float m_animTargetSpeed = 1;
    bool m_animFreezable = false;

    Feedback m_feedback = Feedback::Idle;
    bool m_cameraTracksCharacters = false;
    bool m_cameraIsAnimated = false;
    bool m_inIdleState = true;
    bool m_inQuibTime = false;
    bool m_forceNotDance = false;
    int m_queuedObjectiveAnimations = 0;
    bool m_queuedFiveMoreMovesAnimation = false;
    bool m_queuedVictory = false;
    int m_upgradeStep = 0;

    static inline int ms_previousRandomIndex = 0;
};

template <class Call>
void AnimControlMain::ForBoth(Call&& call) const {
    for (const auto& dancer : {m_animFemale, m_animMale})
        if (dancer)
            call(*dancer);
}

} // namespace game
