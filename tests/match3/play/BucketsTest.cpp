/*
 * Fills the dance buckets of a headless level by real moves and checks when they can be pressed,
 * how their sizes grow and when the player is reminded of a full one. The fixture sets the shared
 * settings before the level begins; Fill then plays chosen moves until a bucket is full. Presses
 * are level actions, so a record can repeat them.
 */
#include "LevelTest.h"
#include "dance/DanceBucketManager.h"
#include "match3/play/MoveChoice.h"
#include "match3/rules/Match3Settings.h"
#include "match3/rules/SeededRandom.h"

#include <gmock/gmock.h>

using game::BoardGenerator;
using game::DanceBucket;
using game::DanceBucketManager;
using game::HeadlessLevel;
using game::LevelRecord;

namespace {

class Buckets : public test::LevelTest {
protected:
    Buckets() {
        // The first bucket needs 4 tiles the first time and 9 after it has been used.
        game::Match3Settings::Instance().DanceBucketDanceSettings = {
            {"", {{"TileColour1", "RowSweep", {4, 9}}, {"TileColour2", "Nothing", {4}}}}};
        game::LevelBuckets::NextSteps = {game::DanceType::Waltz, 1};
        EXPECT_TRUE(level->Begin(1));
        buckets = dynamic_cast<DanceBucketManager*>(level->GetDriver().GetBuckets().Get());
    }

    // Until the first bucket is full.
    void Fill() {
        // The fixed seed makes the same moves fill the bucket on every run.
        game::SeededRandom random(1);
        while (!buckets->HasFullBucket() && !level->IsOver())
            ASSERT_TRUE(level->Play(*game::ChooseMove(level->GetDriver(), level->GetObjectives(), random)));
        ASSERT_FALSE(level->IsOver());
    }
    bool Press(int bucket) { return level->Play({.kind = LevelRecord::ActionKind::DressBooster, .number = bucket}); }
    DanceBucket& Get(size_t bucket) { return *buckets->GetDanceBuckets()[bucket]; }

    std::optional<HeadlessLevel> level{std::in_place, game::RecipePoolCache::LoadFromPoolName("Recorded"), 0};
    DanceBucketManager* buckets = nullptr;
};

TEST_F(Buckets, FireOnceWhenFullAndCostNoMove) {
    EXPECT_FALSE(Press(0));
    Fill();
    const int moves = level->GetMoves().GetTotalMovesRemaining();
    EXPECT_TRUE(Press(0));
    EXPECT_EQ(level->GetMoves().GetTotalMovesRemaining(), moves);
    // The tiles set off by the press may have filled bucket 0 again, in which case pressing it
    // would rightly work, so it is passed over.
    for (const int bucket : {0, 1, 2, -1}) // empty again, not learnt, not there
        if (!Get(0).Full() || bucket != 0)
            EXPECT_FALSE(Press(bucket)) << bucket;
    Get(0).Reset();
    // Five tiles are enough for the first size, 4. After the use the second size counts, and 8
    // stays below 9.
    Get(0).TileEvent(5);
    EXPECT_TRUE(Get(0).Full()); // the next attempt begins with the first size
    Get(0).Use();
    Get(0).TileEvent(8);
    EXPECT_FALSE(Get(0).Full());
}

TEST_F(Buckets, AreRepeatedFromRecords) {
    Fill();
    ASSERT_TRUE(Press(0));
    // Board and code are saved first, since the level is destroyed before the replay begins its
    // own.
    const uint64_t board = game::HashBoard(level->GetDriver().GetBoard());
    const std::string code = BoardGenerator::RecordCode;
    level.reset();
    game::LevelReplay replay;
    LevelRecord::Error error;
    ASSERT_TRUE(replay.Read(code, error)) << error.what;
    ASSERT_TRUE(replay.Begin());
    while (replay.Next()) {
    }
    EXPECT_TRUE(replay.IsComplete()) << code;
    EXPECT_EQ(game::HashBoard(replay.GetLevel().GetDriver().GetBoard()), board);
}

TEST_F(Buckets, WhoLeavesOneUnusedIsRemindedAfterTwoMoves) {
    class Listener final : public engine::Object {
    public:
        void Hear() { ++times; }
        int times = 0;
    } listener;
    DanceBucket::OnLeftUnused.Add(engine::Bind<&Listener::Hear>(&listener));
    Fill();
    game::SeededRandom random(2);
    for (int move = 0; move < 3; ++move) {
        Get(0).TileEvent(1);
        // The tile comes before the move, so the third round, move 2, is the first with two moves
        // behind it. The exchange sets the count back, so each round judges only its own reminder.
        EXPECT_EQ(std::exchange(listener.times, 0) > 0, move == 2) << "after " << move;
        ASSERT_TRUE(level->Play(*game::ChooseMove(level->GetDriver(), level->GetObjectives(), random)));
    }
    Get(0).Reset(); // the level begins anew
    listener.times = 0;
    Get(0).TileEvent(1);
    EXPECT_EQ(listener.times, 0);
    // The listener lives on the stack and the event does not, so it must be taken off here.
    DanceBucket::OnLeftUnused.Remove(engine::Bind<&Listener::Hear>(&listener));
}

} // namespace
