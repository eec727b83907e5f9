#include "DiaryFixture.h"
#include "dance/TimeController.h"
#include "dance/TimeManager.h"
#include "diary/DiaryLevelInfoManager.h"
#include "diary/PolaroidLoadingScreen.h"
#include "diary/StoryContent.h"
#include "match3/levels/RecipePoolDatabase.h"

#include <algorithm>

namespace {

using DiaryRules = test::Diary;

TEST_F(DiaryRules, EachStarOfATaskIsALevelAndTheLastOneBringsTheRewards) {
    SetDay("2", 1, R"({"UID": "a", "Currency": "Stars", "Cost": 2, "Rewards": [{"Type": "Cosmetic", "ItemID": "hat"}]},
                      {"UID": "b", "Currency": "Coins", "Cost": 9}, {"UID": "c", "Currency": "Stars", "Cost": 0},
                      {"UID": "d", "Currency": "Stars", "Cost": 1, "Rewards": [{"Type": "Cosmetic", "ItemID": "bow"}]})");
    files["LevelPools/Hills.XML"] = R"(<Pool><Recipes type="list" valueType="Recipe">
        <Recipe preMatchBoosters="Locked"/><Recipe/></Recipes></Pool>)";
    const auto pools = std::make_shared<game::RecipePoolDatabase>();
    pools->m_chapterPools.push_back({.m_chapterId = "2", .m_storyPool = "Hills", .m_paddingPool = {}});
    const engine::Asset<game::RecipePoolDatabase> database(pools, "RecipePoolDatabase");
    Start();
    auto& levels = engine::SceneObject::Create("Levels").AddComponent<game::DiaryLevelInfoManager>();
    levels.SelectDay({"2", 1});
    std::string text;
    for (const auto& level : levels.GetLevels())
        text += std::to_string(level->DisplayedLevelNumber) + "/" + std::to_string(level->LevelInChapter) + ":" +
                (level->Rewards.empty() ? "" : level->Rewards.front().ItemID) + "," + level->LevelIDForScoring + "," +
                std::to_string(level->NextPreMatchBoosterLevel) + " ";
    EXPECT_EQ(text, "6/0:,Hills-1,7 7/1:hat,Hills-2,7 8/2:bow,Hills-1,9 ")
        << "the pool begins again, and boosters wait for the next level with them";
    EXPECT_FALSE(levels.GetLevelInfo(5));
    levels.ResetToNextLevel();
    EXPECT_TRUE(levels.GetLevelInfo(1)) << "the player's own day";
}

TEST_F(DiaryRules, TheClockShowsTheLatestMarkThatHasPassed) {
    const auto& place = engine::SceneObject::Create("Place").AddComponent<game::TimeManager>();
    using enum game::TimeOfDay;
    struct Case {
        int hour, minute;
        game::TimeOfDay expected;
    };
    for (const Case& each : {Case{0, 0, Night}, Case{5, 59, Night}, Case{6, 0, Morning}, Case{9, 0, Morning}, Case{12, 0, Midday},
                             Case{14, 59, Midday}, Case{15, 0, Afternoon}, Case{18, 0, Sunset}, Case{23, 30, Night}})
        EXPECT_EQ(place.GetTimeOfDay(std::chrono::minutes(each.hour * 60 + each.minute)), each.expected) << each.hour;
}

class Window final : public game::TimeController {
public:
    static void Describe(engine::Describer<Window>& type) { type.Base<TimeController>(); }
    void TriggerTimeEvents(game::TimeOfDay time) override { shown = time; }
    game::TimeOfDay shown = game::TimeOfDay::None;
};

TEST_F(DiaryRules, ANewDayBeginsAtItsHour) {
    SetDay("1", 1, R"({"UID": "a", "Currency": "Stars", "Cost": 1, "TimeOfDay": "Night"})");
    SetDay("1", 2, R"({"UID": "b", "Currency": "Stars", "Cost": 1, "TimeOfDay": "Morning"})");
    engine::SceneObject& place = engine::SceneObject::Create("Place");
    place.AddComponent<game::TimeManager>();
    const Window& window = place.AddComponent<Window>();
    Start();
    EXPECT_EQ(window.shown, game::TimeOfDay::Night);
    Progress().StartNextDiaryDay();
    EXPECT_EQ(window.shown, game::TimeOfDay::Morning);
}

TEST_F(DiaryRules, NoPhotoComesOnceMoreBeforeAllHaveBeenThere) {
    for (const auto& [photos, places] : {std::pair(3, 5), {3, 8}, {6, 4}, {1, 5}, {0, 5}, {40, 35}}) {
        const auto cards = game::PolaroidLoadingScreen::ChooseCards(size_t(photos), size_t(places), 4);
        ASSERT_EQ(cards.size(), size_t(photos ? places : 0)) << photos;
        std::vector<int> seen(size_t(photos), 0);
        for (const auto& card : cards) {
            ++seen.at(card.photo);
            EXPECT_TRUE(card.colour >= 0 && card.colour < 4);
        }
        if (photos > 0 && photos <= places)
            EXPECT_LE(std::ranges::max(seen) - std::ranges::min(seen), 1) << photos << " in " << places;
    }
}

TEST_F(DiaryRules, LikesGrowWithWhatThePlayerHasDoneAndWithTheDiary) {
    EXPECT_EQ(game::StoryDisplay::CountLikes(0), 0);
    game::ChallengesData& play = game::PlayerManager::CurrentProfile()->ChallengesData;
    play.TotalScoreInTournaments = 5000;
    play.TournamentFinishedTop3 = 2;
    play.TournamentsWon = 1;
    play.TournamentHighestWinStreak = 3;
    play.TournamentFinishedTop3HighestStreak = 2;
    play.DaysPlayed = 30;
    play.DaysPlayedInRow = 4;
    play.DailyChallengesCompleted = 12;
    play.TotalScoreInLevels = 9000;
    EXPECT_EQ(game::StoryDisplay::CountLikes(3), 2094);
    EXPECT_EQ(game::StoryDisplay::CountLikes(9), 2434) << "it stays popular";
}

} // namespace
