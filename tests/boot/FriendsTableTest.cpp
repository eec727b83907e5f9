// The table of friends after a level: the player's row climbs from the bottom to its place.
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/levels/PoolLevel.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "support/PlayerFolder.h"
#include "tournaments/friends/FacebookBotsManager.h"
#include "tournaments/friends/FacebookLeaderboard.h"

#include <gmock/gmock.h>

using game::LeaderboardPlayer;
using testing::ElementsAre;

namespace {

// Every test begins in the menu, with a known player id and one table made from its template. Fill
// gives the table made-up scores, the test moves it, and GetScores reads the result back from
// where the rows stand on the screen.
class FriendsTable : public test::PlayerFolder {
protected:
    FriendsTable() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
        // There must be a game before the next line can ask for its current profile.
        game::StartAt("Menu");
        game::PlayerManager::CurrentProfile()->OstrelID = "ada";
        table = &engine::Asset<engine::Template>("FriendsTable")->InstantiateAs<game::FacebookLeaderboard>(nullptr);
        table->GetObject().SetActive(true);
    }

    // With the player at the end, unless she has points already.
    void Fill(std::vector<int64_t> others = {900, 700, 500, 500, 300, 100}, int64_t own = 0) {
        game::FacebookLeaderboard::Entries entries;
        for (const int64_t score : others) {
            entries.push_back(std::make_shared<game::FacebookLeaderboardEntry>());
            entries.back()->Score = score;
        }
        // With own at 0 she lands below the 100, which makes seven rows; with 500 under a list of
        // 900s she lands right after the last of them.
        game::FacebookLeaderboard::InsertPlayerInRightSpot(entries, own);
        table->GenerateLeaderboard(entries, "level", false, false);
    }

    // From the top of the list to its end.
    std::vector<int64_t> GetScores() const {
        // The rows are ordered by their height on the screen and not by their place in the list,
        // so a row that says one position and stands at another is found out.
        std::vector<const LeaderboardPlayer*> rows;
        for (const auto& row : table->GetRows())
            rows.push_back(row.Get());
        // A larger y is higher up, so the greatest comes first and index 0 is the top.
        std::ranges::sort(rows, std::greater(),
                          [](const LeaderboardPlayer* row) { return row->GetTransform().GetLocalPosition().y; });
        std::vector<int64_t> scores;
        for (size_t i = 0; i < rows.size(); ++i) {
            EXPECT_EQ(rows[i]->GetCurrentPosition(), int(i));
            scores.push_back(rows[i]->GetCurrentPoints());
        }
        return scores;
    }

    game::FacebookLeaderboard* table;
};

// Each turn fills the same table again and lets the climb run for some frames before it is cut.
// With 0 it is skipped before its first frame, with 1000 it has to arrive by itself, and the end
// must look the same.
TEST_F(FriendsTable, TheClimbEndsWhereTheScoreBelongsWheneverItIsCutShort) {
    for (const int frames : {0, 1, 2, 20, 40, 60, 80, 1000}) {
        Fill();
        table->SetupToAnimateWholeSequence(500);
        for (int i = 0; i < frames && table->IsAnimating(); ++i)
            RunFrames();
        // Only the longest run asks this; in the shorter ones a climb that still goes on is
        // expected, and is skipped below.
        EXPECT_FALSE(table->IsAnimating() && frames == 1000) << "it never arrives";
        if (table->IsAnimating())
            table->SkipAnimation();
        RunFrames(2);
        EXPECT_FALSE(table->IsAnimating());
        EXPECT_THAT(GetScores(), ElementsAre(900, 700, 500, 500, 500, 300, 100)) << "after " << frames << " frames";
        // Her row stays the last of the list while its position changes: 900 is at 0, 700 at 1,
        // and her 500 at 2, above the two others with 500.
        EXPECT_EQ(table->GetRows().back()->GetCurrentPosition(), 2) << "she comes before those with the same score";
    }
}

TEST_F(FriendsTable, WithoutAClimbThePlayersRowIsInSightToo) {
    const engine::RectTransform& view = *table->GetObject().FindChild("Players")->FindRect();
    for (const int place : {0, 15, 30}) {
        // As many rows of 900 as place says stand before her 500, so her index is place itself;
        // with 0 she is alone.
        Fill(std::vector<int64_t>(size_t(place), 900), 500);
        table->SetupToAppear();
        RunFrames(100);
        // Corner 0 is at the lower edge and corner 1 at the upper one, so both edges of her row
        // must lie within the view.
        const auto row = table->GetRows()[size_t(place)]->GetRect().GetWorldCorners(), frame = view.GetWorldCorners();
        EXPECT_TRUE(row[0].y >= frame[0].y && row[1].y <= frame[1].y) << "place " << place;
    }
}

TEST_F(FriendsTable, TheGameMayEndWhileAnothersDressIsShown) {
    for (test::Patience patience; patience && !game::FacebookBotsManager::Instance();)
        RunFrames();
    RunFrames(2); // the other dancers get their names
    const auto generator = std::make_shared<game::BoardGenerator>();
    generator->SetRecipeGenerator(std::make_shared<game::PoolLevel>(game::RecipePoolCache::LoadFromPoolName("Chapter1"), 0));
    ASSERT_TRUE(generator->CompleteSetup());
    const auto level = std::make_shared<game::DiaryLevelInfo>();
    // The same id as the score below is kept under, so that the table finds it.
    level->LevelIDForScoring = "level";
    // Since she is last, row 0 belongs to somebody else, and choosing it asks for another's dress.
    game::PlayerManager::CurrentProfile()->LevelScores.SetScore({{1, 1}, "level"}); // the last of all
    table->SetupDressRecommendationLeaderboard(generator, level, "Classic");
    EXPECT_TRUE(table->SelectPlayer(0));
    RunSeconds(2);
    // Everything goes while that dress is still up; the test passes if this ends without a crash.
    engine::DestroyEverything();
}

} // namespace
