#include "services/ServiceTypes.h"

#include "engine/data/Content.h"
#include "services/AdvertManager.h"
#include "services/AdvertProviders.h"
#include "services/AssetBundleManager.h"
#include "services/AudioHandler.h"
#include "services/EngagementAnalyticsManager.h"
#include "services/GameUpdater.h"
#include "services/LoadingScreenController.h"
#include "services/NotificationManager.h"
#include "services/PlayAudio.h"
#include "services/StandInAdverts.h"
#include "services/StandInEngagement.h"
#include "services/SurvivingObject.h"

namespace game {

void RegisterServiceTypes() {
    engine::RegisterContent<SoundList, "sound">();
    engine::RegisterTypes<AdvertCard, AdvertManager, AnalyticsManager, AssetBundleManager, AudioBundle, AudioHandler,
                          EngagementAnalyticsManager, GameUpdater, LoadingScreenController, MediationAdverts, NotificationManager,
                          PlayGameAudio, PlayGeneralAudio, PlexaAdverts, StandInAdverts, StandInEngagement, SurvivingObject>();
}

} // namespace game
