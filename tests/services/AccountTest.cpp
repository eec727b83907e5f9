// The player's account at a network that answers as it likes.
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AnalyticsManager.h"
#include "services/friends/FacebookManager.h"
#include "services/friends/FriendManager.h"
#include "support/PlayerFolder.h"

#include <gmock/gmock.h>

namespace {

using game::FacebookManager;

// A network in memory whose answers follow its fields. They are read at the moment of each answer,
// so a test may change them between frames.
class Network final : public game::SocialPlatform {
public:
    bool IsLoggedIn() override { return isIn; }
    // Answers without waiting a frame. A player who changes his mind yields no error and still
    // isn't logged in, so a caller can't take an empty error for success and has to ask
    // IsLoggedIn.
    engine::Routine LogIn(std::vector<std::string> /*permissions*/, std::shared_ptr<Answer> answer) override {
        isIn = loginError.empty() && !changesHisMind;
        answer->error = loginError;
        answer->text = "{}";
        co_return;
    }
    void LogOut() override { isIn = false; }
    engine::Routine Request(std::string path, std::shared_ptr<Answer> answer) override {
        // The answer comes a frame later and uses the fields as they are then, not as they were
        // when the question was asked.
        co_yield engine::NextFrame();
        if (path.starts_with("/me/friends")) {
            ++questions;
            answer->text = friends;
            // The list is filled in even when it is refused, so the error has to be looked at
            // before the text.
            answer->error = isAllowed ? "" : "not allowed";
        } else if (path.starts_with("/me/permissions")) {
            ++looks;
            answer->text = R"({"data": [{"permission": "user_friends", "status": ")" +
                           std::string(isAllowed ? "granted" : "declined") + R"("}]})";
        } else if (isBroken) {
            answer->error = "the line broke";
        } else {
            answer->text = R"({"first_name": "Ada", "id": "7"})";
        }
    }

    bool isIn = false;
    bool changesHisMind = false;
    bool isAllowed = true;
    bool isBroken = false; // when asked who the player is
    std::string loginError;
    // The second friend has no id and still counts: the login test expects two friends.
    std::string friends =
        R"({"data": [{"id": "8", "name": "Leo"}, {"name": "Nobody", "picture": {"data": {"url": "file:///etc/passwd"}}}]})";
    int questions = 0; // for friends
    int looks = 0;     // whether they are allowed
};

class Reports final : public game::AnalyticsManager {
public:
    static void Describe(engine::Describer<Reports>& type) { type.Base<AnalyticsManager>(); }
    std::vector<std::string> sent;

private:
    // Keeps the parameters as JSON text, so that tests can compare whole reports in the order they
    // were sent.
    void Record(const game::AnalyticEvent& event) override { sent.push_back(event.parameters.Write()); }
};

class Account : public test::PlayerFolder {
protected:
    // The network is in place before a test calls Start, and the reports before the first login.
    Account() {
        game::SocialPlatform::Set(&network);
        reports = &engine::SceneObject::Create("Reports").AddComponent<Reports>();
    }
    ~Account() override {
        // The objects go while the network can still be reached; just then is it taken away. The
        // other way round, something that is being destroyed could look for a network that is
        // gone.
        engine::DestroyEverything();
        game::SocialPlatform::Set(nullptr);
    }
    static FacebookManager& Start() { return *FacebookManager::Instance(); }

    Network network;
    Reports* reports;
};

// Three logins and a logout, each with one report. The change of mind and the error both end as
// SignedOut and differ in the debugLog: the answer's text in one case, the error in the other.
TEST_F(Account, IsOutUntilTheNetworkSaysOtherwise) {
    FacebookManager& account = Start();
    network.changesHisMind = true;
    account.LoginFacebook();
    RunFrames(5);
    network.changesHisMind = false;
    network.loginError = "broken";
    account.LoginFacebook();
    RunFrames(5);
    EXPECT_FALSE(account.IsLoggedIn());
    EXPECT_FALSE(account.GetFriends());
    network.loginError.clear();
    account.LoginFacebook();
    RunFrames(5);
    EXPECT_TRUE(account.IsLoggedIn());
    EXPECT_EQ(account.UserName(), "Ada");
    ASSERT_TRUE(account.GetFriends() && account.GetFriends()->size() == 2);
    EXPECT_EQ(account.FindFriend("8")->Name, "Leo");
    account.LogoutFacebook();
    EXPECT_FALSE(account.IsLoggedIn());
    // Logging out doesn't forget who the player was.
    EXPECT_EQ(account.UserId(), "7");
    EXPECT_THAT(reports->sent, testing::ElementsAre(R"({"action":"SignedIn","status":"SignedOut","debugLog":"{}"})",
                                                    R"({"action":"SignedIn","status":"SignedOut","debugLog":"broken"})",
                                                    R"({"action":"SignedIn","status":"SignedIn"})",
                                                    R"({"action":"SignedOut","status":"SignedOut"})"));
}

// Else "Try again" would never help.
TEST_F(Account, IsAskedWhoseItIsUntilThereIsAnAnswer) {
    // The question can start in two ways, from a login that still holds at the start and from a
    // new one. Both have to recover.
    for (const bool isInFromBefore : {true, false}) {
        network.isIn = isInFromBefore;
        network.isBroken = true;
        FacebookManager& account = Start();
        RunFrames(5);
        if (!isInFromBefore)
            account.LoginFacebook();
        RunSeconds(60);
        // A login counts even while nobody knows whose it is; the id stays empty for the whole
        // minute of failures.
        EXPECT_TRUE(account.IsLoggedIn());
        EXPECT_EQ(account.UserId(), "");
        network.isBroken = false;
        // After a minute of failures the next attempt still has to come within four seconds, so
        // the pause between attempts must not grow beyond that.
        RunSeconds(4);
        EXPECT_EQ(account.UserId(), "7");
        engine::DestroyEverything();
    }
}

TEST_F(Account, SeesFriendsAsSoonAsItMayAndAsksEverMoreSeldom) {
    network.isIn = true;
    network.isAllowed = false;
    const FacebookManager& account = Start();
    RunSeconds(600);
    EXPECT_TRUE(account.IsLoggedIn());
    EXPECT_FALSE(account.GetFriends());
    // After the refusal the friends aren't asked for again; the account looks at the permission
    // instead. At most 20 looks in 600 seconds means one in 30 seconds on average, or fewer.
    EXPECT_EQ(network.questions, 1);
    EXPECT_LE(network.looks, 20);
    network.isAllowed = true;
    // Long enough for the next look, however long the pause has grown by now. That look finds the
    // permission, and the second question for friends follows.
    RunSeconds(130);
    EXPECT_TRUE(account.GetFriends());
    EXPECT_EQ(network.questions, 2);
}

TEST_F(Account, KeepsTheFriendsOfTheLastTimeUntilTheNetworkAnswers) {
    network.isIn = true;
    network.isAllowed = false;
    game::PlayerManager& players = *game::PlayerManager::Instance();
    RunFrames(); // begins to load the player
    // Waits for the loading that the frame before began; the profile is there after one more
    // frame.
    players.GetDataSaver().FinishSaves();
    RunFrames();
    game::PlayerProfile& player = *players.GetPlayerProfile();
    player.OstrelID = player.OstrelPublicKey = "ada";
    player.FriendCache.m_cache["leo"] = std::make_shared<game::FriendCache::CachedFriend>();
    players.OnCloudLoadingComplete(game::ECloudSyncResult::Success_Saved, nullptr);
    Start();
    RunFrames();
    const auto& friends = engine::SceneObject::Create("Friends").AddComponent<game::FriendManager>();
    RunSeconds(5);
    // A refused question isn't an empty list of friends, so the cached friend must survive it.
    EXPECT_EQ(player.FriendCache.m_cache.size(), 1u);

    network.isAllowed = true; // but the backend has no answer
    // Up to 1000 frames of 0.1 seconds, 100 seconds of game time, for the manager to notice the
    // permission and begin.
    for (int i = 0; i < 1000 && !friends.IsBusy(); ++i)
        RunFrames(1, 0.1);
    EXPECT_TRUE(friends.IsBusy());
    // Frames of no length let the request finish while the game's clock stands still.
    for (test::Patience patience; patience && friends.IsBusy();)
        RunFrames(1, 0); // the next question comes after a pause
    EXPECT_FALSE(friends.IsBusy()) << "a table would wait for all of them";
    EXPECT_EQ(player.FriendCache.m_cache.size(), 1u);
}

} // namespace
