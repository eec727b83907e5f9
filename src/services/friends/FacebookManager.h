// The player's account at a social network: with it the game is found again on a new phone, and friends are on the tables.
#pragma once
#include "engine/core/Component.h"
#include "engine/display/Sprite.h"
#include "framework/Singleton.h"
#include "services/friends/SocialPlatform.h"

#include <memory>
#include <optional>

namespace game {

struct FacebookFriend {
    std::string ID;
    std::string Name;
    engine::Asset<engine::Sprite> ProfilePicture; // none until it has arrived
};

class FacebookManager final : public Singleton<FacebookManager> {
public:
    // Sent without parameters.
    static constexpr std::string_view LOGIN_TO_FACEBOOK = "LOGIN_FROM_FACEBOOK";
    static constexpr std::string_view LOGIN_FAILED = "LOGIN_FAILED"; // not when the player changes his mind
    static constexpr std::string_view LOGOUT_FROM_FACEBOOK = "LOGOUT_FROM_FACEBOOK";
    static constexpr std::string_view FACEBOOK_FRIENDS_ACQUIRED = "FACEBOOK_FRIENDS_AQUIRED"; // spelled so in scene data

    enum class FacebookStatus { SignedIn, SignedOut };
    using Friends = std::vector<std::shared_ptr<FacebookFriend>>;

    static void Describe(engine::Describer<FacebookManager>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    // Whether it is known if an earlier login still holds.
    bool IsInitialised() const { return m_isInitialised; }
    bool IsLoggedIn() const { return m_isLoggedIn; }
    // Both stay after a logout; empty until a login and the network's answer to who it is.
    const std::string& UserName() const { return m_userName; }
    const std::string& UserId() const { return m_userId; }
    std::string AccessToken() const { return SocialPlatform::Get().GetAccessToken(); }
    // As they were last read; none before that.
    const std::optional<Friends>& GetFriends() const { return m_friends; }
    // The friend with that id, or none.
    const FacebookFriend* FindFriend(std::string_view id) const;

    void LoginFacebook();
    void LogoutFacebook();
    // As far as the last answer tells; it also asks anew.
    bool CheckForPermission(std::string_view permission);

private:
    void PauseGame(bool isHidden);
    engine::Routine Initialise();
    engine::Routine LogIn();
    engine::Routine DownloadUserData();
    engine::Routine LearnWhoThePlayerIs();
    engine::Routine DownloadFriends();
    engine::Routine DownloadPermissions();
    engine::Routine WaitForPermission();
    void BeginDownloads();
    void UseFriends(const std::string& text);

    std::string m_userName;
    std::string m_userId;
    std::string m_permissions; // JSON
    std::optional<Friends> m_friends;
    bool m_isInitialised = false;
    bool m_isLoggedIn = false;
    engine::RoutineHandle m_login;
    engine::RoutineHandle m_permissionWatch; // after friends could not be read
    static constexpr double kFirstPause = 0.5;
    double m_pause = kFirstPause; // seconds until its next look; each is longer than the one before
};

// The button in the settings that logs in and out.
class InGameFacebookManager final : public engine::Component {
public:
    static void Describe(engine::Describer<InGameFacebookManager>& type);
    void WhenCreated() override;
    void WhenEnabled() override { ShowState(); }
    void WhenDestroyed() override;
    void Toggle();

private:
    bool ShowState();

    engine::Ref<engine::SceneObject> m_facebookLogo; // while logged out
    engine::Ref<engine::SceneObject> m_text;         // while logged in
};

} // namespace game

template <>
struct engine::EnumerationNames<game::FacebookManager::FacebookStatus> {
    static constexpr EnumerationValue values[] = {{"SignedIn", 0}, {"SignedOut", 1}};
};
