/*
 * Fills a popup with texts, a picture, an amount, a price, a timer and buttons. These parts are
 * optional, so a layout may lack a picture, a price or a discount. ShowText hands a label the
 * variables stored by then, so SetVariables has to come before the texts that need them. AddButton
 * occupies prepared places and ties each to an index for PressButton, while the close button goes
 * through CloseButtonPressed.
 */
#include "ui/SimplePopup.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "services/AudioHandler.h"
#include "ui/I2Tags.h"

namespace game {

void PopupButton::Describe(engine::Describer<PopupButton>& type) {
    type.Field<&PopupButton::m_button>("m_button")
        .Field<&PopupButton::m_buttonText>("m_buttonText")
        .Field<&PopupButton::m_oldPriceText>("m_oldPriceText")
        .Field<&PopupButton::m_priceButton>("m_priceButton")
        .Field<&PopupButton::m_priceText>("m_priceText");
}

void SimplePopup::Describe(engine::Describer<SimplePopup>& type) {
    type.Base<Popup>()
        .Field<&SimplePopup::m_title>("m_title")
        .Field<&SimplePopup::m_text>("m_text")
        .Field<&SimplePopup::m_timerText>("m_timerText")
        .Field<&SimplePopup::m_imageArea>("m_imageArea")
        .Field<&SimplePopup::m_image>("m_image")
        .Field<&SimplePopup::m_amountText>("m_amountText")
        .Field<&SimplePopup::m_priceDisplay>("m_priceDisplay")
        .Field<&SimplePopup::m_generalContentParent>("m_generalContentParent")
        .Field<&SimplePopup::m_buttonsArea>("m_buttonsArea")
        .Field<&SimplePopup::m_buttons>("m_buttons")
        .Field<&SimplePopup::m_discountButton>("m_discountButton")
        .Field<&SimplePopup::m_discountTag>("m_discountTag")
        .Field<&SimplePopup::m_discountText>("m_discountText")
        .Action("CloseButtonPressed", &SimplePopup::CloseButtonPressed);
}

void SimplePopup::WhenEnabled() {
    m_playerClosed = true; // until a button is chosen
    AudioHandler::Play("ui_BRX_popup_open");
    // Comes last, so that the flag is already set when the base class does its part.
    Popup::WhenEnabled();
}

// The label gets the variables of this moment; a later SetVariables doesn't reach labels that were
// filled before it.
void SimplePopup::ShowText(engine::Text* label, std::string_view text) {
    GeneralHelpers::SetAndEnableText(label, text);
    if (label && m_variables)
        I2Tags::Of(*label).SetVariables(m_variables);
}

void SimplePopup::SetTitle(std::string_view title) {
    ShowText(m_title.Get(), title);
}

void SimplePopup::SetText(std::string text) {
    if (!m_text)
        return;
    // Both the label and the timer component get the text. The label comes first, as it is given a
    // view of the string that the next line moves from.
    ShowText(m_text->GetComponent<engine::Text>(), text);
    m_text->SetText(std::move(text));
}

void SimplePopup::SetVariables(StringVariableContextDictionary variables) {
    m_variables = std::make_shared<StringVariableContextDictionary>(std::move(variables));
}

void SimplePopup::SetImage(engine::Asset<engine::Sprite> sprite) {
    if (m_imageArea)
        m_imageArea->SetActive(bool(sprite));
    // The picture is beside the text when its area lies in a horizontal group. Without a picture
    // the text is centred, whatever the layout.
    const bool isBesideText = sprite && m_imageArea && m_imageArea->GetComponentInParent<engine::HorizontalGroup>();
    if (auto* text = m_text ? m_text->GetComponent<engine::Text>() : nullptr)
        text->SetAlign(isBesideText ? engine::TextAlign::Left : engine::TextAlign::Centre); // lines begin at the picture
    // Moved from last, because the checks above still ask whether there is a sprite.
    if (m_image)
        m_image->SetSprite(std::move(sprite));
}

void SimplePopup::SetImageColour(engine::Colour colour) {
    if (m_image)
        m_image->SetColour(colour);
}

void SimplePopup::EnableLayoutGroup(bool enable) {
    GeneralHelpers::Enable(GetComponentInChildren<engine::VerticalGroup>(true), enable);
}

// Leaves the area around the picture as it is, whereas SetImage without a sprite switches that
// off.
void SimplePopup::EmptyImage() {
    GeneralHelpers::Enable(m_image.Get(), false);
    GeneralHelpers::Enable(m_amountText.Get(), false);
}

// 5 becomes x5, while 1 or less gives an empty text.
void SimplePopup::SetAmount(int amount) {
    ShowText(m_amountText.Get(), amount > 1 ? "x" + std::to_string(amount) : "");
}

// Unlike SetAmount it also shows a single one: the prefix + and 1 give +1, and 0 or less gives an
// empty text.
void SimplePopup::SetAmountText(std::string_view prefix, int amount) {
    ShowText(m_amountText.Get(), amount > 0 ? std::string(prefix) + std::to_string(amount) : "");
}

void SimplePopup::SetPrice(const std::optional<CurrencyDisplay::Values>& price) {
    if (!m_priceDisplay)
        return;
    m_priceDisplay->GetObject().SetActive(price.has_value());
    if (price)
        m_priceDisplay->Config(*price);
}

void SimplePopup::SetDiscount(int percent) {
    // Text and tag go together: when one is absent, the other isn't touched either.
    if (!m_discountText || !m_discountTag)
        return;
    I2Tags::Of(*m_discountText).SetVariable("PERCENT", percent);
    m_discountText->SetText("<SHOP_DISCOUNT>");
    m_discountTag->SetActive(true);
}

void SimplePopup::SetTimerType(TextWithTimer::TimerType type) {
    // A timer label of its own goes before the main text, which takes the timer only when there is
    // no such label.
    TextWithTimer* timer = m_timerText ? m_timerText.Get() : m_text.Get();
    if (!timer)
        return;
    timer->SetType(type);
    if (type == TextWithTimer::TimerType::TournamentCooldown)
        timer->SetOnTimerExpired(engine::Bind<&SimplePopup::TournamentCooldownExpired>(this));
}

// Bound by SetTimerType for the tournament's cooldown only. The first button gets a new label but
// keeps its index, and the event comes last, so that listeners find the texts already changed.
void SimplePopup::TournamentCooldownExpired() {
    if (!m_buttons.empty())
        ShowText(m_buttons.front().m_buttonText.Get(), "<PLAY>");
    SetText("<TOURNAMENT_COOLDOWN_OVER>");
    TournamentCooldownOver.Raise();
}

void SimplePopup::SetGeneralContent(engine::SceneObject* content) {
    if (!m_generalContentParent)
        return;
    if (content)
        content->SetParent(m_generalContentParent.Get(), false);
    // Null switches the parent off, and with it any content that was given earlier.
    m_generalContentParent->SetActive(content);
}

// False when no place is free or the chosen one has no Button component. The index is the caller's
// own number, which PressButton receives, not the position of the place.
bool SimplePopup::AddButton(std::string_view text, int index, bool isPrice, std::string_view oldPrice) {
    const auto isFree = [](const PopupButton& button) { return button.m_button && !button.m_inUse; };
    PopupButton* place = nullptr;
    // With an old price and a discount button in the layout, only that place will do: once it is
    // in use the result is false, even if ordinary places are free. Without a discount button, an
    // old price goes to an ordinary place.
    if (!oldPrice.empty() && m_discountButton.m_button)
        place = isFree(m_discountButton) ? &m_discountButton : nullptr;
    else if (const auto found = std::find_if(m_buttons.begin(), m_buttons.end(), isFree); found != m_buttons.end())
        place = &*found;
    if (place && isPrice && place->m_priceButton) {
        // The place itself is redirected, so the steps below and GetButtons work on the price
        // version without a case of their own.
        place->m_button = place->m_priceButton;
        place->m_buttonText = place->m_priceText;
    }
    auto* button = place ? place->m_button->GetComponent<engine::Button>() : nullptr;
    if (!button)
        return false;

    place->m_inUse = true;
    ShowText(place->m_buttonText.Get(), text);
    ShowText(place->m_oldPriceText.Get(), oldPrice);
    // A listener left on the button would otherwise be called along with the new one.
    button->OnClick().RemoveListeners();
    button->OnClick().Add(engine::Bind<&SimplePopup::PressButton>(this, index));
    place->m_button->SetActive(true);
    if (m_buttonsArea)
        m_buttonsArea->SetActive(true);
    return true;
}

// Follows the order of the places, with the discount button at the end, whatever the order or the
// indices they were added with.
std::vector<engine::Button*> SimplePopup::GetButtons() const {
    std::vector<engine::Button*> buttons;
    for (const PopupButton& place : m_buttons)
        if (place.m_inUse && place.m_button)
            buttons.push_back(place.m_button->GetComponent<engine::Button>());
    if (m_discountButton.m_inUse && m_discountButton.m_button)
        buttons.push_back(m_discountButton.m_button->GetComponent<engine::Button>());
    return buttons;
}

void SimplePopup::CloseButtonPressed() {
    AudioHandler::Play("ui_BRX_button_back");
    OnCloseButtonPressed.Raise(*this);
    // A listener may have destroyed the popup, and then its members mustn't be touched any more.
    if (!Exists())
        return;
    m_playerClosed = true;
    Close();
}

} // namespace game
