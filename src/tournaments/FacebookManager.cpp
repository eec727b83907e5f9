/*
 * Holds who is logged in at the social network, and drives the button that changes it.
 * FacebookManager takes the state from SocialPlatform when it is created, changes it on login and
 * logout, and then sends a message. InGameFacebookManager keeps no state of its own: on each of
 * these messages it asks the manager again and switches its two objects.
 */
#include "tournaments/FacebookManager.h"

#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "services/AnalyticsManager.h"

namespace game {

namespace {

void Report(const char* action, const char* status) {
    AnalyticsManager::SendEvent(AnalyticEvent("facebookLogin").Add("action", action).Add("status", status));
}

} // namespace

void FacebookManager::Describe(engine::Describer<FacebookManager>& type) {
    type.Base<engine::Component>()
        .Action("LoginFacebook", &FacebookManager::LoginFacebook)
        .Action("LogoutFacebook", &FacebookManager::LogoutFacebook);
}

void FacebookManager::WhenCreated() {
    const std::optional<SocialUser> user = SocialPlatform::Get().GetUser();
    // An earlier login is taken over silently: no message and no report, since nothing has changed
    // for the player.
    m_isLoggedIn = user.has_value();
    m_user = user.value_or(SocialUser());
}

void FacebookManager::LoginFacebook() {
    const std::optional<SocialUser> user = SocialPlatform::Get().LogIn();
    Report("SignedIn", user ? "SignedIn" : "SignedOut");
    // A login that was called off is reported, but leaves the state as it was and sends no
    // message.
    if (!user)
        return;
    m_isLoggedIn = true;
    m_user = *user;
    // Comes after both fields are set, because a listener such as ShowState reads them back from
    // the manager.
    InstantMessageSystem::SendMessage(LOGIN_TO_FACEBOOK);
}

void FacebookManager::LogoutFacebook() {
    SocialPlatform::Get().LogOut();
    m_isLoggedIn = false;
    InstantMessageSystem::SendMessage(LOGOUT_FROM_FACEBOOK);
    Report("SignedOut", "SignedOut");
}

void InGameFacebookManager::Describe(engine::Describer<InGameFacebookManager>& type) {
    type.Base<engine::Component>()
        .Field<&InGameFacebookManager::m_facebookLogo>("m_facebookLogo")
        .Field<&InGameFacebookManager::m_text>("m_text")
        .Action("Toggle", &InGameFacebookManager::Toggle);
}

void InGameFacebookManager::WhenStarted() {
    for (const std::string_view message : {FacebookManager::LOGIN_TO_FACEBOOK, FacebookManager::LOGOUT_FROM_FACEBOOK})
        InstantMessageSystem::AddListener(message, engine::Bind<&InGameFacebookManager::ShowState>(this));
    // The messages tell of changes alone, so the state at the start has to be fetched once.
    ShowState();
}

bool InGameFacebookManager::ShowState() {
    const FacebookManager* const manager = FacebookManager::Instance();
    // Without a manager the player counts as logged out, and the logo is shown.
    const bool isLoggedIn = manager && manager->IsLoggedIn();
    GeneralHelpers::Enable(m_facebookLogo.Get(), !isLoggedIn);
    GeneralHelpers::Enable(m_text.Get(), isLoggedIn);
    return true;
}

void InGameFacebookManager::Toggle() {
    FacebookManager* const manager = FacebookManager::Instance();
    if (!manager)
        return;
    if (manager->IsLoggedIn())
        manager->LogoutFacebook();
    else
        manager->LoginFacebook();
}

} // namespace game
