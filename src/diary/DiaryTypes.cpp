/*
 * Makes the component types of the diary known to the engine in a single call.
 */
#include "diary/DiaryTypes.h"

#include "diary/DanceProgressDisplay.h"
#include "diary/Diary3DAnimationCallbacks.h"
#include "diary/DiaryDanceStepDisplay.h"
#include "diary/DiaryHandler.h"
#include "diary/DiaryInputBlocker.h"
#include "diary/DiaryLevelInfoManager.h"
#include "diary/DiaryLevelPearls.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryNarrative.h"
#include "diary/DiaryPlacement.h"
#include "diary/DiaryPlayButton.h"
#include "diary/DiaryQuotePage.h"
#include "diary/DiaryQuotePagePan.h"
#include "diary/DiaryRewardPopup.h"
#include "diary/DiaryRewardUtils.h"
#include "diary/DiaryTransitionScreen.h"
#include "diary/PigeonFlock.h"
#include "diary/PlaceSwitches.h"
#include "diary/PlayMenuAudio.h"
#include "diary/PolaroidLoadingScreen.h"
#include "diary/SplashScreenDiary.h"
#include "diary/StoryContent.h"

namespace game {

// The list is kept by hand: a new type has to be added here together with the header that defines
// it. Types without a header of their own name, such as EmissionController or StoryDisplay, come
// in with one of the others. Two types that belong to one screen, such as DiaryRewardPopup and
// DiaryRewardItemUI, are listed separately, because naming one doesn't register the other here.
void RegisterDiaryTypes() {
    engine::RegisterTypes<DiaryHandler, EmissionController, MistController, PigeonFlock, DiaryInputBlocker, DiaryLevelInfoManager,
                          DiaryLevelPearl, DiaryLevelPearls, DiaryManager, DiaryNarrative, DiaryPageDisplay, DiaryPlacement,
                          DiaryPlayButton, DiaryPortalPearl, DiaryRewardItemUI, DiaryRewardPopup, DiaryRewardUtils,
                          DiaryTransitionScreen, NarrativeSpeechBubble, PlayMenuAudio, Polaroid, PolaroidLoadingScreen,
                          DiaryQuotePage, DiaryQuotePagePan, DiaryDanceStepDisplay, DiaryDanceAnimationCallbacks,
                          Diary3DAnimationCallbacks, SplashScreenDiary, SplashScreenDiaryLoadScreen, StoryContent, StoryDisplay,
                          DanceProgressDisplay, DanceUnlocksDisplay>();
}

} // namespace game
