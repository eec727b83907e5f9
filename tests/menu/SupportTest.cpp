/*
 * Puts a recording support service beside the real controller and checks what the controller tells
 * it and how it shows unread messages. Calls to the service end up in a list of players and a copy
 * of the metadata, while message counts travel the other way, as an event that switches a mark.
 * The profile needs its name and id before the scene is loaded, because the controller works with
 * the current player.
 */
#include "menu/MenuTypes.h"
#include "menu/SupportController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"

namespace {

class TestSupport final : public game::SupportSdk {
public:
    // Names the base class, so that the controller can find this component when it looks for a
    // SupportSdk.
    static void Describe(engine::Describer<TestSupport>& type) { type.Base<SupportSdk>(); }
    void LogIn(const std::string& id, const std::string& name) override { players.push_back(name + " " + id); }
    // An empty entry stands for a logout, which keeps logins and logouts in one list in their
    // order.
    void LogOut() override { players.emplace_back(); }
    void ShowFAQ(const engine::Json& metadata) override { about = metadata; }
    void ShowConversation(const engine::Json& metadata) override { about = metadata; }
    // Answers within the call. The test raises no count of its own before its first look at the
    // mark, so the 3 from here is what lights it.
    void RequestUnreadMessageCount() override { MessageCount.Raise(unread); }

    std::string unread = "3";
    std::vector<std::string> players;
    engine::Json about;
};

class SupportTest : public test::PlayerFolder {};

TEST_F(SupportTest, KnowsThePlayerAndMarksWhatWasAnswered) {
    game::RegisterMenuTypes();
    // Has to precede the scene text, which names the type.
    engine::RegisterTypes<TestSupport>();
    while (!game::PlayerManager::CurrentProfile())
        RunFrames();
    game::PlayerProfile& player = *game::PlayerManager::CurrentProfile();
    player.Name = "Ada";
    player.OstrelID = "ABC";
    test::LoadSceneText(R"([{"name": "Support", "TestSupport": {}, "SupportController": {"m_settingsNotification": "Mark"},
                             "children": [{"name": "Mark", "active": false}]}])");
    RunFrames();
    auto& sdk = *engine::FindComponentOfType<TestSupport>();
    auto& controller = *engine::FindComponentOfType<game::SupportController>();
    const engine::SceneObject& mark = *engine::FindObjectByName("Support")->FindChild("Mark");
    EXPECT_TRUE(mark.IsActiveSelf());
    controller.LogIn();
    EXPECT_EQ(sdk.players, std::vector<std::string>{"Ada ABC"});
    for (const char* count : {"0", "-1", "many", ""}) {
        // Lights the mark before each case, otherwise it would still be off from the last one and
        // prove nothing. Zero, negative numbers, words and an empty text all have to switch it
        // off.
        sdk.MessageCount.Raise("1");
        EXPECT_TRUE(mark.IsActiveSelf());
        sdk.MessageCount.Raise(count);
        EXPECT_FALSE(mark.IsActiveSelf()) << count;
    }
    controller.ShowFAQ();
    EXPECT_EQ(sdk.about["customMetadata"]["Lives Count"].GetInteger(), player.GetLives());

    const auto other = std::make_shared<game::PlayerProfile>();
    other->OstrelID = "DEF";
    // Another save becomes the current player. The list must gain a logout and then a login, and
    // as the new profile has no name its entry is a blank and the id, " DEF".
    game::PlayerManager::Instance()->OnCloudLoadingComplete(game::ECloudSyncResult::Success_Loaded, other);
    EXPECT_EQ(sdk.players, (std::vector<std::string>{"Ada ABC", "", " DEF"})) << "letters would name the player before";
}

} // namespace
