// A game that stays open while its player sleeps.
#include "boot/Answers.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "diary/DiaryManager.h"
#include "engine/net/Http.h"
#include "match3/play/LifeManager.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/daily/DailyRewardsManager.h"
#include "rewards/daily/DailyRewardsPopup.h"
#include "support/PlayerFolder.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopup.h"

namespace {

using game::LifeManager;

// Time is moved by hand here: Sleep lets hours pass and wakes the game, and TakeAll then answers
// whatever comes up and counts the presents. The constructor leaves a menu at rest, with the first
// questions already answered.
class NightTest : public test::PlayerFolder {
protected:
    NightTest() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
        engine::SetNetworkReachable(true);
        game::StartAt("Menu");
        TakeAll();
    }
    // An empty value takes back the forced answer, so that later tests are not bound to it.
    ~NightTest() override { engine::SetNetworkReachable({}); }

    static game::PlayerProfile& Profile() { return *game::PlayerManager::CurrentProfile(); }
    static int64_t Count(std::string_view item) { return Profile().Inventory.Get(item).Count(); }
    static void Change(game::InventoryItem item) {
        game::Transaction transaction(game::TransactionType::DevCheat, game::TransactionEnvironment::Debug);
        transaction.items.push_back(std::move(item));
        ASSERT_TRUE(Profile().Inventory.ApplyTransaction(transaction));
    }
    // Null if there is no popup at the front, or if it is of another kind.
    static game::SimplePopup* GetPopup() { return dynamic_cast<game::SimplePopup*>(game::PopupManager::Instance()->GetPopup(0)); }

    // Answers what is asked until the menu rests, and counts the presents that came.
    int TakeAll() {
        int presents = 0;
        engine::Ref<game::DailyRewardsPopup> present;
        EXPECT_TRUE(test::TakeWhatComes(80, [&] {
            RunFrames(1, 0.05);
            // A present stays for many frames, so it counts only when it is another than the last
            // one seen. One that is already open when TakeAll begins counts too.
            if (auto* const shown = engine::FindComponentOfType<game::DailyRewardsPopup>(); shown && shown != present.Get()) {
                present = shown;
                ++presents;
            }
        }));
        return presents;
    }
    // Who has played a few levels gets presents from tomorrow on.
    void MeetCalendar() {
        Change({"stars", 6});
        // Back to the first state, so that the manager goes its way again, now with the stars.
        game::DiaryManager::ms_sm->SetState(int(game::DiaryManager::EDiaryManagerState::Initial));
        TakeAll();
    }
    // In the pocket.
    void Sleep(int hours) {
        // Eight hours are 28800 seconds. Then the game hears that it has the focus again, as when
        // it is taken out of the pocket, and gets two frames to act on it.
        time.MoveOn(hours * 3600);
        engine::Application::OnFocusChanged().Raise(true);
        RunFrames(2);
    }
};

// An offer to buy hearts stays open over night, while the hearts come back by themselves. It must
// be gone in the morning, with the coins untouched.
TEST_F(NightTest, HeartsThatAreBackAreNotSold) {
    LifeManager& lives = *LifeManager::Instance();
    // One turn with enough coins for the hearts, and one with too few, where the offer leads on to
    // a pack of coins.
    for (const int coins : {500, 10}) {
        SCOPED_TRACE(coins);
        // Gains the wanted number and spends all that was there, so the count ends exactly at it:
        // from 700, +500 and -700 leave 500.
        Change({"coins", coins, int(Count("coins"))});
        Change({"lives", 0, int(Count("lives"))});
        // The manager has to learn that no lives are left before it is asked to refill them.
        lives.UpdateLifeCount();
        lives.RefillLives();
        RunSeconds(1);
        ASSERT_TRUE(GetPopup());
        if (coins < 120) {
            GetPopup()->GetButtons()[0]->Click(); // a pack of coins is offered in its place
            RunSeconds(1);
            ASSERT_TRUE(GetPopup());
        }
        Sleep(8);
        EXPECT_EQ(lives.GetCurrentLives(), 5);
        EXPECT_FALSE(GetPopup());
        EXPECT_EQ(Count("coins"), coins);
        TakeAll();
    }
}

TEST_F(NightTest, WhatIsToldOfEndlessHeartsEndsWithThem) {
    LifeManager& lives = *LifeManager::Instance();
    lives.ApplyInfiniteLives(3600);
    lives.RefillLives();
    // A Ref and not a plain pointer, because the popup may be destroyed during the sleep and is
    // asked about afterwards.
    const engine::Ref<game::SimplePopup> endless = GetPopup();
    RunSeconds(1);
    EXPECT_TRUE(endless && endless->IsRegistered());
    // One hour is just the 3600 seconds that the endless hearts were given.
    Sleep(1);
    EXPECT_FALSE(endless && endless->IsRegistered());
    EXPECT_FALSE(GetPopup());
}

TEST_F(NightTest, WhoOnlyLooksInFindsAPresentEachDayOnWhateverPage) {
    MeetCalendar();
    const game::MenuController& menu = *game::MenuController::Instance();
    for (int page = game::MenuController::SCREEN_SOCIAL; page <= game::MenuController::SCREEN_SHOP; ++page) {
        game::MenuController::Instance()->LerpToScreen(page);
        TakeAll();
        // 23 hours and then one more make a day for each page, so the next page is tried at about
        // the same hour. The present comes after the first sleep, and the second must not bring
        // another.
        Sleep(23);
        EXPECT_EQ(TakeAll(), 1) << page;
        Sleep(1);
        EXPECT_EQ(TakeAll(), 0) << page;
        EXPECT_EQ(menu.GetCurrentScreen(), page);
    }
}

TEST_F(NightTest, APresentThatNobodyHasShownComesLater) {
    MeetCalendar();
    Sleep(24);
    // The player is quicker than the present: the popup for the level takes its place, and the
    // present has to wait until that is closed.
    game::DiaryManager::ms_sm->OnMessage(game::DiaryManager::PLAY_BUTTON_PRESSED);
    RunSeconds(1);
    ASSERT_TRUE(game::PopupManager::GetActivePopup()) << "what to wear for the level";
    game::PopupManager::GetActivePopup()->CloseByDimmerPressed();
    EXPECT_EQ(TakeAll(), 1);

    engine::SetNetworkReachable(false);
    Sleep(24);
    game::DiaryManager::ms_sm->SetState(int(game::DiaryManager::EDiaryManagerState::SpamPlayerWithPopups)); // as after a level
    // Without a network no present is shown, but it isn't lost either: it comes once the network
    // is back.
    EXPECT_EQ(TakeAll(), 0);
    engine::SetNetworkReachable(true);
    EXPECT_EQ(TakeAll(), 1);
}

TEST_F(NightTest, APresentWhoseLineBreaksComesBackTheSameDay) {
    MeetCalendar();
    Sleep(24);
    // Only lets time pass, where TakeAll would have taken the present that is needed open below.
    RunSeconds(3);
    auto* const present = engine::FindComponentOfType<game::DailyRewardsPopup>();
    ASSERT_TRUE(present);
    // Cut before the present is closed, so that taking it fails.
    engine::SetNetworkReachable(false);
    present->Close(); // as when its hatbox doesn't come
    TakeAll();
    engine::SetNetworkReachable(true);
    EXPECT_EQ(TakeAll(), 1);
}

TEST_F(NightTest, APresentThatLiesOpenForADayIsFollowedByTheNext) {
    MeetCalendar();
    Sleep(24);
    RunSeconds(3);
    ASSERT_TRUE(engine::FindComponentOfType<game::DailyRewardsPopup>());
    Sleep(24);
    // The one that was left open, and the one of the new day.
    EXPECT_EQ(TakeAll(), 2);
}

TEST_F(NightTest, AClockThatWasFarAheadCostsNoPresent) {
    MeetCalendar();
    // Only the clock of the calendar jumps, and the game isn't told that it slept. After the way
    // back there must still be a present for the true day, and one for the day after.
    time.utc += std::chrono::days(230);
    EXPECT_GE(TakeAll(), 1);
    time.utc -= std::chrono::days(230);
    EXPECT_EQ(TakeAll(), 1);
    Sleep(24);
    EXPECT_EQ(TakeAll(), 1);
}

// The last three of Winter Nights.
TEST_F(NightTest, APresentThatIsTakenADayLaterCostsNoOther) {
    // From 20:00 on 30 December, 24 hours lead to the evening of the 31st, where the popup is
    // opened and left. Another 13 lead to about 09:00 on 1 January, where it is taken. Three
    // dates, so three gifts: 6, 7 and 8.
    time.utc = std::chrono::sys_days(std::chrono::year(2026) / 12 / 30) + std::chrono::hours(20);
    MeetCalendar();
    Sleep(24);
    game::DailyRewardsManager::Instance()->TryShowSeasonalRewardsPopup();
    Sleep(13);
    TakeAll();
    const std::vector<int32_t>& taken = Profile().DailyRewardProgress.SeasonalRewardsData.DaysClaimedGifts;
    EXPECT_EQ(taken, (std::vector<int32_t>{6, 7, 8}));
}

} // namespace
