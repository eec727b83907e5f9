// The login of another service: who the player is there, and which friends play too.
#pragma once
#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "framework/Service.h"

#include <memory>
#include <string>
#include <vector>

namespace game {

// By itself nobody can log in. Phones bring the service's own.
class SocialPlatform : public Service<SocialPlatform> {
public:
    struct Answer {
        std::string error; // empty when all went well
        std::string text;  // JSON
    };

    // The service covers the screen with its own, and leaves again.
    static inline engine::Event<bool> GameHidden;

    // Prepares the service. Afterwards an earlier login may still hold.
    virtual engine::Routine Initialise() { co_return; }
    virtual bool IsLoggedIn() { return false; }
    // Without an error the player may still have changed his mind.
    virtual engine::Routine LogIn(std::vector<std::string> /*permissions*/, std::shared_ptr<Answer> answer) {
        answer->error = "there is no such service here";
        co_return;
    }
    virtual void LogOut() {}
    // Proves to the backend who the player is; a secret.
    virtual std::string GetAccessToken() { return {}; }
    // Asks for something by its path, such as "/me/permissions".
    virtual engine::Routine Request(std::string /*path*/, std::shared_ptr<Answer> answer) {
        answer->error = "there is no such service here";
        co_return;
    }
};

} // namespace game
