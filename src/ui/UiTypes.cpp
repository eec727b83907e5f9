#include "ui/UiTypes.h"

#include "engine/text/Text.h"
#include "ui/I2Tags.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopup.h"

namespace game {

void RegisterUiTypes() {
    engine::RegisterTypes<CurrencyDisplay, Dimmer, I2Tags, I2TagsFancy, Popup, PopupManager, PopupWithTimer, SimplePopup,
                          TextWithTimer>();
    engine::Text::SetLocaliser(&I2Tags::Localise);
}

} // namespace game
