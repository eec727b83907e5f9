// Questions and notices: a template filled with texts, a picture and buttons. Open one with SimplePopupCreator.
#pragma once
#include "engine/core/Asset.h"
#include "ui/CurrencyDisplay.h"
#include "ui/Popup.h"
#include "ui/TextWithTimer.h"
#include "ui/VariableContext.h"

#include <vector>

namespace engine {
class Button;
class Image;
class Sprite;
} // namespace engine

namespace game {

class SimplePopup;

// A place for a button in the template.
struct PopupButton {
    engine::Ref<engine::SceneObject> m_button;
    engine::Ref<engine::Text> m_buttonText;
    engine::Ref<engine::Text> m_oldPriceText;       // only on the button for lowered prices
    engine::Ref<engine::SceneObject> m_priceButton; // takes its place when a price stands on it
    engine::Ref<engine::Text> m_priceText;
    bool m_inUse = false;

    static void Describe(engine::Describer<PopupButton>& type);
};

class SimplePopup final : public Popup {
public:
    static void Describe(engine::Describer<SimplePopup>& type);
    void WhenEnabled() override;

    // Texts may hold terms and variables. An empty one hides its label.
    void SetTitle(std::string_view title);
    void SetText(std::string text);
    // For all texts of the popup, from now on.
    void SetVariables(StringVariableContextDictionary variables);
    // None hides it.
    void SetImage(engine::Asset<engine::Sprite> sprite);
    engine::Ref<engine::Image> GetImage() const { return m_image; }
    void SetImageColour(engine::Colour colour);
    // What it showed has left: the picture's place stays.
    void EmptyImage();
    // Under the picture: "x3", nothing for one.
    void SetAmount(int amount);
    // Any number above 0 after the prefix: "+5".
    void SetAmountText(std::string_view prefix, int amount);
    // None hides it.
    void SetPrice(const std::optional<CurrencyDisplay::Values>& price);
    // In percent.
    void SetDiscount(int percent);
    // Counts down in the text, or in a text of its own where the template has one.
    void SetTimerType(TextWithTimer::TimerType type);
    // Whether its parts make room for each other, while a feature moves them itself.
    void EnableLayoutGroup(bool enable);
    // Something of the feature's own between text and buttons.
    void SetGeneralContent(engine::SceneObject* content);

    // Uses the next free button and answers whether there was one; for a price and for a lowered one, the button that the
    // template has for such. When it is clicked, ButtonPressed is raised with the index.
    bool AddButton(std::string_view text, int index, bool isPrice = false, std::string_view oldPrice = {});
    // Those that are in use.
    std::vector<engine::Button*> GetButtons() const;
    engine::Event<SimplePopup&, int> ButtonPressed;

    // Plays the sound of going back and closes.
    void CloseButtonPressed();
    engine::Event<SimplePopup&> OnCloseButtonPressed; // before it closes

    // The tournament's rest that it counts down is over: what would have ended it costs nothing any more.
    engine::Event<> TournamentCooldownOver;

    // Whether the player is sending it away without having chosen anything.
    bool IsPlayerClosed() const { return m_playerClosed; }
    void SetPlayerClosed(bool closed) { m_playerClosed = closed; }
    // Keeps the object for as long as the popup lives: whoever answers its events.
    void Keep(std::shared_ptr<engine::Object> companion) { m_companion = std::move(companion); }

private:
    void ShowText(engine::Text* label, std::string_view text);
    void PressButton(int index) { ButtonPressed.Raise(*this, index); }
    void TournamentCooldownExpired();

    engine::Ref<engine::Text> m_title;
    engine::Ref<TextWithTimer> m_text;
    engine::Ref<TextWithTimer> m_timerText;
    engine::Ref<engine::SceneObject> m_imageArea;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Text> m_amountText;
    engine::Ref<CurrencyDisplay> m_priceDisplay;
    engine::Ref<engine::SceneObject> m_generalContentParent;
    engine::Ref<engine::SceneObject> m_buttonsArea;
    std::vector<PopupButton> m_buttons;
    PopupButton m_discountButton;
    engine::Ref<engine::SceneObject> m_discountTag;
    engine::Ref<engine::Text> m_discountText;

    TextVariables m_variables;
    std::shared_ptr<engine::Object> m_companion;
};

} // namespace game
