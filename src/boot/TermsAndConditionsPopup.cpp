/*
 * Shows a popup over a darkened splash screen until the player agrees. Switching the object on
 * starts a fade in; Agree locks the button, records the agreement, makes the stored call and
 * starts the same fade backwards. When that fade and the closing animation are over, the object
 * switches itself off.
 */
#include "boot/TermsAndConditionsPopup.h"

#include "engine/core/Clock.h"
#include "services/AudioHandler.h"
#include "services/TermsAndConditions.h"

namespace game {

void TermsAndConditionsPopup::Describe(engine::Describer<TermsAndConditionsPopup>& type) {
    type.Base<Component>()
        .Field<&TermsAndConditionsPopup::m_animator>("m_animator")
        .Field<&TermsAndConditionsPopup::m_dimmer>("m_dimmer")
        .Field<&TermsAndConditionsPopup::m_splashButtons>("m_splashButtons")
        .Field<&TermsAndConditionsPopup::m_button>("m_button")
        .Action("Agree", &TermsAndConditionsPopup::Agree);
}

void TermsAndConditionsPopup::AgreeToTerms(const engine::Delegate<>& callback) {
    m_callback = callback;
    GetObject().SetActive(true);
}

void TermsAndConditionsPopup::WhenEnabled() {
    AudioHandler::Play("ui_BRX_popup_open");
    StartRoutine(Fade(true));
}

void TermsAndConditionsPopup::Agree() {
    if (m_button) {
        m_button->SetTransition(engine::Control::Transition::None); // it looks the same until it has gone
        m_button->SetInteractable(false);
    }
    AudioHandler::Play("ui_BRX_button_generic");
    TermsAndConditions::OnAgreedToTermsAndConditions();
    // The member is emptied before the call is made, so a new callback stored during the call is
    // not wiped out afterwards.
    std::exchange(m_callback, nullptr)();
    if (m_animator)
        m_animator->SetTrigger("close");
    // A fade in that still runs would write the same colour and alpha each frame as the fade out.
    StopAllRoutines();
    StartRoutine(Fade(false));
}

engine::Routine TermsAndConditionsPopup::Fade(bool isComing) {
    constexpr float kPerSecond = 1.5f;
    constexpr float kDarkest = 128.f / 255;
    if (m_dimmer)
        m_dimmer->GetObject().SetActive(true);
    for (float t = 0; t < 1;) {
        // At 1.5 a second this takes two thirds of a second; the clamp lets the last step land on
        // exactly 1.
        t = std::min(t + engine::Clock::GetDeltaTime() * kPerSecond, 1.f);
        const float shown = isComing ? t : 1 - t;
        if (m_dimmer)
            m_dimmer->SetColour({0, 0, 0, shown * kDarkest});
        if (m_splashButtons)
            m_splashButtons->SetAlpha(1 - shown);
        co_yield engine::NextFrame();
    }
    if (isComing)
        co_return;
    while (m_animator && !m_animator->HasEnded("Popup_Close"))
        co_yield engine::NextFrame();
    if (m_dimmer)
        m_dimmer->GetObject().SetActive(false);
    GetObject().SetActive(false);
}

} // namespace game
