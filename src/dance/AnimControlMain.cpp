#include "dance/AnimControlMain.h"

#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/data/Preferences.h"
#include "engine/display/Camera.h"
#include "framework/ParseEnum.h"

namespace game {

void AnimControlMain::Describe(engine::Describer<AnimControlMain>& type) {
    type.Base<Component>()
        .Field<&AnimControlMain::m_animMale>("m_animMale")
        .Field<&AnimControlMain::m_animFemale>("m_animFemale")
        .Field<&AnimControlMain::m_characterCamera>("m_characterCamera");
}
AnimControlMain* AnimControlMain::Instance() {
    return engine::FindComponentOfType<AnimControlMain>();
}
DanceType AnimControlMain::GetCurrentDance() {
    if (const AnimControlMain* const dancers = Instance())
        return dancers->m_currentDance;
    return ParseEnumWithDefault(engine::Preferences::GetText(PLAYER_PREFS_CURRENT_DANCE_TYPE, "Waltz"), DanceType::Waltz);
}
void AnimControlMain::WhenStarted() {}
void AnimControlMain::WhenDestroyed() {}

void AnimControlMain::LoadDance(DanceType danceType, int priority) {
    m_danceTypeRequests[priority] = danceType;
}
int AnimControlMain::RandomDanceStep(DanceType) {
    return engine::RandomRange(1, 6);
}

void AnimControlMain::SetCharactersToMenu() {}
void AnimControlMain::SetCharactersToMatch3() {}
void AnimControlMain::SetCameraToMenu() {}
void AnimControlMain::SetCameraToMatch3() {}
void AnimControlMain::SetMenuScreen(int, int) {}
void AnimControlMain::GoToTournamentPose(int) {}
void AnimControlMain::FrontEndIntroAnim() {}
void AnimControlMain::WardrobeAnimationStart() {}
void AnimControlMain::WardrobeAnimationEnd() {}
void AnimControlMain::SceneryUpgradeMoveOffscreen() {}
void AnimControlMain::SceneryUpgradeMoveOnscreen() {}
void AnimControlMain::RotateCharacters(float) {}
void AnimControlMain::RotateCharacterFemale(float) {}
void AnimControlMain::ResetCharacterRotation(float, bool) {}
void AnimControlMain::PlayAnimationFromMatch3(int, int, bool) {}
void AnimControlMain::AddAnimationFromMatch3Objective() {}
void AnimControlMain::OnLevelStart() {}
void AnimControlMain::RequestFiveMoreMovesAnim() {}
void AnimControlMain::EndFiveMoreMovesAnim() {}
void AnimControlMain::PlayQuibTimeAnim() {}
void AnimControlMain::PlayQuibTimeOutroAnim(int) {}
bool AnimControlMain::GetIdleState() const {
    return true;
}
void AnimControlMain::EnableForceNotDance(bool) {}
void AnimControlMain::PlayTournamentVictoryAnim() {}
void AnimControlMain::PlayResultsSequence(int) {}
void AnimControlMain::EnableConfetti(bool) {}
void AnimControlMain::PlayDanceUpgradedAnimation(int, int) {}

} // namespace game
