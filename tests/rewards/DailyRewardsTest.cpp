/*
 * Checks the calendar of daily rewards: which week comes next, when a day is due, what a festival
 * offers, and what is paid when the popup is claimed. The first tests ask DailyRewardsDataHandler
 * directly, while the later ones load the scenes and go through DailyRewardsManager, which shows a
 * popup whose ClaimReward pays and moves the progress on. Both ways keep their state in the
 * profile's DailyRewardProgress. Dates are given in local time, since a day changes at the
 * player's own midnight.
 */
#include "RewardsTest.h"
#include "diary/DiaryManager.h"
#include "engine/core/RectTransform.h"
#include "engine/data/SceneLoading.h"
#include "engine/net/Http.h"
#include "framework/TimeUtil.h"
#include "rewards/daily/DailyRewardsManager.h"
#include "rewards/daily/DailyRewardsPopup.h"
#include "rewards/gacha/GachaOfflineManager.h"

#include <fmt/format.h>

namespace game {

namespace {

using namespace std::chrono;
using testing::ElementsAre;

class Calendar : public test::RewardsWithProfile {
protected:
    Calendar() {
        WriteFile("dailyRewards/allDailyRewards.json", R"({"m_weeklyRewardIds": [
            {"WeekId": "A", "FileName": "a.json"}, {"WeekId": "B", "FileName": "b.json"}, {"WeekId": "C", "FileName": "c.json"}]})");
        // The three weeks share one text, whose WeekId is "x". Tests still expect A, B and C, so
        // the id in the list is the one that counts.
        for (const char* const week : {"a", "b", "c"})
            WriteFile(fmt::format("dailyRewards/{}.json", week), kWeek);
        UseCatalogue(
            R"({"m_neck": [{"m_itemID": "Pearls", "m_itemType": 7, "m_cost": 250}, {"m_itemID": "Scarf", "m_itemType": 7, "m_cost": 40}],
                         "m_wrist": [{"m_itemID": "Bangle", "m_itemType": 8, "m_cost": 250}, {"m_itemID": "Thread", "m_itemType": 8}]})");
    }

    // Takes local time and stores UTC, so localOffset has to be set first. With an offset of -8
    // hours, 20:00 on 1 December is stored as 04:00 on 2 December.
    void SetDate(year_month_day date, int hour = 12, int minute = 0) {
        time.utc = sys_days(date) + hours(hour) + minutes(minute) - duration_cast<minutes>(time.localOffset.load());
    }
    static DailyRewards MakeItems(std::initializer_list<const char*> ids) {
        DailyRewards day;
        for (const char* const id : ids)
            day.Rewards.push_back({DailyRewardType::WardrobeItem, id, 1, {}});
        return day;
    }

    static constexpr const char* kWeek = R"({"WeekId": "x", "DailyRewards": [
        {"Rewards": [{"Type": "SoftCurrency", "RewardAmount": 100}]}, {"Rewards": [{"Type": "Booster", "Attrib": "ColourBomb", "RewardAmount": 2}]},
        {"Rewards": [{"Type": "WardrobeItem", "Attrib": "Scarf", "RewardAmount": 1}, {"Type": "SoftCurrency", "RewardAmount": 5}]},
        {"Rewards": [{"Type": "SoftCurrency", "RewardAmount": 1}]}, {"Rewards": [{"Type": "SoftCurrency", "RewardAmount": 1}]},
        {"Rewards": [{"Type": "SoftCurrency", "RewardAmount": 1}]}, {"Rewards": [{"Type": "WardrobeItem", "Attrib": "Pearls", "RewardAmount": 1}]}]})";
    // Members are constructed before the constructor's body writes the files, so the handler can't
    // have read them by then; it has to do so when a test first asks.
    DailyRewardsDataHandler handler;
};

TEST_F(Calendar, WeeksTakeTurns) {
    // While a week is still unplayed, the search goes on from the last one played: after X and B
    // comes C, although A is unplayed too. Once all three have been played, the one longest ago
    // returns, so B, A, C gives B. Ids that are not in the list, like X, are passed over.
    const std::pair<std::vector<std::string>, const char*> cases[] = {
        {{}, "A"},    {{"A"}, "B"}, {{"A", "B"}, "C"}, {{"A", "B", "C"}, "A"}, {{"B", "A", "C"}, "B"},
        {{"X"}, "A"}, {{"C"}, "A"}, {{"X", "B"}, "C"}};
    for (const auto& [past, next] : cases)
        EXPECT_EQ(handler.PickRewardsForWeek(past)->WeekId, next) << testing::PrintToString(past);
    // Pearls are in the same weeks, but they share their m_itemType with the scarf, which comes
    // first.
    EXPECT_THAT(handler.DetermineFutureRewards(), ElementsAre("Scarf")) << "one of each kind";
}

TEST_F(Calendar, ADayIsDueOnceTheDateHasChanged) {
    time.localOffset = hours(2);
    struct Case {
        year_month_day last, now;
        int lastHour, hour;
        bool isDue;
    };
    // The second row goes from 23:00 to midnight local time, which is 21:00 and 22:00 on the same
    // UTC day, so the local date decides. A step back within the month isn't due, but one into
    // another month or year is.
    const Case cases[] = {
        {2024y / 3 / 3, 2024y / 3 / 3, 9, 23, false}, {2024y / 3 / 3, 2024y / 3 / 4, 23, 0, true},
        {2024y / 1 / 31, 2024y / 2 / 1, 9, 9, true},  {2024y / 12 / 31, 2025y / 1 / 1, 9, 9, true},
        {2024y / 3 / 5, 2024y / 3 / 3, 9, 9, false},  {2024y / 3 / 1, 2024y / 2 / 29, 9, 9, true},
        {2024y / 2 / 25, 2023y / 2 / 25, 9, 9, true}, {2024y / 2 / 25, 2034y / 2 / 25, 9, 9, true},
    };
    for (const Case& each : cases) {
        // A new Progress for each row. The first call returns false but remembers its time, and
        // the second call is compared with that.
        DailyRewardsDataHandler::Progress progress;
        SetDate(each.last, each.lastHour);
        EXPECT_FALSE(DailyRewardsDataHandler::IsDayDue(progress)) << "the first look only begins to count";
        SetDate(each.now, each.hour);
        EXPECT_EQ(DailyRewardsDataHandler::IsDayDue(progress), each.isDue) << int(each.now.year()) << unsigned(each.now.month());
    }
}

TEST_F(Calendar, AnAdventCalendarKeepsStepWithTheDate) {
    WriteFile("dailyRewards/allSeasonalRewards.json", R"({"m_seasonalWeeklyRewardIds": [
        {"WeekId": "old", "FileName": "gone.json", "StartDate": {"Year": 2024, "Month": 12, "Day": 1}, "EndDate": {"Year": 2024, "Month": 12, "Day": 30}},
        {"WeekId": "advent", "FileName": "advent.json", "StartDate": {"Year": 2024, "Month": 12, "Day": 1}, "EndDate": {"Year": 2024, "Month": 12, "Day": 6}}]})");
    WriteFile("dailyRewards/advent.json",
              R"({"WeekId": "advent", "IsAdvent": true, "StartDate": {"Year": 2024, "Month": 12, "Day": 1},
        "DailyRewards": [{}, {}, {}, {}]})");
    auto& progress = GetProfile().DailyRewardProgress.SeasonalRewardsData;
    SetDate(2024y / 11 / 30);
    EXPECT_FALSE(handler.TryGetRewardsForSeasonalWeek());
    time.localOffset = hours(-8);
    SetDate(2024y / 12 / 1, 20);
    ASSERT_TRUE(handler.TryGetRewardsForSeasonalWeek());
    EXPECT_EQ(progress.DayOffset, 0) << "elsewhere it's the second day";
    // Nobody looked in on 2 December. The offset follows from the date and not from the number of
    // visits, so it goes from 0 to 2.
    SetDate(2024y / 12 / 3, 10);
    ASSERT_TRUE(handler.TryGetRewardsForSeasonalWeek());
    EXPECT_EQ(progress.DayOffset, 2) << "two days are gone";
    handler.SaveProgress(true, TimeUtil::GetUnixTimestampNow());
    EXPECT_THAT(progress.DaysClaimedGifts, ElementsAre(2));
    // The fifth day would have offset 4, but there are just four days, 0 to 3. The festival ends
    // here although its EndDate is the 6th, and its id isn't added to the past weeks, which belong
    // to the ordinary calendar.
    SetDate(2024y / 12 / 5, 10);
    EXPECT_FALSE(handler.TryGetRewardsForSeasonalWeek()) << "its days are over";
    EXPECT_EQ(progress.WeekId, "");
    EXPECT_THAT(GetProfile().DailyRewardProgress.PastWeekIDs, ElementsAre());
}

TEST_F(Calendar, AFestivalOfAnyLengthFitsItsPanel) {
    const engine::Asset<engine::Template> original("DailyRewardsPopup");
    for (const size_t count : {1, 5, 7, 9, 12, 24}) {
        SCOPED_TRACE(count);
        SeasonalRewardsForWeek week;
        week.DailyRewards.assign(count, MakeItems({"Scarf"}));
        auto& popup = original->InstantiateAs<DailyRewardsPopup>();
        ASSERT_TRUE(popup.InitializeSeasonal(week, {}, {}));
        // The layout needs a frame before the corners can be measured.
        RunFrames();
        const engine::SceneObject& panel = *popup.GetObject().FindChild("Panel/Days");
        // Two opposite corners are enough to describe an upright rectangle.
        const auto getPlace = [](const engine::RectTransform& rect) {
            const auto corners = rect.GetWorldCorners();
            return std::pair(corners[0], corners[2]);
        };
        const auto [low, high] = getPlace(*panel.FindRect());
        const auto days = panel.GetComponentsInChildren<DailyRewardUI>(true);
        ASSERT_EQ(days.size(), count);
        for (const DailyRewardUI* const day : days) {
            const auto [from, to] = getPlace(day->GetRect());
            // One unit of tolerance on each side absorbs rounding in the layout.
            EXPECT_TRUE(from.x > low.x - 1 && from.y > low.y - 1 && to.x < high.x + 1 && to.y < high.y + 1);
            for (const DailyRewardUI* const other : days) {
                const auto [otherFrom, otherTo] = getPlace(other->GetRect());
                // Two rectangles are apart if one ends before the other begins on at least one
                // axis. Shared edges are allowed.
                EXPECT_TRUE(day == other || from.x >= otherTo.x || otherFrom.x >= to.x || from.y >= otherTo.y ||
                            otherFrom.y >= to.y);
            }
        }
    }
}

TEST_F(Calendar, ABoxThatStaysShutHoldsNobodyAndComesAgain) {
    // The curve has a single key, so the box is worth 70 coins whatever is drawn.
    WriteFile("gacha.json", R"({"gachaBoxes": [{"name": "box", "slots": [
        {"m_currencyOptions": [{"type": "Coins", "value": {"keys": [{"time": 0, "value": 70}]}}]}]}]})");
    WriteFile("dailyRewards/a.json", R"({"WeekId": "A", "DailyRewards": [
        {"Rewards": [{"Type": "Gacha", "Attrib": "box"}]}, {"Rewards": [{"Type": "Gacha"}]}, {"Rewards": [{"Type": "Gacha"}]}, {"Rewards": [{"Type": "Gacha"}]},
        {"Rewards": [{"Type": "Gacha"}]}, {"Rewards": [{"Type": "Gacha"}]}, {"Rewards": [{"Type": "Gacha"}]}]})");
    engine::LoadScene("Interface");
    const auto load = engine::LoadScene("Presents");
    // The scene loads over several frames, and the manager can't be used before it is there.
    while (!load->IsDone())
        RunFrames();
    DailyRewardsManager::Instance()->ShowNextDay();
    const engine::Ref<DailyRewardsPopup> popup = engine::FindComponentOfType<DailyRewardsPopup>();
    RunSeconds(3);
    // No GachaOfflineManager exists yet, so the box can't be opened. The popup has to close all
    // the same, and the day must not count as taken.
    popup->ClaimReward(false);
    RunSeconds(1);
    EXPECT_FALSE(popup);
    engine::SceneObject::Create("Boxes").AddComponent<GachaOfflineManager>();
    DailyRewardsManager::Instance()->ShowNextDay();
    engine::FindComponentOfType<DailyRewardsPopup>()->ClaimReward(false);
    EXPECT_EQ(Count("coins"), 70);
    // Two claims, but one day: only the second one opened its box and moved the progress on.
    EXPECT_EQ(GetProfile().DailyRewardProgress.DailyRewardsData.DayOffset, 1);
}

TEST_F(Calendar, GivesSomethingElseThanThePlayerHas) {
    // Fixes the random draws, so that the choice of a substitute is the same in each run.
    const test::Draws draws({0});
    const auto describe = [](const DailyRewards& day) {
        std::vector<std::string> texts;
        for (const SingleDailyReward& reward : day.Rewards)
            texts.push_back(fmt::format("{}{} {}", int(reward.Type), reward.Attrib, reward.RewardAmount));
        return texts;
    };
    // Nothing is owned yet, but the second scarf would repeat the first, so another item of the
    // same type takes its place.
    EXPECT_THAT(describe(DailyRewardsPopup::SubstituteCatalogueItems(MakeItems({"Scarf", "Scarf"}))),
                ElementsAre("4Scarf 1", "4Pearls 1"));
    Give({{"Scarf", 1}, {"Bangle", 1}, {"Thread", 1}});
    // The first scarf becomes the pearls. For the second no other neck item is left, so it turns
    // into an amount of 40, its m_cost, and the bangle into 250 in the same way. The thread has no
    // cost and becomes a different reward of 1. An id that the catalogue doesn't know stays as it
    // is.
    EXPECT_THAT(
        describe(DailyRewardsPopup::SubstituteCatalogueItems(MakeItems({"Scarf", "Scarf", "Bangle", "Thread", "Unknown"}))),
        ElementsAre("4Pearls 1", "2 40", "2 250", "1 1", "4Unknown 1"));
}

TEST_F(Calendar, ANewPlayerFindsItBeforeHisFifthLevel) {
    WriteStory();
    engine::LoadScene("Interface");
    const auto load = engine::LoadScene("Presents");
    while (!load->IsDone())
        RunFrames();
    engine::SceneObject::Create("Story").AddComponent<DiaryManager>();
    RunFrames(2);
    engine::SetNetworkReachable(true);
    DailyRewardsManager& manager = *DailyRewardsManager::Instance();
    SetDate(2025y / 3 / 5);
    EXPECT_FALSE(manager.TryShowDailyRewardsPopup()) << "the first day counts from here";
    SetDate(2025y / 3 / 6);
    Give({{"stars", 3}}); // one for each level
    // A refusal must not use up the day: on the same date, one more star is enough for the popup
    // to appear.
    EXPECT_FALSE(manager.TryShowDailyRewardsPopup());
    Give({{"stars", 1}});
    EXPECT_TRUE(manager.TryShowDailyRewardsPopup());
    // Takes the override back, so that it doesn't reach into later tests.
    engine::SetNetworkReachable({});
}

TEST_F(Calendar, EachDayIsTakenOnce) {
    engine::LoadScene("Interface");
    const auto load = engine::LoadScene("Presents");
    while (!load->IsDone())
        RunFrames();
    SetDate(2025y / 3 / 5);
    GetProfile().OstrelID = "ABC";
    DailyRewardsManager& manager = *DailyRewardsManager::Instance();
    // ShowNextDay doesn't wait for the date, which lets all seven days be claimed on one. A failed
    // ASSERT leaves just this lambda, not the test.
    const auto claim = [&](bool watchedAd) {
        manager.ShowNextDay();
        const engine::Ref<DailyRewardsPopup> popup = engine::FindComponentOfType<DailyRewardsPopup>();
        ASSERT_TRUE(popup);
        if (watchedAd)
            popup->GetObject().SetActive(false); // something came in front of it while the advert ran
        popup->ClaimReward(watchedAd);
        // A second claim, this time with an advert, must add nothing: the first day stays at 100
        // coins.
        popup->ClaimReward(true);
        popup->GetObject().SetActive(true);
        RunSeconds(3);
        EXPECT_FALSE(popup);
    };
    claim(false);
    EXPECT_EQ(Count("coins"), 100);
    // The id joins the player's id, the week, the date and, as its last number, the day within the
    // week. That number keeps two claims on the same date apart.
    EXPECT_EQ(GetProfile().Inventory.GetTransactionLog().back()->id, "DailyRewards:ABC:A.2025.3.5.0.0");
    claim(true);
    // Two boosters, doubled for the advert. The transaction says so too, with a prefix of its own.
    EXPECT_EQ(Count("booster_colourbomb"), 4);
    EXPECT_EQ(GetProfile().Inventory.GetTransactionLog().back()->id, "DoubleDailyRewards:ABC:A.2025.3.5.0.1");
    claim(false);
    // A reference into the profile, so it follows the claims made further down.
    const auto& progress = GetProfile().DailyRewardProgress.DailyRewardsData;
    EXPECT_EQ(progress.CurrentWeekOpenedRewards[2], "Scarf");
    EXPECT_EQ(progress.DayOffset, 3);
    // Days 3 to 6 complete the seven. The last one pays the pearls, then clears the week's id,
    // raises WeekOffset and puts A among the past weeks, from which the next week is chosen.
    for (int day = 3; day < 7; ++day)
        claim(false);
    EXPECT_EQ(Count("Pearls"), 1);
    EXPECT_EQ(progress.WeekId, "");
    EXPECT_EQ(progress.WeekOffset, 1);
    EXPECT_THAT(GetProfile().DailyRewardProgress.PastWeekIDs, ElementsAre("A"));
}

} // namespace

} // namespace game
