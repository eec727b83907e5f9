/*
 * Runs ChallengesManager on a small challenge file, a small catalogue and a clock that the tests
 * set, and checks which challenges are offered, how they progress and what claiming them pays.
 * Progress comes from counters in the profile's ChallengesData, which the tests either set
 * directly or move by raising the game's own events. The fixture prepares files and date, the test
 * adjusts the profile, and then Start creates the manager, so whatever is set before Start is the
 * state the manager begins with. The last tests ask GetChallengeStatistic directly, without a
 * manager.
 */
#include "RewardsTest.h"
#include "diary/DiaryManager.h"
#include "engine/text/Text.h"
#include "framework/FileUtil.h"
#include "framework/TimeUtil.h"
#include "match3/play/Match3Results.h"
#include "match3/rules/MatchBombs.h"
#include "rewards/challenges/ChallengeStatistics.h"
#include "rewards/challenges/ChallengesPanel.h"
#include "support/SceneText.h"
#include "tournaments/TournamentMatch3Results.h"
#include "tournaments/TournamentUIManager.h"

namespace game {

namespace {

using namespace std::chrono;
using testing::ElementsAre;
using testing::Pair;
using testing::UnorderedElementsAre;

class Challenges : public test::RewardsWithProfile {
protected:
    // No manager is created here, so that a test can still change the profile before it calls
    // Start.
    Challenges() {
        WriteStory();
        WriteFile("challenges/allChallenges.json", kChallenges);
        WriteFile(
            "Catalogue.json",
            R"({"m_shoes": [{"m_itemID": "Boots", "m_itemType": 3, "m_cost": 90}, {"m_itemID": "Socks", "m_itemType": 3, "m_unlockedByDefault": true}],
            "m_outfit": [{"m_itemID": "Gown", "m_itemType": 1, "m_danceType": 5}, {"m_itemID": "Overall", "m_itemType": 1}, {"m_itemID": "Suit", "m_itemType": 1, "m_chapterTypeTags": ["Waltz", "Tango"]}]})");
        engine::SceneObject::Create("Story").AddComponent<DiaryManager>();
        SetDate(2024y / 3 / 3);
    }

    // Noon leaves twelve hours to either midnight, so the date stays the same under a small local
    // offset too.
    void SetDate(year_month_day date) { time.utc = sys_days(date) + 12h; }
    // The manager is expected to be initialised within two frames. Tests use it right after this
    // call without waiting any further.
    ChallengesManager& Start() {
        ChallengesManager& manager = engine::SceneObject::Create("Manager").AddComponent<ChallengesManager>();
        RunFrames(2);
        EXPECT_TRUE(manager.IsInitialised());
        return manager;
    }
    static ChallengesData& GetData() { return GetProfile().ChallengesData; }
    static std::vector<std::string> GetIds(const std::vector<ChallengeState>& states) {
        std::vector<std::string> ids;
        for (const ChallengeState& state : states)
            ids.push_back(state.Challenge.UID);
        return ids;
    }
    // Returns a copy, which outlives the list passed in. An unknown id is recorded as a failure
    // and gives an empty state, so the test goes on instead of reading past the end.
    static ChallengeState Find(const std::vector<ChallengeState>& states, std::string_view uid) {
        for (const ChallengeState& state : states)
            if (state.Challenge.UID == uid)
                return state;
        ADD_FAILURE() << "no challenge " << uid;
        return {};
    }

    // The limits say how many are drawn from each pool: one of two Easy, two of three Medium, and
    // up to five Hard where there is just one. "all" has no NumRequired, because its number
    // depends on the day. The achievement has two tiers, for one and for two days played.
    static constexpr const char* kChallenges =
        R"({"EasyDailyChallengesLimit": 1, "MediumDailyChallengesLimit": 2, "HardDailyChallengesLimit": 5,
        "DailyChallenges": {
            "StarterChallengeIds": ["wheel", "cup", "win"],
            "Regular": [{"UID": "all", "Type": "CompleteAllDailyChallenges", "Rewards": [{"Type": "Currency", "Quantity": 100}]}],
            "Easy": [{"UID": "win", "Type": "TotalLevelsCompleted", "NumRequired": 2, "Rewards": [{"Type": "Currency", "Quantity": 20}]},
                     {"UID": "bucket", "Type": "UseBucket", "Attrib": "TileColour1", "NumRequired": 1}],
            "Medium": [{"UID": "wheel", "Type": "UseSpinner", "NumRequired": 3}, {"UID": "new", "Type": "CompleteNewLevels", "NumRequired": 1},
                       {"UID": "cup", "Type": "ScoreInTournament", "NumRequired": 1}],
            "Hard": [{"UID": "score", "Type": "TotalScoreInLevels", "NumRequired": 1000}]},
        "Achievements": [{"UID": "days", "Type": "DaysPlayed", "ChallengeDefinitions": [
            {"NumRequired": 1, "Rewards": [{"Type": "Currency", "Quantity": 5}]}, {"NumRequired": 2, "Rewards": [{"Type": "Trophy", "Quantity": 1}]}]}]})";
};

TEST_F(Challenges, ANewPlayerGetsHisOwnFirstDayAndThenAMixture) {
    ChallengesManager& manager = Start();
    // The starters are wheel, cup and win. Without a tournament cup drops out, and "all" follows
    // the two that are left.
    EXPECT_THAT(GetIds(manager.GetDailyChallenges()), ElementsAre("wheel", "win", "all")) << "no tournament yet";
    // The file gives no number for "all"; it is filled in with the count of the day's other
    // challenges, here wheel and win.
    EXPECT_EQ(Find(manager.GetDailyChallenges(), "all").Challenge.NumRequired, 2);
    // One second before midnight the list must still be the old one; the second added below
    // reaches midnight exactly, and that already belongs to the new day.
    time.utc = sys_days(2024y / 3 / 4) - 1s;
    RunFrames();
    EXPECT_THAT(GetIds(manager.GetDailyChallenges()), ElementsAre("wheel", "win", "all"));
    time.utc += 1s;
    RunFrames();
    // One Easy, two Medium and one Hard now come from the pools, with "all" added. The order is
    // left open, as this day is a mixture and no longer the fixed starter list.
    EXPECT_THAT(GetIds(manager.GetDailyChallenges()), UnorderedElementsAre("win", "wheel", "new", "score", "all"));
}

// Each time the clock is set to something else, the day's challenges are those of its new day.
TEST_F(Challenges, AClockThatJumpsNeverLeavesADayBehind) {
    ChallengesManager& manager = Start();
    // A single frame has to be enough for the manager to notice the new time and replace the day.
    // The first challenge's EndTime stands for the whole list.
    const auto getEnd = [&] {
        RunFrames();
        EXPECT_TRUE(manager.IsInitialised());
        return GetData().DailyChallenges.front().EndTime;
    };
    const auto getSeconds = [](sys_seconds moment) { return moment.time_since_epoch().count(); };
    // Each row holds the time in UTC, the local offset and the expected end of the day in UTC.
    // Days end at local midnight: with an offset of one hour, 1 April begins at 23:00 UTC on 31
    // March. When the offset grows to two hours during that day, the end already set stays. At
    // 23:00 UTC it has been reached, and the new day gets its end by the new offset, 22:00 UTC on
    // 1 April.
    const std::tuple<sys_seconds, hours, sys_seconds> cases[] = {
        {sys_days(2024y / 3 / 3) + 13h, 0h, sys_days(2024y / 3 / 4)},
        {sys_days(2024y / 3 / 4) + 13h, 0h, sys_days(2024y / 3 / 5)},
        {sys_days(2025y / 3 / 4) + 13h, 0h, sys_days(2025y / 3 / 5)}, // a year ahead
        {sys_days(2024y / 3 / 5) + 13h, 0h, sys_days(2024y / 3 / 6)}, // and back
        {sys_days(2024y / 3 / 31) + 1h, 1h, sys_days(2024y / 4 / 1) - 1h},
        {sys_days(2024y / 3 / 31) + 13h, 2h, sys_days(2024y / 4 / 1) - 1h}, // summer time: the same day goes on
        {sys_days(2024y / 3 / 31) + 23h, 2h, sys_days(2024y / 4 / 2) - 2h}};
    // The rows build on each other, since the manager carries its day from one to the next; their
    // order matters.
    for (const auto& [now, offset, end] : cases) {
        time.utc = now;
        time.localOffset = offset;
        EXPECT_EQ(getEnd(), getSeconds(end)) << getSeconds(now);
    }
}

TEST_F(Challenges, OnlyWhatIsDoneFromNowOnCountsForTheDay) {
    // Levels completed before the day began. They are the base that progress is measured from: 7
    // gives 0, and the next win, which makes 8, gives 1.
    GetData().TotalLevelsCompleted = 7;
    ChallengesManager& manager = Start();
    test::LoadSceneText(
        R"([{"name": "Page", "rect": {}, "ChallengesPanel": {"m_challengeDisplay": "ChallengeRow", "m_contentHolder": "."}}])");
    // Reads the counts in the order of the page's children, so it checks sorting and text
    // together. No frame is run between an event and this reading, so the rows have to be up to
    // date without one.
    const auto getRows = [] {
        std::vector<std::string> rows;
        for (const engine::SceneObject* const row : engine::FindObjectByName("Page")->GetChildren())
            rows.push_back(row->FindChild("Body/Texts/Bar/Count")->GetComponent<engine::Text>()->GetText());
        return rows;
    };
    EXPECT_EQ(Find(manager.GetDailyChallenges(), "win").Progress, 0);
    Match3Results::OnMatch3Success.Raise("1", 500);
    EXPECT_EQ(Find(manager.GetDailyChallenges(), "win").Progress, 1);
    EXPECT_THAT(getRows(), ElementsAre("1/2", "0/3", "0/2")) << "first what is nearest to its prize";
    // Only one of two levels is done, so this claim must neither pay nor mark the challenge as
    // claimed; the claim after the second level still has to work.
    manager.ClaimDailyChallengeReward("win");
    EXPECT_EQ(Count("coins"), 0) << "not yet";
    Match3Results::OnMatch3Success.Raise("2", 500);
    manager.ClaimDailyChallengeReward("win");
    manager.ClaimDailyChallengeReward("win");
    EXPECT_EQ(Count("coins"), 20) << "only once";
    // The end of the day is part of the transaction's id, so the same challenge can pay again on
    // another day, but not twice on this one.
    const std::string day = std::to_string(GetData().DailyChallenges.front().EndTime);
    EXPECT_TRUE(GetProfile().Inventory.IsInTransactionLog("Challenge::win:" + day)) << "each phone names it alike";
    const auto challenges = manager.GetDailyChallenges();
    EXPECT_TRUE(Find(challenges, "win").Claimed);
    EXPECT_EQ(Find(challenges, "all").Progress, 1);
    // Claiming win moved "all" to 1 of 2 and so to the top, while the claimed row sank to the end.
    EXPECT_THAT(getRows(), ElementsAre("1/2", "0/3", "<COMPLETED>"));
}

TEST_F(Challenges, AnAchievementGoesFromTierToTier) {
    // Makes the player a new one, for whom the mark stays hidden even though the first tier could
    // be claimed at once.
    GetProfile().StartDate = TimeUtil::GetUnixTimestampNow();
    ChallengesManager& manager = Start();
    test::LoadSceneText(
        R"([{"name": "Marks", "ChallengesExclaim": {"m_achievementsExclaim": "Goals"}, "children": [{"name": "Goals"}]}])");
    RunFrames();
    const engine::SceneObject& mark = *engine::FindObjectByName("Marks")->FindChild("Goals");
    EXPECT_FALSE(mark.IsActiveSelf()) << "a new player has enough to look at";
    manager.ClaimAchievementReward("days");
    // The first claim pays tier 0 and moves on to tier 1, which needs two days. With one day
    // played this second claim must do nothing, so the coins stay at 5.
    manager.ClaimAchievementReward("days");
    EXPECT_EQ(Count("coins"), 5);
    // Tier counts from zero: this is the second of two, with one of its two days done. Claimed
    // stays false as long as a tier remains.
    ChallengeState days = Find(manager.GetAchievements(), "days");
    EXPECT_THAT(std::tuple(days.Tier, days.NumberOfTiers, days.Progress, days.Challenge.NumRequired, days.Claimed),
                testing::FieldsAre(1, 2, 1, 2, false));
    // 4 March is skipped. The achievement needs days played, not days in a row, so this is the
    // second one and completes the tier.
    SetDate(2024y / 3 / 5);
    RunFrames();
    EXPECT_TRUE(mark.IsActiveSelf());
    manager.ClaimAchievementReward("days");
    EXPECT_EQ(Count("trophy"), 1);
    // The number at the end is the tier, which gives each tier a transaction of its own. No day is
    // included, as a tier can be claimed just once.
    EXPECT_TRUE(GetProfile().Inventory.IsInTransactionLog("Challenge::days:0")) << "each phone names it alike";
    EXPECT_TRUE(GetProfile().Inventory.IsInTransactionLog("Challenge::days:1"));
    EXPECT_TRUE(Find(manager.GetAchievements(), "days").Claimed);
}

// A saved profile may be ahead of the challenge file. Index 5 lies beyond the two tiers there are,
// and must read as claimed instead of reaching outside the list; an achievement whose id the file
// doesn't know is left out.
TEST_F(Challenges, TiersThatAreGoneAreDone) {
    GetData().Achievements.resize(2);
    GetData().Achievements[0].Challenge.UID = "days";
    GetData().Achievements[0].CurrentChallengeIndex = 5;
    GetData().Achievements[1].Challenge.UID = "unknown";
    ChallengesManager& manager = Start();
    ASSERT_THAT(GetIds(manager.GetAchievements()), ElementsAre("days"));
    EXPECT_TRUE(manager.GetAchievements()[0].Claimed);
}

TEST_F(Challenges, DaysAreCountedOnceAndInARow) {
    Start();
    // Visits a date for one frame and returns the total of days and the current row. The profile
    // carries over from call to call, so the dates below form one history.
    const auto getDays = [&](year_month_day date) {
        SetDate(date);
        RunFrames();
        return std::pair(GetData().DaysPlayed, GetData().DaysPlayedInRow);
    };
    // From 5 to 7 March a day is missing: the total goes on to 4, but the row begins again at 1.
    // Setting the clock back to 6 March changes neither number.
    const std::tuple<year_month_day, int, int> cases[] = {{2024y / 3 / 3, 1, 1}, {2024y / 3 / 4, 2, 2}, {2024y / 3 / 5, 3, 3},
                                                          {2024y / 3 / 7, 4, 1}, {2024y / 3 / 6, 4, 1}, {2024y / 12 / 31, 5, 1},
                                                          {2025y / 1 / 1, 6, 1}, {2025y / 1 / 2, 7, 2}};
    for (const auto& [date, days, inRow] : cases)
        EXPECT_THAT(getDays(date), Pair(days, inRow)) << unsigned(date.month()) << "-" << unsigned(date.day());
    // The longest row was reached on 5 March and must survive the shorter ones that came later.
    EXPECT_EQ(GetData().MostDaysPlayedInRow, 3);
}

TEST_F(Challenges, TournamentsAreCountedByPlace) {
    Start();
    // Places count from zero, so 0 is a win and 2 is still among the first three. The places 0, 0,
    // 2 make a top-three streak of 3, which -1 ends; 1 begins another, 3 ends that, and the last 2
    // and 0 leave it at 2. Wins reach a streak of two at the start and stand at one after the last
    // 0.
    for (const int place : {0, 0, 2, -1, 1, 3, 2, 0})
        TournamentUIManager::OnTournamentLeave.Raise(place);
    // A reference into the profile, so the checks below also see the scores that are raised after
    // this line.
    const ChallengesData& data = GetData();
    EXPECT_THAT(std::tuple(data.TournamentsWon, data.TournamentCurrentWinStreak, data.TournamentHighestWinStreak),
                testing::FieldsAre(3, 1, 2));
    EXPECT_THAT(std::tuple(data.TournamentFinishedTop3, data.TournamentFinishedTop3CurrentStreak,
                           data.TournamentFinishedTop3HighestStreak),
                testing::FieldsAre(6, 2, 3));
    // The highest is kept and the sum goes on: 40 + 70 + 70 + 30 = 210, with 70 counted both
    // times.
    for (const int score : {40, 70, 70, 30})
        TournamentMatch3Results::OnScoreSubmitted.Raise(score);
    EXPECT_EQ(data.HighestTournamentScore, 70);
    EXPECT_EQ(data.TotalScoreInTournaments, 210);
}

TEST_F(Challenges, TilesCountWhenTheyScore) {
    Start();
    // Declared before the tiles, which are given their addresses, so that they are destroyed after
    // them.
    TileProperties line, plain;
    line.m_tileType = TileType::VerticalLineBomb;
    plain.m_tileType = TileType::Tile;
    Tile first, second;
    first.SetProperties(&line);
    first.SetColour(TileColour2);
    second.SetProperties(&plain);
    second.SetColour(TileColour10);
    // The same events are raised once with scoring and once without. The counts of 1 below show
    // that the second round added nothing.
    for (const bool scoring : {true, false}) {
        Tile::TileRemoved.Raise(first, scoring);
        Tile::TileRemoved.Raise(second, scoring);
        TileSpawningInfo info;
        info.m_scoring = scoring;
        Board::OnSpawn.Raise(first, info);
    }
    MatchBombs::OnBombCombo.Raise(ComboOutcome::CrossExplosion, first, first);
    MatchBombs::OnBombCombo.Raise(ComboOutcome::SingleTileTap, first, first);
    const ChallengesData& data = GetData();
    // One removed bomb counts twice over, by its colour here and by its kind as a LineBomb below.
    // The vertical direction plays no part in that name.
    EXPECT_EQ(data.CollectedColourTiles.at("TileColour2"), 1);
    EXPECT_FALSE(data.CollectedColourTiles.contains("TileColour10"));
    EXPECT_EQ(data.SpecialTilesCollected.at("LineBomb"), 1);
    EXPECT_EQ(data.SpecialTilesMade.at("LineBomb"), 1);
    EXPECT_EQ(data.CombosMade.at("StripeStripe"), 1);
}

TEST_F(Challenges, TheWardrobeIsCounted) {
    ChallengesManager& manager = Start();
    EXPECT_EQ(manager.GetNumberOfAllOwnedItems(), 0);
    Give({{"Boots", 1}, {"Socks", 1}, {"Gown", 1}, {"Suit", 1}, {"Overall", 1}});
    EXPECT_EQ(manager.GetNumberOfAllOwnedItems(), 4)
        << "the suit suits two styles, socks are for everybody, no dance for overalls";
    // Counted after Give, as the result is a snapshot that all the queries below share.
    const OwnedItems owned = OwnedItems::Count();
    // "Any" takes the gown once and the suit once for each of its two tags, which makes 3. "Waltz"
    // takes one of each: the suit by its tag, the gown by its m_danceType.
    const std::pair<std::pair<const char*, const char*>, int> cases[] = {{{"Any", ""}, 4},          {{"Dresses", "Any"}, 3},
                                                                         {{"Dresses", "Waltz"}, 2}, {{"Dresses", "Jive"}, 0},
                                                                         {{"Shoes", ""}, 1},        {{"Hairstyles", ""}, 0}};
    for (const auto& [what, count] : cases) {
        Challenge challenge;
        challenge.Type = "WardrobeItems";
        challenge.ItemID = what.first;
        challenge.Attrib = what.second;
        EXPECT_EQ(GetChallengeStatistic(challenge, GetProfile(), owned), count) << what.first << " " << what.second;
    }
}

// The fixture has already written kChallenges to the same path, and that has no FunEvents. Finding
// one after reading therefore shows that WriteBundle replaced the file and kept the field.
TEST_F(Challenges, TheirFileKeepsWhatOnlyTheBackendReads) {
    AllChallenges all;
    all.FunEvents.emplace_back().Duration = 60;
    all.DailyChallenges.Hard.emplace_back().Duration = 5;
    ASSERT_TRUE(all.WriteBundle(m_folder));
    AllChallenges read;
    ASSERT_TRUE(FileUtil::ReadJSONFile(m_folder / "challenges/allChallenges.json", read));
    ASSERT_TRUE(read.FunEvents.size() == 1 && read.DailyChallenges.Hard.size() == 1);
    EXPECT_EQ(read.FunEvents[0].Duration, 60);
    EXPECT_EQ(read.DailyChallenges.Hard[0].Duration, 5);
}

TEST_F(Challenges, EachKindHasItsNumber) {
    // The counters get different numbers so that a mixed-up field shows. The 5 occurs twice, once
    // for Big2x2Bomb, which is expected to have no count even though the profile holds one.
    ChallengesData& data = GetData();
    data.CollectedColourTiles["TileColour3"] = 3;
    data.SpecialTilesCollected["Fish"] = 4;
    data.SpecialTilesMade["Fish"] = 5;
    data.SpecialTilesCollected["Big2x2Bomb"] = 5;
    data.CombosMade["ColourColour"] = 6;
    data.DanceBucketsUsed["TileColour1"] = 7;
    data.LevelsCompletedInChapter["Waltz"] = 8;
    data.SpinnersUsed = 9;
    data.TournamentsEntered = 10;
    data.BoughtWardrobeItem = true;
    Give({{"coins", 50}, {"danceStars", 12}});
    // The third number is what has been spent. SpendCoins has to report these 11 and not the 50
    // received above.
    Give({{"coins", 0, 11}});
    struct Case {
        const char *type, *item, *attribute;
        std::optional<int64_t> count; // none: nobody counts it
    };
    // No value means that the kind is unknown, while 0 means that it is counted but hasn't
    // happened, as with LoginFacebook. A flag counts as 0 or 1. Types, items and attributes are
    // matched whatever their case, and creating coloured tiles reads the same counter as
    // collecting them.
    const Case cases[] = {
        {"CollectTiles", "Tile", "TileColour3", 3},
        {"CollectTiles", "Fish", "", 4},
        {"CreateTiles", "Tile", "TileColour3", 3},
        {"CreateTiles", "Fish", "", 5},
        {"CreateTiles", "Unicorn", "", {}},
        {"collecttiles", "tile", "tilecolour3", 3},
        {"CollectTiles", "Big2x2Bomb", "", {}},
        {"CreateBombCombo", "ColourColour", "", 6},
        {"createbombcombo", "None", "", {}},
        {"UseBucket", "", "TileColour1", 7},
        {"CompleteLevelsInChapter", "", "Waltz", 8},
        {"UseSpinner", "", "", 9},
        {"EnterTournaments", "", "", 10},
        {"SpendCoins", "", "", 11},
        {"BuyCosmetic", "", "", 1},
        {"LoginFacebook", "", "", 0},
        {"OpenChest", "", "", {}},
    };
    for (const auto& [type, item, attribute, count] : cases) {
        Challenge challenge;
        challenge.Type = type;
        challenge.ItemID = item;
        challenge.Attrib = attribute;
        EXPECT_EQ(GetChallengeStatistic(challenge, GetProfile(), OwnedItems()), count) << type << " " << item;
    }
}

} // namespace

} // namespace game
