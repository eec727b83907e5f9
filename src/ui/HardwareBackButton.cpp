/*
 * Decides what one press of the back key does. Enabled buttons put themselves into a static list,
 * and the manager takes the one with the highest priority and compares it with the highest open
 * popup. The popup closes, or the button's action runs, or, with neither, the player is asked
 * about quitting.
 */
#include "ui/HardwareBackButton.h"

#include "engine/canvas/Input.h"
#include "ui/SimplePopupCreator.h"

#include <algorithm>

namespace game {

void HardwareBackButton::Describe(engine::Describer<HardwareBackButton>& type) {
    type.Base<Component>().Field<&HardwareBackButton::m_priority>("m_priority").Field<&HardwareBackButton::m_action>("m_action");
}

void HardwareBackButton::WhenEnabled() {
    // Enabling a button again puts it at the end of the list.
    HardwareBackButtonManager::m_backButtons.push_back(this);
}

void HardwareBackButton::WhenDisabled() {
    // Destroyed ones read as none by now, as others that went may do.
    std::erase_if(HardwareBackButtonManager::m_backButtons, [&](const auto& button) { return !button || button == this; });
}

void HardwareBackButtonManager::Describe(engine::Describer<HardwareBackButtonManager>& type) {
    type.Base<Component>().Action("TriggerBackAction", &HardwareBackButtonManager::TriggerBackAction);
}

void HardwareBackButtonManager::EachFrame() {
    if (engine::Input::WasKeyPressed(engine::Key::Back))
        TriggerBackAction();
}

HardwareBackButton* HardwareBackButtonManager::FindWinner() {
    HardwareBackButton* winner = nullptr;
    for (const engine::Ref<HardwareBackButton>& button : m_backButtons)
        if (button && (!winner || button->m_priority > winner->m_priority))
            winner = button.Get();
    return winner;
}

void HardwareBackButtonManager::TriggerBackAction() {
    PopupManager* popups = PopupManager::Instance();
    // Without a popup manager this is -1, so the branch that uses popups below is entered only
    // when there is one.
    const int highestPopup = popups ? popups->GetHighestPriority() : -1;
    HardwareBackButton* winner = FindWinner();
    // A popup has to be strictly higher to go first: a button of priority 5 acts over a popup of
    // 5, but yields to one of 6.
    if (highestPopup >= 0 && (!winner || winner->m_priority < highestPopup))
        return popups->RemovePopupByTappingOnDimmer();
    // The search is over before the action runs, so the action may enable or disable buttons and
    // change the list.
    if (winner)
        return winner->m_action.Raise();
    // With no popup manager the game quits without the question.
    if (!popups)
        return QuitGame();
    SimplePopupCreator question;
    question.SetupPopupForType("<QUIT_GAME>", "<QUIT_GAME_DESC>", {}, PopupManager::SimplePopupType::JustText);
    question.AddButtons({{"<QUIT>", true, engine::Bind<&HardwareBackButtonManager::QuitGame>(this)}});
    question.CreatePopup();
}

void HardwareBackButtonManager::QuitGame() {
    engine::Application::Quit();
}

} // namespace game
