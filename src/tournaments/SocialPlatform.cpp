/*
 * Stands in for a social network with a flag in the preferences and the name of the system's
 * account. GetUser gives nobody while the flag is 0; LogIn sets it and lets GetUser build the
 * user.
 */
#include "tournaments/SocialPlatform.h"

#include "engine/data/Preferences.h"

#include <pwd.h>
#include <unistd.h>

namespace game {

namespace {
constexpr std::string_view kIsLoggedIn = "SocialLogin";
}

std::optional<SocialUser> SocialPlatform::GetUser() {
    if (engine::Preferences::GetInt(kIsLoggedIn) == 0)
        return {};
    // Null when the system has no entry for this user; then the name is "player" and the id
    // "desk-player".
    const passwd* const user = getpwuid(getuid());
    const std::string name = user ? user->pw_name : "player";
    return SocialUser{"desk-" + name, name, "desk"};
}

std::optional<SocialUser> SocialPlatform::LogIn() {
    engine::Preferences::SetInt(kIsLoggedIn, 1);
    engine::Preferences::Save();
    return GetUser();
}

void SocialPlatform::LogOut() {
    engine::Preferences::SetInt(kIsLoggedIn, 0);
    engine::Preferences::Save();
}

} // namespace game
