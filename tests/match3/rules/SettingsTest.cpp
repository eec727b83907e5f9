/*
 * Pins numbers that stored levels and the economy rest on: the draws of the seeded generator,
 * prices and dance settings from the settings singleton, and scores. The generator tests build
 * their own generators, while the others run inside the game fixture. Expected values are written
 * out, so a change of data or formula shows here.
 */
#include "match3/rules/Match3Settings.h"
#include "match3/rules/SeededRandom.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using game::FloatyScore;
using game::FloatyScoreReason;
using game::Match3Settings;
using game::SeededRandom;
using game::TileType;
using testing::ElementsAre;

namespace {

class Match3SettingsTest : public test::Game {};

std::vector<int> FirstNumbers(int seed) {
    SeededRandom random(seed);
    // Braces evaluate from left to right, so the list keeps the order of the draws.
    return {random.Next(), random.Next(), random.Next()};
}

// Levels are stored as seeds: these numbers may never change.
TEST(SeededRandom, RepeatsItsNumbersForGood) {
    EXPECT_THAT(FirstNumbers(0), ElementsAre(1559595546, 1755192844, 1649316166));
    EXPECT_THAT(FirstNumbers(42), ElementsAre(1434747710, 302596119, 269548474));
    // The sign of a seed doesn't count. The smallest int has no positive twin and shares the
    // numbers of the largest.
    EXPECT_EQ(FirstNumbers(-42), FirstNumbers(42));
    EXPECT_EQ(FirstNumbers(std::numeric_limits<int>::min()), FirstNumbers(std::numeric_limits<int>::max()));
    for (const int seed : {161803398, 161803399, 1000000007, 2147483646}) {
        SeededRandom random(seed);
        for (int i = 0; i < 1000; ++i) {
            const int number = random.Next(3, 8);
            ASSERT_TRUE(number >= 3 && number < 8) << "seed " << seed;
        }
    }
}

TEST(SeededRandom, AnEmptyRangeTakesANumberToo) {
    SeededRandom a(7), b(7);
    EXPECT_EQ(a.Next(5, 5), 5);
    // The empty range has cost a one draw, so b spends one too to stay in step.
    b.Next();
    EXPECT_EQ(a.Next(), b.Next());
}

TEST_F(Match3SettingsTest, ComeFromTheEconomyBundle) {
    const Match3Settings& settings = Match3Settings::Instance();
    EXPECT_THAT(settings.PaidMovesPricing, ElementsAre(100, 160, 240));
    EXPECT_EQ(settings.GetOffBoardBoosterPurchase(10)->m_currencyAmount, 210);
    EXPECT_EQ(settings.GetOffBoardBoosterPurchase(2), nullptr);
    // Unlike an unknown purchase, an unknown dance gives no null.
    ASSERT_TRUE(settings.GetDanceBucketSettings("A dance nobody knows"));
    EXPECT_EQ(settings.GetDanceBucketSettings("A dance nobody knows")->m_dance, "");
}

TEST_F(Match3SettingsTest, ScoresGrowWithTheCascade) {
    EXPECT_EQ(FloatyScore::GetScore(FloatyScoreReason::ThreeTileMatch, TileType::None, 1), 120);
    // Eight steps more add 60, so the score is no multiple of the step: that would be 1080.
    EXPECT_EQ(FloatyScore::GetScore(FloatyScoreReason::ThreeTileMatch, TileType::None, 9), 180);
    EXPECT_EQ(FloatyScore::GetScore(FloatyScoreReason::SpawnTile, TileType::ColourBomb, 0), 300);
    EXPECT_EQ(FloatyScore::GetScore(FloatyScoreReason::SpawnTile, TileType::Tile, 0), 0);
}

} // namespace
