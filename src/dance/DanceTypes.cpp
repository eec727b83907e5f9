/*
 * Makes the dance module's components, animator behaviours and settings known to the engine. All
 * of it happens in one function, through three templates of the engine: one for a table, one for
 * named content and one for the long list of types.
 */
#include "dance/DanceTypes.h"

#include "dance/AnimControl.h"
#include "dance/AnimControlDanceSequence.h"
#include "dance/AnimControlMain.h"
#include "dance/BucketUsedBanner.h"
#include "dance/CharacterCameraScreenMode.h"
#include "dance/ClockHandController.h"
#include "dance/DanceAnimContainer.h"
#include "dance/DanceBucketManager.h"
#include "dance/DanceBucketRenderer.h"
#include "dance/DanceBucketTooltip.h"
#include "dance/DanceBucketUnlock.h"
#include "dance/DanceProgressManager.h"
#include "dance/DancerBehaviours.h"
#include "dance/EnvironmentEffect.h"
#include "dance/LightTimeController.h"
#include "dance/Match3Monitor.h"
#include "dance/MaterialTimeController.h"
#include "dance/PlaceWeather.h"
#include "dance/PlayGameAudio.h"
#include "dance/SceneryItemSpawn.h"
#include "dance/SceneryUpgradePopup.h"
#include "dance/SeasonManager.h"
#include "dance/TimeManager.h"
#include "dance/UpgradableScenerySet.h"
#include "dance/WardrobeCameraControls.h"
#include "engine/data/Content.h"

namespace game {

// Nothing registers itself here: a class is known only if it is named in this body, so a new one
// needs its header above and its name below.
void RegisterDanceTypes() {
    engine::RegisterTable<RankSettings>();
    // The key is a template argument, fixed at compile time and independent of the type's name.
    engine::RegisterContent<SceneryUpgradeAnimSettings, "sceneryMotions">();
    // The order doesn't put bases first: LightTimeController stands before TimeController, which
    // it derives from. LightSettings, a mere field of a listed class, is not named itself.
    engine::RegisterTypes<AnimControl, AnimTalkBehaviour, DanceCamera, DanceEnterIdleBehaviour, DancerAnimEventListener,
                          MetaEnterIdleBehaviour, ClockHandController, EnvironmentEffect, EnvironmentEffectSpawner,
                          MaterialTimeController, PlaceWeather, WeatherEffects, AnimControlDanceSequence, AnimControlMain,
                          BucketUsedBanner, Choreography, DanceAnimContainer, DanceBucketManager, DanceBucketRenderer,
                          DanceBucketTooltip, DanceBucketTooltipButton, DanceBucketUnlock, DanceProgressManager,
                          DanceStyleAnimationParameters, Match3Monitor, PlayGameAudio, SceneryDisableFrontEnd, SceneryItemSpawn,
                          SceneryUpgradeChoiceButton, SceneryUpgradeManager, SceneryUpgradePopup, SeasonManager,
                          UpgradableScenerySet, CharacterCameraScreenMode, CharacterRotationButton, LightTimeController,
                          TimeController, TimeManager, WardrobeCameraControls>();
}

} // namespace game
