// How every feature asks the player something:
//
//     SimplePopupCreator popup;
//     popup.SetupPopup("<QUIT_GAME>", "<QUIT_GAME_DESC>");
//     popup.AddButtons({{"<QUIT>", true, engine::Bind<&Level::Quit>(this)}, {"<KEEP_PLAYING>", true}});
//     popup.CreatePopup();
//
// The popup lies above all others. The creator may go at once.
#pragma once
#include "engine/display/Sprite.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopup.h"

namespace game {

struct ButtonParameter {
    std::string ButtonName; // a term or a text; without it there is no button
    bool CloseOnClick = false;
    engine::Delegate<Popup&> ButtonClicked{};
    std::string DiscountText{}; // the old price
    bool IsPrice = false;       // it spends something
};

class SimplePopupCreator {
public:
    using PopupType = PopupManager::SimplePopupType;

    void SetupPopup(std::string title, std::string text, engine::Asset<engine::Sprite> image = {}) {
        SetupPopupForType(std::move(title), std::move(text), std::move(image), PopupType::Original);
    }
    void SetupPopupForType(std::string title, std::string text, engine::Asset<engine::Sprite> image, PopupType type);
    // The first is the main one. A button without a callback that closes counts as sending the popup away.
    void AddButtons(std::vector<ButtonParameter> buttons) { m_buttonParameters = std::move(buttons); }
    void AddOKButton(engine::Delegate<Popup&> callback = {}) { AddButtons({{"<OK_BUTTON>", true, std::move(callback)}}); }

    void SetVariables(StringVariableContextDictionary variables) { m_variables = std::move(variables); }
    void SetPriceValue(CurrencyDisplay::Values price) { m_priceValue = std::move(price); }
    void SetDiscount(int percent) { m_discount = percent; }
    void SetTimerType(TextWithTimer::TimerType type) { m_timerType = type; }
    // After the popup has gone, however that came.
    void SetClosedCallback(engine::Delegate<> callback) { m_popupClosed = std::move(callback); }
    // When the player sends it away without a choice: as soon as it begins to close, or after it has gone.
    void SetPlayerClosedCallback(engine::Delegate<Popup&> callback, bool onDestroy = false);

    bool NeedsDimmer = true;
    bool NeedsCurrency = false;
    bool HasCloseButton = true;
    int HasImageAmount = 0; // the amount under the picture
    bool TapOutsideCloses = true;
    std::optional<int> Priority; // above all others unless it is set

    // Opens it. None when the type has no template; no callback is then ever called.
    SimplePopup* CreatePopup();
    // None before, and after it was destroyed.
    SimplePopup* GetPopup() const { return m_simplePopup.Get(); }

private:
    std::string m_title;
    std::string m_text;
    int m_discount = 0;
    engine::Asset<engine::Sprite> m_image;
    TextWithTimer::TimerType m_timerType = TextWithTimer::TimerType::None;
    std::optional<CurrencyDisplay::Values> m_priceValue;
    std::vector<ButtonParameter> m_buttonParameters;
    StringVariableContextDictionary m_variables;
    engine::Ref<SimplePopup> m_simplePopup;
    PopupType m_type = PopupType::Original;
    engine::Delegate<> m_popupClosed;
    engine::Delegate<Popup&> m_playerClosedPopup;
    bool m_callPlayerClosedPopupOnDestroy = false;
};

} // namespace game
