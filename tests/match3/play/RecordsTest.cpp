#include "LevelTest.h"

#include <gmock/gmock.h>

using game::LevelRecord;
using game::LevelReplay;

namespace {

class Records : public test::LevelTest {};

class RecordedLevel : public test::LevelTest, public testing::WithParamInterface<std::string> {};

TEST_P(RecordedLevel, PlaysAsItDid) {
    const Recorded recorded = ReadRecorded(GetParam());
    LevelReplay replay;
    LevelRecord::Error error;
    ASSERT_TRUE(replay.Read(recorded.code, error)) << error.what;
    std::vector<uint64_t> played;
    for (bool goesOn = replay.Begin(); goesOn; goesOn = replay.Next())
        played.push_back(game::HashBoard(replay.GetLevel().GetDriver().GetBoard()));
    EXPECT_TRUE(replay.IsComplete());
    EXPECT_EQ(played, recorded.boards);
}
INSTANTIATE_TEST_SUITE_P(, RecordedLevel, testing::Values("Plain", "Threats", "Spreaders", "Lost"));

// With the boards and threats that it names.
TEST_F(Records, MayBeOfALevelOfTheGame) {
    LevelReplay replay;
    LevelRecord::Error error;
    ASSERT_TRUE(replay.Read("Chapter5:504:2:0:1::0:", error)) << error.what;
    EXPECT_TRUE(replay.Begin());
}

TEST_F(Records, TellWhereTheyAreWrong) {
    const struct {
        const char* code;
        size_t position;
    } cases[] = {
        {"", 0},
        {"Recorded:1:2", 11},
        {"Recorded:x:2:0:1::0:", 9},
        {"Recorded:1:99999999999:0:1::0:", 11},
        {"Recorded:1:2:11:1::0:", 21},
        {"Recorded:1:2:0:1::0:3", 21},
        {"Recorded:1:2:0:1::0:34B34J", 25},
        {"Recorded:1:2:0:1::0:34!~0", 23},
        {"Recorded:1:2:0:1::0:+3", 21},
        {"Recorded:1:2:0:1::0:34%G", 23},
        {"Recorded:1:2:0:1::0:*37", 23},
        {"Nowhere:1:2:0:1::0:34B", 0},
        {"Recorded:77:2:0:1::0:34B", 9},
    };
    failOnErrors = false;
    for (const auto& each : cases) {
        LevelRecord::Error error;
        EXPECT_FALSE(LevelReplay().Read(each.code, error)) << each.code;
        EXPECT_EQ(error.position, each.position) << each.code << ": " << error.what;
    }
}

TEST_F(Records, KeepEveryAction) {
    const std::string code = "Recorded:12:345:3:2:LineBoost:-2.5:*37234B34I00c12!$4F+256%:";
    LevelRecord record;
    LevelRecord::Error error;
    ASSERT_TRUE(record.Read(code, error)) << error.what;
    std::string written = record.WriteHead() + record.WriteOutfit();
    for (const LevelRecord::Action& action : record.actions)
        written += LevelRecord::Write(action);
    EXPECT_EQ(written, code);
}

} // namespace
