/*
 * Plays the menu's side of a cloud sync and reads the outcome from the popups on top. An outcome
 * reaches the applier in two ways: kept before a menu exists and picked up when one opens, or
 * handed over while one is there. The fixture loads the interface and a profile first, and its
 * helpers open the menu, offer saves and press a choice. Waits for workers are bounded loops that
 * run frames and yield, since game time alone doesn't finish another thread's work.
 */
#include "menu/CloudSyncApplier.h"

#include "backend/BackendServices.h"
#include "backend/BrixoOstrelCloudSave.h"
#include "engine/EngineTypes.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/InputScript.h"
#include "engine/canvas/ScrollView.h"
#include "engine/data/SceneLoading.h"
#include "engine/text/Text.h"
#include "framework/InstantMessageSystem.h"
#include "menu/CloudSyncApplierPopup.h"
#include "menu/MenuTypes.h"
#include "player/DiaryServices.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/ServiceTypes.h"
#include "services/friends/FacebookManager.h"
#include "shop/ShopTypes.h"
#include "support/PlayerFolder.h"
#include "ui/PopupManager.h"
#include "ui/UiTypes.h"

#include <algorithm>
#include <gmock/gmock.h>
#include <thread>

using game::CloudSyncApplier;
using testing::ElementsAre;

namespace {

// The menu's part in it, without a server.
class CloudSync : public test::PlayerFolder {
protected:
    CloudSync() {
        engine::RegisterEngineTypes();
        game::RegisterServiceTypes();
        game::RegisterUiTypes();
        game::RegisterMenuTypes();
        game::RegisterShopTypes();
        engine::LoadScene("Interface");
        game::PlayerManager::Instance();
        // Patience bounds the wait, so a profile that never comes fails a test instead of hanging
        // the run.
        for (test::Patience patience; patience && !game::PlayerManager::CurrentProfile();)
            RunFrames(1, 0.0001);
    }
    // Runs three frames so that the component has started and shown what was kept for it. A test
    // that needs the moment before that has to create the component itself.
    CloudSyncApplier& OpenMenu() {
        auto& applier = engine::SceneObject::Create("menu").AddComponent<CloudSyncApplier>();
        RunFrames(3);
        return applier;
    }
    // Opens a menu that offers two other saves, which can't be had. The worker that looks for their pictures has said so.
    game::CloudSyncApplierPopup* OfferSaves() {
        const auto result = std::make_shared<game::CloudSyncOutcome>();
        result->m_result = game::ECloudSyncResult::Success_Loaded;
        result->m_loadedProfile = std::make_shared<game::PlayerProfile>();
        // The first of the two stays nameless and only the second gets a name and an id, so that a
        // test can tell them apart by their place.
        result->m_otherProfiles.resize(2);
        result->m_otherProfiles[1].Profile.PlayerName = "Ines";
        result->m_otherProfiles[1].Profile.m_ostrelUserId = "ines";
        for (auto& other : result->m_otherProfiles)
            other.Profile.PlayerProfileData = "AAAA"; // no save at all: there is no picture of it
        // Has to come before the menu opens, which is when a kept outcome is picked up.
        CloudSyncApplier::KeepForMenu(result);
        OpenMenu();
        ptrdiff_t damaged = 0;
        // Each of the two saves gives one error line, perhaps in different frames, so the counts
        // are summed over the frames until they reach 2.
        for (test::Patience patience; patience && damaged < 2; std::this_thread::yield()) {
            RunFrames();
            damaged += std::ranges::count_if(TakeLog(), [](const std::string& line) { return line.starts_with("error: "); });
        }
        EXPECT_EQ(damaged, 2);
        // Null if another kind of popup is on top or none at all, so callers assert it before they
        // use it.
        return dynamic_cast<game::CloudSyncApplierPopup*>(game::PopupManager::Instance()->GetPopup(0));
    }
    static void Choose(const game::CloudSyncApplierPopup& popup, size_t option) {
        popup.GetOptions()[option]->GetObject().FindChild("Choose")->GetComponent<engine::Button>()->Click();
    }
    // The words of the popup on top.
    static std::string GetTitle() {
        // Without a popup or a text in it the title is empty, so a comparison fails with a
        // readable message instead of a crash.
        const game::Popup* const popup = game::PopupManager::Instance()->GetPopup(0);
        const engine::Text* const title = popup ? popup->GetObject().GetComponentInChildren<engine::Text>() : nullptr;
        return title ? std::string(title->GetText()) : "";
    }
};

TEST_F(CloudSync, AnAccountThatDoesNotAnswerCanBeTriedAgain) {
    CloudSyncApplier& applier = OpenMenu();
    applier.StartCloudSync();
    RunFrames(3);
    EXPECT_EQ(GetTitle(), "<CLOUD_SYNC_TITLE>");
    // The notice still stands after 4.8 seconds and has given way after 4.8 + 1.5 = 6.3, so the
    // limit for an answer lies between the two.
    RunSeconds(4.8);
    EXPECT_EQ(GetTitle(), "<CLOUD_SYNC_TITLE>");
    RunSeconds(1.5);
    EXPECT_EQ(GetTitle(), "<CLOUD_SYNC_FAILED_TITLE>");
}

TEST_F(CloudSync, TheEndOfAnEarlierUploadLeavesTheNotice) {
    CloudSyncApplier& applier = OpenMenu();
    const auto upload = std::make_shared<game::CloudSyncOutcome>();
    upload->m_result = game::ECloudSyncResult::Success_Saved;
    // The start is noted a frame before the new sync begins. That makes the upload the older of
    // the two, and its end is turned down with false instead of closing the notice of the sync
    // that still runs.
    upload->m_startTime = engine::Clock::GetRealTime();
    RunFrames();
    applier.StartCloudSync();
    EXPECT_FALSE(CloudSyncApplier::CloudSyncComplete(upload));
    RunFrames(3);
    EXPECT_EQ(GetTitle(), "<CLOUD_SYNC_TITLE>");
}

TEST_F(CloudSync, ALoginThatFailsCanBeTriedAgain) {
    OpenMenu();
    // Sent after the menu has run its first frames, so that there is an applier to hear it.
    game::InstantMessageSystem::SendMessage(game::FacebookManager::LOGIN_FAILED);
    RunFrames(3);
    EXPECT_EQ(GetTitle(), "<CLOUD_SYNC_FAILED_TITLE>");
}

TEST_F(CloudSync, WhoLoggedInWithoutANetworkIsNotTakenForNew) {
    // The wish is noted while there is no menu and has to last until one opens. The title is that
    // of a failed load, not of a failed sync.
    CloudSyncApplier::OfferToTryAgain();
    OpenMenu();
    EXPECT_EQ(GetTitle(), "<CLOUD_LOAD_FAILED_TITLE>");
}

TEST_F(CloudSync, AnAnswerThatComesWhileTheMenuOpensIsHeard) {
    // Created by hand, because OpenMenu would run frames. The outcome arrives before the component
    // has had its first one, and must be accepted and still lead to a popup.
    auto& applier = engine::SceneObject::Create("menu").AddComponent<CloudSyncApplier>();
    const auto result = std::make_shared<game::CloudSyncOutcome>();
    result->m_result = game::ECloudSyncResult::Success_Loaded;
    result->m_otherProfiles.resize(1);
    EXPECT_TRUE(applier.CloudSyncComplete(result));
    RunFrames(3);
    EXPECT_TRUE(dynamic_cast<game::CloudSyncApplierPopup*>(game::PopupManager::Instance()->GetPopup(0)));
}

TEST_F(CloudSync, AChoiceFromBeforeTheMenuIsOfferedOnce) {
    const game::CloudSyncApplierPopup* const popup = OfferSaves();
    ASSERT_TRUE(popup);
    std::vector<std::string> names;
    for (const auto& option : popup->GetOptions())
        names.emplace_back(option->GetObject().FindChild("Name")->GetComponent<engine::Text>()->GetText());
    // One option precedes the two other saves, so other save i stands at option i + 1 and Ines at
    // 2.
    EXPECT_THAT(names, ElementsAre("", "", "Ines"));

    Choose(*popup, 0);
    RunSeconds(1);
    EXPECT_EQ(GetTitle(), "<CLOUD_SYNC_APPLY_CHANGES_TITLE>");
    // The choice has closed by now and the notice of the changes is the one popup left. A second
    // offer of the same saves would show up in this count or keep the next loop from reaching
    // zero.
    EXPECT_EQ(game::PopupManager::Instance()->GetPopupsCount(), 1u);
    for (test::Patience patience; patience && game::PopupManager::Instance()->GetPopupsCount() > 0;) {
        RunFrames();
        std::this_thread::yield(); // the call to the backend is a worker's
    }
    EXPECT_EQ(game::PopupManager::Instance()->GetPopupsCount(), 0u) << "the player waits for ever";
}

TEST_F(CloudSync, TheThirdSaveCanBePulledIntoSight) {
    const game::CloudSyncApplierPopup* const popup = OfferSaves();
    ASSERT_TRUE(popup);
    // Lets the popup settle first, so that the drag begins on cards at rest.
    RunSeconds(1);
    ASSERT_TRUE(engine::InputScript::Play("drag Saves -700 0 0.3", "finger"));
    RunSeconds(2);
    // The drag goes 700 to the left. A normalised position of 1 is the right end of the list,
    // where the last card is in full sight, and the two seconds before let the scrolling die down.
    EXPECT_NEAR(popup->GetObject().GetComponentInChildren<engine::ScrollView>()->GetNormalisedPosition().x, 1, 0.01);
}

// It would lie over the card of a new day, which waits for it.
TEST_F(CloudSync, TheNoticeDoesNotWaitForTheStory) {
    // Reports a menu at rest until the story is told, and a busy one from then on. The test flips
    // it after ten frames, while the choice is being carried out, and the notice must go all the
    // same.
    struct Story final : game::DiaryServices {
        bool IsMenuAtRest() override { return !isTold; }
        bool isTold = false;
    } story;
    game::DiaryServices::Set(&story);
    const game::CloudSyncApplierPopup* const popup = OfferSaves();
    ASSERT_TRUE(popup);
    Choose(*popup, 0);
    RunFrames(10);
    story.isTold = true;
    // Waits for the backend rather than for the popups, so that a notice that stays fails the
    // count below instead of using up the patience here.
    const auto& backend = *game::BrixoOstrelManager::Instance();
    for (test::Patience patience; patience && backend.IsCloudLoadingOrSaving(); std::this_thread::yield())
        RunFrames();
    RunSeconds(2);
    EXPECT_EQ(game::PopupManager::Instance()->GetPopupsCount(), 0u);
    // The story lives on this test's stack, so its address must not stay behind in the services.
    game::DiaryServices::Set(nullptr);
}

// Else the player would do again what he has done since the first one.
TEST_F(CloudSync, OfTwoSyncsOneBringsItsSave) {
    // Each call makes a profile of its own, so the two outcomes can be told apart by address.
    const auto makeResult = [] {
        const auto result = std::make_shared<game::CloudSyncOutcome>();
        result->m_result = game::ECloudSyncResult::Success_Loaded;
        result->m_loadedProfile = std::make_shared<game::PlayerProfile>();
        return result;
    };
    struct Backend final : game::BackendServices {
        void KeepForMenu(const std::shared_ptr<game::CloudSyncOutcome>& result) override { CloudSyncApplier::KeepForMenu(result); }
        engine::Routine HideMenu() override {
            // Brings the second save in the middle of applying the first: whoever hides the menu
            // to put a save in place finds another one waiting afterwards.
            KeepForMenu(second);
            co_return;
        }
        std::shared_ptr<game::CloudSyncOutcome> second;
    } backend;
    backend.second = makeResult();
    // Set before the menu opens, because the applier asks for the menu to be hidden while it
    // applies the kept save.
    game::BackendServices::Set(&backend);
    const auto first = makeResult();
    CloudSyncApplier::KeepForMenu(first);
    OpenMenu();
    RunSeconds(5);
    // Compares addresses, as both profiles are equally empty. Had the second save been applied
    // too, its profile would be the current one.
    EXPECT_EQ(game::PlayerManager::CurrentProfile(), first->m_loadedProfile.get());
    game::BackendServices::Set(nullptr);
}

TEST_F(CloudSync, ASaveThatDoesNotComeCanBeTriedAgain) {
    const game::CloudSyncApplierPopup* const popup = OfferSaves();
    ASSERT_TRUE(popup);
    // Option 2 is Ines, the save that was given a user id, and it has to be fetched before it can
    // be used. That fails without a server, and the failure has to reach the player as a title.
    Choose(*popup, 2);
    for (test::Patience patience; patience && GetTitle() != "<CLOUD_LOAD_FAILED_TITLE>";) {
        RunFrames();
        std::this_thread::yield();
    }
    EXPECT_EQ(GetTitle(), "<CLOUD_LOAD_FAILED_TITLE>");
}

} // namespace
