/*
 * Leads from the dimmed splash to the start of the boot script. HandleSplashScreen fades the
 * dimmer out and waits for the profile and the Facebook account; a player who is logged in goes
 * straight on, others get the buttons. All ways on meet in LoadGame, which acts once and then goes
 * through the terms, the diary and StartBoot by callbacks. A login returns to LoadGame through the
 * LOGIN_TO_FACEBOOK message, which is listened for from WhenStarted until LoadGame or the end of
 * the object.
 */
#include "boot/SplashScreenController.h"

#include "boot/BootScript.h"
#include "engine/core/Application.h"
#include "engine/core/Clock.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "player/PlayerManager.h"
#include "services/BootMetrics.h"
#include "services/SceneController.h"
#include "services/TermsAndConditions.h"
#include "services/friends/FacebookManager.h"

namespace game {

using engine::Bind;

void SplashScreenController::Describe(engine::Describer<SplashScreenController>& type) {
    type.Base<Component>()
        .Field<&SplashScreenController::m_canvas>("m_canvas")
        .Field<&SplashScreenController::m_dimmer>("m_dimmer")
        .Field<&SplashScreenController::m_buttonsContainer>("m_buttonsContainer")
        .Field<&SplashScreenController::m_loadingInfo>("m_loadingInfo")
        .Field<&SplashScreenController::m_bootScript>("m_bootScript")
        .Field<&SplashScreenController::m_interaction>("m_interaction")
        .Field<&SplashScreenController::m_diary>("m_diary")
        .Field<&SplashScreenController::m_termsPopup>("m_termsPopup")
        .Field<&SplashScreenController::m_onButtonsShown>("m_onButtonsShown")
        .Action("HandleSplashScreen", &SplashScreenController::HandleSplashScreen)
        .Action("LoadGame", &SplashScreenController::LoadGame)
        .Action("LoginFacebook", &SplashScreenController::LoginFacebook);
}

void SplashScreenController::WhenCreated() {
    if (SceneController::SkipsStartUp())
        engine::Destroy(&GetObject());
}

void SplashScreenController::WhenStarted() {
    GeneralHelpers::Enable(m_canvas.Get(), true);
    GeneralHelpers::Enable(m_buttonsContainer.Get(), false);
    InstantMessageSystem::AddListener(FacebookManager::LOGIN_TO_FACEBOOK, Bind<&SplashScreenController::OnLoginCallback>(this));
    // Stopped in FadeTo, so it covers the fade and the wait for the profile and the account.
    BootMetrics::Instance().StartTimer(EBootMetricTimer::PreButtons);
}

void SplashScreenController::WhenDestroyed() {
    // For a screen that goes away before LoadGame has run; LoadGame removes the listener itself.
    InstantMessageSystem::RemoveListener(FacebookManager::LOGIN_TO_FACEBOOK,
                                         Bind<&SplashScreenController::OnLoginCallback>(this));
}

void SplashScreenController::HandleSplashScreen() {
    engine::Application::NotifyPause(false); // the player is back, perhaps after a run that ended in the background
    GeneralHelpers::Enable(m_canvas.Get(), true);
    GeneralHelpers::EnableObject(m_dimmer.Get(), true);
    StartRoutine(FadeTo(0, 0.25f));
}

engine::Routine SplashScreenController::FadeTo(float alpha, float seconds) {
    // Without a dimmer the loop below is skipped and only the waiting remains.
    const float start = m_dimmer ? m_dimmer->GetAlpha() : alpha;
    // t grows by the part of the time that has passed: with 0.25 s and frames of 0.1 s it is 0,
    // 0.4, 0.8 and 1.2. From 1 on, the target itself is assigned rather than a computed value, so
    // the exact comparison can end the loop.
    for (float t = 0; m_dimmer && m_dimmer->GetAlpha() != alpha; t += engine::Clock::GetDeltaTime() / seconds) {
        m_dimmer->SetAlpha(t < 1 ? engine::Lerp(start, alpha, t) : alpha);
        co_yield engine::NextFrame();
    }
    GeneralHelpers::EnableObject(m_dimmer.Get(), false);
    const engine::Ref<FacebookManager> account = FacebookManager::Instance();
    // With no account object, the profile alone is waited for.
    while (!PlayerManager::CurrentProfile() || (account && !account->IsInitialised()))
        co_yield engine::NextFrame();
    BootMetrics::Instance().StopTimer(EBootMetricTimer::PreButtons);
    if (account && account->IsLoggedIn()) {
        LoadGame(); // there is nothing to choose
        co_return;
    }
    m_onButtonsShown.Raise();
    GeneralHelpers::Enable(m_buttonsContainer.Get(), true);
}

void SplashScreenController::LoadGame() {
    // A button, the login message and FadeTo can all lead here; the first call wins and the others
    // do nothing.
    if (std::exchange(m_isLoading, true))
        return;
    // If the login message led here, the listener is removed while that message is still being
    // delivered.
    InstantMessageSystem::RemoveListener(FacebookManager::LOGIN_TO_FACEBOOK,
                                         Bind<&SplashScreenController::OnLoginCallback>(this));
    if (m_buttonsContainer)
        for (engine::Button* const button : m_buttonsContainer->GetComponentsInChildren<engine::Button>(true)) {
            button->SetTransition(engine::Control::Transition::None); // they stop working without a sign of it
            button->SetInteractable(false);
        }
    if (m_interaction)
        m_interaction->SendInteraction();
    AgreeToTerms(Bind<&SplashScreenController::OpenDiary>(this));
}

void SplashScreenController::AgreeToTerms(const engine::Delegate<>& callback) {
    // Calls back at once if the terms are already agreed to or no popup is assigned. Otherwise the
    // popup gets the callback, and the start-up rests until it is called.
    if (TermsAndConditions::HasAgreedToTermsAndConditions() || !m_termsPopup)
        callback();
    else
        m_termsPopup->AgreeToTerms(callback);
}

void SplashScreenController::OpenDiary() {
    GeneralHelpers::Enable(m_buttonsContainer.Get(), false); // they don't turn with the cover; the bar takes their place
    if (m_diary)
        m_diary->StartLoading(Bind<&SplashScreenController::StartBoot>(this));
    else
        StartBoot();
}

void SplashScreenController::StartBoot() {
    GeneralHelpers::Enable(m_loadingInfo.Get(), true);
    // Enabling the object is what sets the boot script going, so whatever it should know must be
    // set before this.
    GeneralHelpers::Enable(m_bootScript.Get(), true);
}

void SplashScreenController::LoginFacebook() {
    // The terms come before the login too. LoadGame asks for them again afterwards and passes
    // straight through once the agreement is known.
    AgreeToTerms(Bind<&SplashScreenController::Login>(this));
}

void SplashScreenController::Login() {
    if (FacebookManager* const account = FacebookManager::Instance())
        account->LoginFacebook();
}

bool SplashScreenController::OnLoginCallback() {
    // Set before LoadGame, which can run right through to StartBoot within the same call if the
    // terms are agreed to and there is no diary.
    if (BootScript* const boot = m_bootScript ? m_bootScript->GetComponent<BootScript>() : nullptr)
        boot->ManualFacebookLogin = true;
    LoadGame();
    return true;
}

} // namespace game
