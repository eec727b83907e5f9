// What a player sees who signs in, or chooses another save, while the backend hangs.
#include "backend/TestBackend.h"
#include "boot/GameTypes.h"
#include "engine/canvas/Button.h"
#include "engine/data/SceneLoading.h"
#include "engine/text/Text.h"
#include "menu/CloudSyncApplier.h"
#include "menu/CloudSyncApplierPopup.h"
#include "ui/PopupManager.h"

namespace {

using game::CloudSyncApplier;

// A menu that does nothing but this.
struct Menu final : game::BackendServices {
    std::optional<game::ExternalIDStructure> GetSocialAccount() override { return account; }
    bool ShowCloudSyncResult(const std::shared_ptr<game::CloudSyncOutcome>& result) override {
        return CloudSyncApplier::CloudSyncComplete(result);
    }
    void KeepForMenu(const std::shared_ptr<game::CloudSyncOutcome>& result) override { CloudSyncApplier::KeepForMenu(result); }
    bool IsChoiceAwaited() override { return CloudSyncApplier::Instance()->IsAwaited(); }
    // Any menu object still alive goes at once, before the new one is made, so two appliers never
    // stand side by side when a test opens the menu a second time.
    void OpenMenu() override {
        if (object)
            engine::DestroyNow(object.Get());
        object = &engine::SceneObject::Create("menu");
        object->AddComponent<CloudSyncApplier>();
    }

    // Empty means that nobody is signed in. Tests set and reset it directly, and whatever asks
    // GetSocialAccount sees the change on its next call.
    std::optional<game::ExternalIDStructure> account;
    engine::Ref<engine::SceneObject> object;
};

class AnotherSaveTest : public test::Backend {
protected:
    AnotherSaveTest() {
        failOnErrors = false; // the saves have no pictures
        game::RegisterGameTypes();
        game::BackendServices::Set(&menu);
    }
    // Who has won a level: the save of somebody who hasn't is no choice.
    void MeetPlayer(const std::string& name) {
        TakeNewPhone();
        StartGame();
        Profile().Name = name;
        manager->InitialiseAnalytics();
        game::Transaction level(game::TransactionType::Match3CompleteReward, game::TransactionEnvironment::Match3Reward);
        level.levelScore.emplace().Level = "1";
        EXPECT_TRUE(Profile().Inventory.ApplyTransaction(level));
        // The save has to reach the backend here, while the line still answers. Callers let the
        // line hang only after this.
        EXPECT_EQ(Sync(), game::ECloudSyncResult::Success_Saved);
    }
    void OpenMenu() {
        engine::LoadScene("Interface");
        RunFrames(3);
        menu.OpenMenu();
        RunFrames();
    }
    // Needs OpenMenu first, because that creates the applier which is fetched here. The account is
    // set before the sync starts, so that the sync can find it.
    void SignIn() {
        menu.account = {game::EExternalIDType::FACEBOOK, "42", "proof"};
        CloudSyncApplier::Instance()->StartCloudSync();
    }
    // Of the popup on top.
    static std::string GetTitle() {
        const game::Popup* const popup = game::PopupManager::GetActivePopup();
        // The first text found in the popup counts as its title. Without a popup or a text the
        // result is empty, which the tests read as "nothing is open".
        const engine::Text* const title = popup ? popup->GetObject().GetComponentInChildren<engine::Text>() : nullptr;
        return title ? std::string(title->GetText()) : "";
    }
    // From now on, whatever else hides behind the notice.
    void ExpectPatience(const std::string& notice, const std::string& offer) {
        const double start = engine::Clock::GetRealTime();
        RunFrames();
        EXPECT_EQ(GetTitle(), notice);
        // The limit on frames ends the loop even if the notice never goes. The next check then
        // fails instead of the test running forever.
        for (int frame = 0; frame < 2000 && GetTitle() == notice; ++frame)
            RunFrames();
        EXPECT_EQ(GetTitle(), offer);
        // Measured on the engine's clock from before the first frame: the notice may give way
        // after 14 to 16 seconds.
        EXPECT_NEAR(engine::Clock::GetRealTime() - start, 15, 1);
        // Callers let the line go on right after this, so it waits until something really hangs
        // there.
        RunUntil([&] { return line.IsHanging(); });
    }

    Menu menu;
};

TEST_F(AnotherSaveTest, WhoSignsInCanTryAgainSoon) {
    MeetPlayer("Ada");
    OpenMenu();
    line.Hang("/login");
    SignIn();
    ExpectPatience("<CLOUD_SYNC_TITLE>", "<CLOUD_SYNC_FAILED_TITLE>");
    line.GoOn();
    // Nobody clicks here: the offer to try again has to vanish by itself once the held login gets
    // through.
    RunUntil([] { return GetTitle().empty(); }); // there is nothing left to try
}

TEST_F(AnotherSaveTest, WhoHasChosenAnotherSaveCanTryAgainSoon) {
    MeetPlayer("Old");
    const std::string old = Profile().OstrelID;
    menu.account = {game::EExternalIDType::FACEBOOK, "42", "proof"};
    // The second sync, now with the account, ties Old's save to it. Young later signs in with the
    // same account and so meets a choice between two saves.
    EXPECT_EQ(Sync(), game::ECloudSyncResult::Success_Saved);
    // Young's first sync in MeetPlayer must run without the account, or the two saves would meet
    // too early. The end of each round resets it for the same reason.
    menu.account.reset();
    for (const bool isPatient : {true, false}) {
        SCOPED_TRACE(isPatient);
        MeetPlayer("Young");
        const std::string young = Profile().OstrelID;
        OpenMenu();
        SignIn();
        const auto findChoice = [] { return dynamic_cast<game::CloudSyncApplierPopup*>(game::PopupManager::GetActivePopup()); };
        RunUntil([&] { return findChoice(); });
        // Not earlier, since the sign-in that brings up the choice needs the login to answer.
        line.Hang("/login");
        // The second option is the other save: the patient round ends with Old's id after this
        // click.
        findChoice()->GetOptions()[1]->GetObject().FindChild("Choose")->GetComponent<engine::Button>()->Click();
        ExpectPatience("<CLOUD_SYNC_APPLY_CHANGES_TITLE>", "<CLOUD_LOAD_FAILED_TITLE>");
        if (!isPatient)
            game::PopupManager::GetActivePopup()->Close();
        line.GoOn();
        RunUntil([&] { return !manager->IsCloudLoadingOrSaving(); });
        RunSeconds(1);
        // Whoever leaves the offer open gets the chosen save when the late answer comes. Whoever
        // has closed it keeps the present one, although the same answer still arrives.
        EXPECT_EQ(Profile().OstrelID, isPatient ? old : young);
        EXPECT_EQ(GetTitle(), "");
        menu.account.reset();
    }
}

} // namespace
