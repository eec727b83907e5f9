// Plays the service at a developer's machine: the one who sits there has an account, and the friends of
// content/data/StandInAccounts.json.
#pragma once
#include "engine/core/Describe.h"
#include "services/friends/SocialPlatform.h"

namespace game {

struct StandInAccounts {
    struct Account {
        static void Describe(engine::Describer<Account>& type);

        std::string id;
        std::string name;
        std::string picture; // an address, or what follows the backend's
    };
    static void Describe(engine::Describer<StandInAccounts>& type);

    std::vector<Account> m_friends;
};

class StandInSocialPlatform final : public SocialPlatform {
public:
    bool IsLoggedIn() override;
    engine::Routine LogIn(std::vector<std::string> permissions, std::shared_ptr<Answer> answer) override;
    void LogOut() override;
    std::string GetAccessToken() override { return IsLoggedIn() ? "desk" : ""; }
    engine::Routine Request(std::string path, std::shared_ptr<Answer> answer) override;
};

} // namespace game
