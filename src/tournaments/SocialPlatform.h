// The login of another service: who the player is there, and who of the friends plays too.
#pragma once
#include "framework/Service.h"

#include <optional>
#include <string>

namespace game {

struct SocialUser {
    std::string id;
    std::string firstName;
    std::string token; // proves to the backend who the player is; a secret
};

// By itself it knows the one who sits at this machine. Phones bring their own.
class SocialPlatform : public Service<SocialPlatform> {
public:
    // From an earlier login, or none.
    virtual std::optional<SocialUser> GetUser();
    // None when the player changes their mind.
    virtual std::optional<SocialUser> LogIn();
    virtual void LogOut();
};

} // namespace game
