#include "ui/UiTypes.h"

#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/AndroidPermissionsChecker.h"
#include "ui/BrixoTeletype.h"
#include "ui/ButtonSound.h"
#include "ui/CanvasGroupFader.h"
#include "ui/CreateSimplePopup.h"
#include "ui/DimmerZoomIn.h"
#include "ui/FontManager.h"
#include "ui/HardwareBackButton.h"
#include "ui/I2Tags.h"
#include "ui/NameEntryPopup.h"
#include "ui/PopupManager.h"
#include "ui/ProgressNotice.h"
#include "ui/SmartHideable.h"
#include "ui/ToggleMute.h"
#include "ui/UIParticleAttraction.h"

namespace game {

namespace {

std::string CountCoins(const std::string& /*variable*/) {
    const PlayerProfile* profile = PlayerManager::CurrentProfile();
    return GeneralHelpers::FormatWithGroups(profile ? profile->Inventory.Get("coins").Count() : 0);
}

} // namespace

void RegisterUiTypes() {
    engine::RegisterTypes<AndroidPermissionsChecker, BrixoTeletype, ButtonSound, CanvasGroupFader, CreateSimplePopup,
                          CurrencyDisplay, Dimmer, DimmerZoomIn, FontManager, FontResponder, HardwareBackButton,
                          HardwareBackButtonManager, I2Tags, I2TagsFancy, NameEntryPopup, Popup, PopupManager, ProgressNotice,
                          SimplePopup, SmartHideableSimple, TextWithTimer, ToggleMute, UIParticleAttraction>();
    engine::Text::SetLocaliser(&I2Tags::Localise);
    I2Tags::SetGlobalVariable("COINS_OWNED", VariableContext(engine::Bind<&CountCoins>()));
}

} // namespace game
