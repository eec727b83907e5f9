#include "services/ServiceTypes.h"

#include "engine/data/Content.h"
#include "services/AdvertManager.h"
#include "services/AnalyticsManager.h"
#include "services/AssetBundleManager.h"
#include "services/AudioHandler.h"
#include "services/GameUpdater.h"
#include "services/LoadingScreenController.h"
#include "services/NotificationManager.h"
#include "services/PlayAudio.h"
#include "services/StandInAdverts.h"
#include "services/SurvivingObject.h"

namespace game {

void RegisterServiceTypes() {
    engine::RegisterContent<SoundList, "sound">();
    engine::RegisterTypes<AdvertManager, AnalyticsManager, AssetBundleManager, AudioBundle, AudioHandler, GameUpdater,
                          LoadingScreenController, NotificationManager, PlayGameAudio, PlayGeneralAudio, StandInAdverts,
                          SurvivingObject>();
}

} // namespace game
