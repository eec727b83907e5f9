/*
 * Turns the fields set in a scene into a popup by filling a SimplePopupCreator and letting it
 * create the popup. Clicks and closing come back through bound methods, which raise the designer's
 * events.
 */
#include "ui/CreateSimplePopup.h"

namespace game {

// Registered separately from the component, as the buttons are a list of these inside it.
void CreateSimplePopup::Button::Describe(engine::Describer<Button>& type) {
    type.Field<&Button::name>("name").Field<&Button::closeOnClick>("closeOnClick").Field<&Button::onClick>("onClick");
}

void CreateSimplePopup::Describe(engine::Describer<CreateSimplePopup>& type) {
    type.Base<Component>()
        .Field<&CreateSimplePopup::m_priority>("m_priority")
        .Field<&CreateSimplePopup::m_type>("m_type")
        .Field<&CreateSimplePopup::m_title>("m_title")
        .Field<&CreateSimplePopup::m_text>("m_text")
        .Field<&CreateSimplePopup::m_image>("m_image")
        .Field<&CreateSimplePopup::m_timerType>("m_timerType")
        .Field<&CreateSimplePopup::m_buttonParameters>("m_buttonParameters")
        .Field<&CreateSimplePopup::m_onCloseEvent>("m_onCloseEvent")
        .Field<&CreateSimplePopup::m_variables>("m_variables")
        .Field<&CreateSimplePopup::m_needsDimmer>("m_needsDimmer")
        .Field<&CreateSimplePopup::m_hasCloseButton>("m_hasCloseButton")
        .Field<&CreateSimplePopup::m_needsCurrencyDisplay>("m_needsCurrencyDisplay")
        .Field<&CreateSimplePopup::m_hasImageAmount>("m_hasImageAmount")
        .Action("CreatePopup", &CreateSimplePopup::CreatePopup);
}

// Each call builds a new popup from the fields as they are then, and m_simplePopup refers to the
// latest one only.
void CreateSimplePopup::CreatePopup() {
    SimplePopupCreator creator;
    creator.SetupPopupForType(m_title, m_text, m_image, m_type);
    std::vector<ButtonParameter> buttons;
    // The size before the push is the button's own index: the first gets 0, the second 1.
    // WhenButtonClicked uses it to find the event in m_buttonParameters.
    for (const Button& button : m_buttonParameters)
        buttons.push_back(
            {button.name, button.closeOnClick, engine::Bind<&CreateSimplePopup::WhenButtonClicked>(this, int(buttons.size()))});
    creator.AddButtons(std::move(buttons));
    creator.SetVariables(m_variables);
    creator.SetTimerType(m_timerType);
    creator.SetClosedCallback(engine::Bind<&CreateSimplePopup::WhenClosed>(this));
    creator.NeedsDimmer = m_needsDimmer;
    creator.HasCloseButton = m_hasCloseButton;
    creator.NeedsCurrency = m_needsCurrencyDisplay;
    creator.HasImageAmount = m_hasImageAmount;
    creator.Priority = m_priority;
    // Comes last, after all settings have been given to the creator.
    m_simplePopup = creator.CreatePopup();
}

} // namespace game
