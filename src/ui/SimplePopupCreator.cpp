/*
 * Turns the stored settings into an open SimplePopup and routes the player's answer back. The
 * setup methods only store values; CreatePopup gets a popup from the PopupManager, fills it and
 * registers it. Copies of the buttons and callbacks go into an Answers object that listens to the
 * popup's events and is kept by it, so nothing leads back to the creator.
 */
#include "ui/SimplePopupCreator.h"

#include "services/AudioHandler.h"

namespace game {

namespace {

// What the creator was told to do with the player's answer. It belongs to the popup.
struct Answers final : engine::Object {
    std::vector<ButtonParameter> buttons;
    engine::Delegate<> closed;
    engine::Delegate<Popup&> playerClosed;
    bool tellsOnDestroy = false;

    void WhenButtonPressed(SimplePopup& popup, int index) {
        const engine::Ref<SimplePopup> remaining = &popup;
        const ButtonParameter& button = buttons[size_t(index)];
        if (button.ButtonClicked) {
            // Cleared before the callback runs, so a choice does not count as sending the popup
            // away even if the callback itself closes it.
            popup.SetPlayerClosed(false);
            button.ButtonClicked(popup);
        }
        if (button.CloseOnClick && remaining)
            popup.Close();
    }
    void WhenClosed(Popup& popup) {
        AudioHandler::Play("ui_BRX_popup_close");
        if (!tellsOnDestroy)
            TellIfPlayerClosed(popup);
    }
    void WhenDestroyed(Popup& popup) {
        // Either WhenClosed or this reports a popup sent away, as tellsOnDestroy decides; here the
        // report comes before closed.
        if (tellsOnDestroy)
            TellIfPlayerClosed(popup);
        closed();
    }
    void TellIfPlayerClosed(Popup& popup) {
        auto& simplePopup = static_cast<SimplePopup&>(popup);
        if (!playerClosed || !simplePopup.IsPlayerClosed())
            return;
        simplePopup.SetPlayerClosed(false);
        playerClosed(popup);
    }
};

} // namespace

void SimplePopupCreator::SetupPopupForType(std::string title, std::string text, engine::Asset<engine::Sprite> image,
                                           PopupType type) {
    m_title = std::move(title);
    m_text = std::move(text);
    m_image = std::move(image);
    m_type = type;
}

void SimplePopupCreator::SetPlayerClosedCallback(engine::Delegate<Popup&> callback, bool onDestroy) {
    m_playerClosedPopup = std::move(callback);
    m_callPlayerClosedPopupOnDestroy = onDestroy;
}

SimplePopup* SimplePopupCreator::CreatePopup() {
    PopupManager* manager = PopupManager::Instance();
    SimplePopup* popup = manager ? manager->CreateSimplePopup(m_type) : nullptr;
    // Stored even when null, so GetPopup does not go on returning the popup of an earlier call.
    m_simplePopup = popup;
    if (!popup)
        return nullptr;

    // A highest priority of 30 gives 40; a Priority that is set, even 0, is taken as it stands.
    popup->SetPriority(Priority.value_or(manager->GetHighestPriority() + 10));
    popup->SetDestroyOnClose(true);
    popup->SetNeedsDimmer(NeedsDimmer);
    popup->SetNeedsCurrencyDisplay(NeedsCurrency);
    popup->SetTapOutsideCloses(TapOutsideCloses);
    popup->EnableCloseButton(HasCloseButton);
    if (!m_variables.empty())
        popup->SetVariables(m_variables);
    popup->SetTitle(m_title);
    popup->SetText(m_text);
    popup->SetImage(m_image);
    popup->SetAmount(HasImageAmount);
    popup->SetPrice(m_priceValue);
    if (m_discount)
        popup->SetDiscount(m_discount);
    popup->SetTimerType(m_timerType);
    // The index is the place in m_buttonParameters, not among the buttons shown, because
    // WhenButtonPressed looks it up in a copy of that list. With names A, empty, C, the last
    // button still reports 2.
    for (size_t i = 0; i < m_buttonParameters.size(); ++i)
        if (const ButtonParameter& button = m_buttonParameters[i]; !button.ButtonName.empty())
            popup->AddButton(button.ButtonName, int(i), button.IsPrice, button.DiscountText);

    auto answers = std::make_shared<Answers>();
    answers->buttons = m_buttonParameters;
    answers->closed = m_popupClosed;
    answers->playerClosed = m_playerClosedPopup;
    answers->tellsOnDestroy = m_callPlayerClosedPopupOnDestroy;
    // The bindings get a plain pointer, which holds because Keep hands the object to the popup
    // afterwards.
    popup->ButtonPressed.Add(engine::Bind<&Answers::WhenButtonPressed>(answers.get()));
    popup->PopupClosed.Add(engine::Bind<&Answers::WhenClosed>(answers.get()));
    popup->PopupDestroyed.Add(engine::Bind<&Answers::WhenDestroyed>(answers.get()));
    popup->Keep(std::move(answers));

    manager->RegisterPopup(*popup, false);
    return popup;
}

} // namespace game
