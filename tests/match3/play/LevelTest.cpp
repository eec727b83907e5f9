#include "engine/EngineTypes.h"
#include "framework/FrameworkTypes.h"
#include "match3/model/BoardGenerator.h"
#include "match3/model/ModelTypes.h"
#include "match3/play/LevelReplay.h"
#include "match3/play/PlayTypes.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using game::BoardGenerator;
using game::HeadlessLevel;
using game::InputMoveType;
using game::LevelRecord;
using game::LevelReplay;

namespace {

class Levels : public test::Game {
protected:
    Levels() {
        engine::RegisterEngineTypes();
        game::RegisterFrameworkTypes();
        game::RegisterMatch3ModelTypes();
        game::RegisterMatch3PlayTypes();
    }

    // The first move that the rules allow. False when there is none.
    static bool PlayAnyMove(HeadlessLevel& level) {
        for (int y = 0; y < level.GetDriver().GetBoard().Height(); ++y)
            for (int x = 0; x < level.GetDriver().GetBoard().Width(); ++x)
                for (const InputMoveType move : {InputMoveType::Right, InputMoveType::Down})
                    if (level.Play({.x = x, .y = y, .move = move}))
                        return true;
        return false;
    }
};

TEST_F(Levels, RepeatFromTheirRecords) {
    std::vector<uint64_t> played, repeated;
    {
        HeadlessLevel level(game::RecipePoolCache::LoadFromPoolName("Chapter1"), 0);
        ASSERT_TRUE(level.Begin(5));
        do
            played.push_back(game::HashBoard(level.GetDriver().GetBoard()));
        while (!level.IsOver() && PlayAnyMove(level));
        EXPECT_TRUE(level.IsOver());
    }
    const std::string record = BoardGenerator::RecordCode;
    SCOPED_TRACE(record);
    LevelReplay replay;
    LevelRecord::Error error;
    ASSERT_TRUE(replay.Read(record, error)) << error.what;
    for (bool goesOn = replay.Begin(); goesOn; goesOn = replay.Next())
        repeated.push_back(game::HashBoard(replay.GetLevel().GetDriver().GetBoard()));
    EXPECT_EQ(repeated, played);
    EXPECT_TRUE(replay.IsComplete());
}

} // namespace
