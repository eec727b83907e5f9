// The couple behind the menu and above the board: loads their dance, poses them and lets them answer to what happens in a level.
#pragma once
#include "engine/core/Component.h"
#include "player/DanceType.h"

#include <map>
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
    // The menu went from one screen to another.
    void SetMenuScreen(int screen, int lastScreen);
    void GoToTournamentPose(int id); // 1 to 10
    void FrontEndIntroAnim();

    // The partner steps aside while the heroine dresses, and back.
    void WardrobeAnimationStart();
    void WardrobeAnimationEnd();
    // The couple makes room for new scenery, and comes back.
    void SceneryUpgradeMoveOffscreen();
    void SceneryUpgradeMoveOnscreen();

    // In degrees. The second one turns her without remembering it.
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
    void PlayQuibTimeAnim();
    void PlayQuibTimeOutroAnim(int stars);
    bool GetIdleState() const;
    // Keeps the couple still while a tutorial talks.
    void EnableForceNotDance(bool on);

    void PlayTournamentVictoryAnim();
    void PlayResultsSequence(int stars);
    void EnableConfetti(bool on);
    void PlayDanceUpgradedAnimation(int stepIndex, int stepLevel);

private:
    engine::Ref<engine::Animator> m_animMale;
    engine::Ref<engine::Animator> m_animFemale;
    engine::Ref<engine::Camera> m_characterCamera;

    std::map<int, DanceType> m_danceTypeRequests; // by priority
    DanceType m_currentDance = DanceType::Waltz;
    bool m_loadingDance = false;
};

} // namespace game
