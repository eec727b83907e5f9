/*
 * Hands the menu's component types to the engine in a single call, from a list that is kept by
 * hand.
 */
#include "menu/MenuTypes.h"

#include "menu/AppUpgradeManager.h"
#include "menu/BottomBarController.h"
#include "menu/CloudSyncApplier.h"
#include "menu/CloudSyncApplierPopup.h"
#include "menu/DanceStarsDisplay.h"
#include "menu/LicenceNotices.h"
#include "menu/MenuController.h"
#include "menu/MenuDragController.h"
#include "menu/MenuScaler.h"
#include "menu/MenuScene.h"
#include "menu/MultiScroller.h"
#include "menu/PicturesAhead.h"
#include "menu/RewardAnimationHelper.h"
#include "menu/SettingsButton.h"
#include "menu/StandInSupport.h"
#include "menu/SupportController.h"
#include "menu/TopBarController.h"
#include "menu/UIInteraction.h"
#include "menu/UserIDDisplay.h"

namespace game {

void RegisterMenuTypes() {
    // A new component of the menu needs its header above and its own entry here. A header can
    // stand for more than one entry: SettingsEnabler is listed beside SettingsButton, although
    // both are implemented together. The order of the entries follows neither the includes nor the
    // way the components work together.
    engine::RegisterTypes<AppUpgradeManager, BottomBarButton, BottomBarController, CloudSyncApplier, CloudSyncApplierPopup,
                          CloudSyncApplierPopupOption, LicenceName, LicenceNotices, LicenceText, MenuController,
                          MenuDragController, MenuScaler, MenuScene, MultiScroller, PicturesAhead, RewardAnimationHelper,
                          SettingsButton, SettingsEnabler, StandInSupport, SupportController, SupportConversation,
                          TopBarController, TopBarHandler, UIInteraction, UserIDDisplay, DanceRankExclaim, DanceStarsDisplay>();
}

} // namespace game
