/*
 * Keeps one button of the menu's bottom bar selected and shows marks on those that have something
 * new. A press goes through WhenPointerDown to SelectThis, which shows the button pressed and
 * hands it to SetCurrentButton; that releases the former button and notes the index and the time.
 * The time flows back into WhenPointerDown, which uses it to ignore a quick second tap.
 */
#include "menu/BottomBarController.h"

#include "engine/core/Clock.h"
#include "menu/MenuController.h"
#include "menu/ScreenLocks.h"
#include "services/AudioHandler.h"

#include <algorithm>

namespace game {

void BottomBarButton::Describe(engine::Describer<BottomBarButton>& type) {
    type.Base<PointerEvents>().Action("SelectThis", &BottomBarButton::SelectThis);
}

void BottomBarButton::Setup() {
    if (!m_anim)
        m_anim = GetComponent<engine::Animator>();
}

void BottomBarButton::ShowPressed(bool isPressed) {
    // The animator is looked up here too, so a button can be shown pressed before its own
    // WhenCreated has run.
    Setup();
    if (m_anim)
        m_anim->SetBool("Pressed", isPressed);
}

void BottomBarButton::WhenPointerEntered(engine::PointerEvent& event) {
    PointerEvents::WhenPointerEntered(event);
    if (m_anim)
        m_anim->SetBool("Highlighted", true);
}

void BottomBarButton::WhenPointerLeft(engine::PointerEvent& event) {
    PointerEvents::WhenPointerLeft(event);
    if (m_anim)
        m_anim->SetBool("Highlighted", false);
}

void BottomBarButton::WhenPointerDown(engine::PointerEvent& event) {
    const BottomBarController* const bar = BottomBarController::Instance();
    BottomBarButton* const home = bar ? bar->GetButton(MenuController::SCREEN_HOME) : nullptr;
    const bool isCurrent = bar && bar->GetCurrentButton() == this;
    // A button chosen at 10.0 seconds ignores a tap at 10.3, while a tap at 10.6 goes on to the
    // home button.
    if (isCurrent && engine::Clock::GetRealTime() < bar->GetTimeOfChoice() + 0.5)
        return; // a hasty thumb taps twice
    // The check against home itself keeps this from calling itself without end. Home is not the
    // current button at this point, so its own call passes both tests and selects it.
    if (isCurrent && home && home != this)
        return home->WhenPointerDown(event); // the selected screen's own button leads back
    // A refused entry returns before the base class handles the press, so the bar keeps its
    // present selection.
    if (bar && bar->GetButton(MenuController::SCREEN_TOURNAMENTS) == this &&
        !ScreenLocks::Get().TryEnter(MenuScreenType::Tournament))
        return;
    PointerEvents::WhenPointerDown(event);
    SelectThis();
}

void BottomBarButton::SelectThis() {
    // Done here and not in SetCurrentButton, which returns early for a button that is already
    // current. A call to SetCurrentButton alone would release the old button without pressing the
    // new one.
    ShowPressed(true);
    if (BottomBarController* const bar = BottomBarController::Instance())
        bar->SetCurrentButton(this);
}

void BottomBarController::BottomBarContainer::Describe(engine::Describer<BottomBarContainer>& type) {
    type.Field<&BottomBarContainer::Button>("Button").Field<&BottomBarContainer::Exclaim>("Exclaim");
}

void BottomBarController::Describe(engine::Describer<BottomBarController>& type) {
    type.Base<Component>()
        .Field<&BottomBarController::m_currentButton>("m_currentButton")
        .Field<&BottomBarController::m_buttonContainers>("m_buttonContainers");
}

void BottomBarController::WhenEnabled() {
    if (!m_currentButton)
        return;
    // The button is already current, so this just shows it pressed, with no sound and no new time
    // of choice. The early return also skips the index, which is why it is worked out below.
    m_currentButton->SelectThis();
    m_currentButtonIndex = FindCurrentButtonIndex();
}

BottomBarButton* BottomBarController::GetButton(int index) const {
    return index >= 0 && index < int(m_buttonContainers.size()) ? m_buttonContainers[size_t(index)].Button.Get() : nullptr;
}

void BottomBarController::SetCurrentButton(BottomBarButton* button) {
    if (m_currentButton == button)
        return;
    if (m_currentButton)
        m_currentButton->ShowPressed(false);
    m_currentButton = button;
    m_timeOfChoice = engine::Clock::GetRealTime();
    // This reads m_currentButton, so it has to follow the assignment.
    m_currentButtonIndex = FindCurrentButtonIndex();
    AudioHandler::Play("ui_BRX_button_generic");
}

void BottomBarController::SetCurrentButtonByValue(int index) {
    if (BottomBarButton* const button = GetButton(index))
        button->SelectThis();
}

int BottomBarController::FindCurrentButtonIndex() const {
    for (size_t i = 0; i < m_buttonContainers.size(); ++i)
        if (m_buttonContainers[i].Button == m_currentButton)
            return int(i);
    // A button outside the list gives 0, the same answer as the first button.
    return 0;
}

void BottomBarController::EnableExclaim(int index, bool enable, NotificationEnvironment source) {
    if (!GetButton(index) || !m_buttonContainers[size_t(index)].Exclaim)
        return;
    BottomBarContainer& container = m_buttonContainers[size_t(index)];
    // Removing the source first keeps it in the list at most once, so requests are not counted:
    // enabling DanceProgress twice and disabling it once clears it. The mark stays on if
    // StarProgress still asks for it.
    std::erase(container.Notifications, source);
    if (enable)
        container.Notifications.push_back(source);
    container.Exclaim->SetActive(!container.Notifications.empty());
}

} // namespace game
