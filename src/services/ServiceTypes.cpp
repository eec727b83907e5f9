#include "services/ServiceTypes.h"

#include "engine/data/Content.h"
#include "services/AdjustQualitySettings.h"
#include "services/AdvertManager.h"
#include "services/AdvertProviders.h"
#include "services/AssetBundleManager.h"
#include "services/AudioHandler.h"
#include "services/EngagementAnalyticsManager.h"
#include "services/GameUpdater.h"
#include "services/NotificationManager.h"
#include "services/PlayAudio.h"
#include "services/QualityHelper.h"
#include "services/SceneController.h"
#include "services/StandInAdverts.h"
#include "services/StandInAttribution.h"
#include "services/StandInEngagement.h"
#include "services/content/GameUpdaterBoot.h"
#include "services/friends/FacebookManager.h"
#include "services/friends/FriendManager.h"
#include "services/friends/StandInSocialPlatform.h"

namespace game {

void RegisterServiceTypes() {
    engine::RegisterContent<SoundList, "sound">();
    engine::RegisterTable<StandInAccounts>();
    engine::RegisterTypes<AdjustQualitySettings, AdvertCard, AdvertManager, AnalyticsManager, AssetBundleManager, AudioBundle,
                          AudioHandler, EngagementAnalyticsManager, FacebookManager, FriendManager, GameUpdater, GameUpdaterBoot,
                          InGameFacebookManager, InstallAttribution, LoadScene, MediationAdverts, NotificationManager,
                          NetworkAdverts, PlayGeneralAudio, PlexaAdverts, QualityHelper, SceneController, SceneTransitionFade,
                          StandInAdverts, StandInAttribution, StandInEngagement>();
}

} // namespace game
