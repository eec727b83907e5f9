/*
 * Registers the types of the engine and then of the game, so that the engine knows their
 * descriptions. Each area of the game has its own register function, and this one calls them in a
 * row; types without such a function are listed in the last call. It has to run before
 * ConnectGameServices.
 */
#include "boot/GameTypes.h"

#include "backend/BackendTypes.h"
#include "boot/BackendActions.h"
#include "boot/BootSceneBootScript.h"
#include "boot/BootScript.h"
#include "boot/DeveloperActions.h"
#include "boot/LessonAlbum.h"
#include "boot/LevelPlayer.h"
#include "boot/Match3AnalyticMonitor.h"
#include "boot/Notes.h"
#include "boot/NumberedCopies.h"
#include "boot/SplashScreenController.h"
#include "boot/StageWatch.h"
#include "boot/StoryPlayer.h"
#include "boot/Tomorrow.h"
#include "dance/DanceTypes.h"
#include "diary/DiaryTypes.h"
#include "engine/EngineTypes.h"
#include "fashion/FashionTypes.h"
#include "match3/levels/LevelTypes.h"
#include "match3/play/PlayTypes.h"
#include "match3/view/ViewTypes.h"
#include "menu/MenuTypes.h"
#include "player/PlayerTypes.h"
#include "rewards/RewardsTypes.h"
#include "services/ServiceTypes.h"
#include "shop/ShopTypes.h"
#include "tournaments/TournamentTypes.h"
#include "tutorials/TutorialTypes.h"
#include "ui/UiTypes.h"

namespace game {

void RegisterGameTypes() {
    // The engine's types go first because game types describe themselves on top of them, as
    // DeveloperActions does with Base<Component>().
    engine::RegisterEngineTypes();
    RegisterPlayerTypes();
    RegisterLevelTypes();
    RegisterServiceTypes();
    RegisterBackendTypes();
    RegisterUiTypes();
    RegisterMatch3PlayTypes();
    RegisterMenuTypes();
    RegisterMatch3ViewTypes();
    RegisterFashionTypes();
    RegisterDiaryTypes();
    RegisterDanceTypes();
    RegisterShopTypes();
    RegisterRewardsTypes();
    RegisterTournamentTypes();
    RegisterTutorialTypes();
    RegisterLessonAlbum();
    RegisterLevelPlayer();
    RegisterStageWatch();
    RegisterStoryPlayer();
    RegisterTomorrow();
    // A new type in boot that has no register function of its own belongs in this list, with its
    // header included above.
    engine::RegisterTypes<BackendActions, BootSceneBootScript, BootScript, DeveloperActions, Match3AnalyticMonitor, Notes,
                          NumberedCopies, SplashScreenController, TermsAndConditionsPopup>();
}

} // namespace game
