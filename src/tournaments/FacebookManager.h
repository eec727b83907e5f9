// The player's account at a social network: with it the game is found again on a new phone.
#pragma once
#include "framework/Singleton.h"
#include "tournaments/SocialPlatform.h"

namespace game {

class FacebookManager final : public Singleton<FacebookManager> {
public:
    // Sent without parameters.
    static constexpr std::string_view LOGIN_TO_FACEBOOK = "LOGIN_FROM_FACEBOOK";
    static constexpr std::string_view LOGOUT_FROM_FACEBOOK = "LOGOUT_FROM_FACEBOOK";

    static void Describe(engine::Describer<FacebookManager>& type);
    void WhenCreated() override;

    bool IsLoggedIn() const { return m_isLoggedIn; }
    // Both stay after a logout; empty until there was a login.
    const std::string& UserName() const { return m_user.firstName; }
    const std::string& UserId() const { return m_user.id; }
    const std::string& AccessToken() const { return m_user.token; }

    void LoginFacebook();
    void LogoutFacebook();

private:
    SocialUser m_user;
    bool m_isLoggedIn = false;
};

// The button in the settings that logs in and out.
class InGameFacebookManager final : public engine::Component {
public:
    static void Describe(engine::Describer<InGameFacebookManager>& type);
    void WhenStarted() override;
    void WhenEnabled() override { ShowState(); }
    void Toggle();

private:
    bool ShowState();

    engine::Ref<engine::SceneObject> m_facebookLogo; // while logged out
    engine::Ref<engine::SceneObject> m_text;         // while logged in
};

} // namespace game
