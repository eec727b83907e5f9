#include "ui/UiTypes.h"

#include "engine/text/Text.h"
#include "ui/ButtonSound.h"
#include "ui/CreateSimplePopup.h"
#include "ui/I2Tags.h"
#include "ui/PopupManager.h"

namespace game {

void RegisterUiTypes() {
    engine::RegisterTypes<ButtonSound, CreateSimplePopup, CurrencyDisplay, Dimmer, I2Tags, I2TagsFancy, Popup, PopupManager,
                          SimplePopup, TextWithTimer>();
    engine::Text::SetLocaliser(&I2Tags::Localise);
}

} // namespace game
