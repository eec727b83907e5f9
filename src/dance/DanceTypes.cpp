#include "dance/DanceTypes.h"

#include "dance/AnimControlDanceSequence.h"
#include "dance/AnimControlMain.h"
#include "dance/BucketUsedBanner.h"
#include "dance/ClockHandController.h"
#include "dance/DanceAnimContainer.h"
#include "dance/DanceBucketManager.h"
#include "dance/DanceBucketRenderer.h"
#include "dance/DanceBucketUnlock.h"
#include "dance/DanceProgressDisplay.h"
#include "dance/DanceProgressManager.h"
#include "dance/DanceStarsDisplay.h"
#include "dance/DancerBehaviours.h"
#include "dance/EnvironmentEffect.h"
#include "dance/Match3Monitor.h"
#include "dance/MaterialTimeController.h"
#include "dance/PlaceWeather.h"
#include "dance/PlayGameAudio.h"
#include "dance/SceneryUpgradePopup.h"
#include "dance/SeasonManager.h"
#include "dance/UpgradableScenerySet.h"
#include "engine/data/Content.h"

namespace game {

void RegisterDanceTypes() {
    engine::RegisterTable<RankSettings>();
    engine::RegisterContent<SceneryUpgradeAnimSettings, "sceneryMotions">();
    engine::RegisterTypes<
        AnimTalkBehaviour, DanceEnterIdleBehaviour, DancerAnimEventListener, MetaEnterIdleBehaviour, ClockHandController,
        EnvironmentEffect, EnvironmentEffectSpawner, MaterialTimeController, PlaceWeather, WeatherEffects,
        AnimControlDanceSequence, AnimControlMain, BucketUsedBanner, Choreography, DanceAnimContainer, DanceBucketManager,
        DanceBucketRenderer, DanceBucketUnlock, DanceProgressDisplay, DanceProgressManager, DanceRankExclaim, DanceStarsDisplay,
        DanceUnlocksDisplay, DanceStyleAnimationParameters, Match3Monitor, PlayGameAudio, SceneryDisableFrontEnd,
        SceneryUpgradeChoiceButton, SceneryUpgradeManager, SceneryUpgradePopup, SeasonManager, UpgradableScenerySet>();
}

} // namespace game
