/*
 * Plays the road of levels from the first one to beyond the last, by losing on purpose and by
 * writing scores straight into the profile. EndLevel sends the message of a lost level, gives the
 * game 20 frames to bring the next, and returns the number shown there.
 */
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "engine/data/SceneLoading.h"
#include "framework/InstantMessageSystem.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "support/PlayerFolder.h"

#include <fmt/format.h>

namespace {

class LevelRoadTest : public test::PlayerFolder {
protected:
    int EndLevel() {
        game::InstantMessageSystem::SendMessage("Match3Failed");
        RunFrames(20);
        return GetLevel();
    }
    static int GetLevel() { return game::BoardManager::Generator->DiaryLevel()->DisplayedLevelNumber; }
};

TEST_F(LevelRoadTest, TheStoryBeginsAgainAfterItsLastLevel) {
    game::RegisterGameTypes();
    game::ConnectGameServices();
    game::PlayerManager& players = *game::PlayerManager::Instance();
    RunFrames(); // begins to load the profile
    // Waits for the loading that the frame before has begun, so that the scenes start with a
    // finished profile.
    players.GetDataSaver().FinishSaves();
    engine::LoadScene("Interface");
    engine::LoadScene("Start");
    RunFrames(5);
    EXPECT_EQ(GetLevel(), 1);
    EXPECT_EQ(EndLevel(), 1) << "a lost one comes again";
    for (int chapter = 1; chapter < 10; ++chapter)
        for (int level = 1; level < 100; ++level) {
            // Nine chapters of 99 levels make 891 scores, so no level of them is left unplayed.
            game::SavedLevelScores::LevelScoreWithID score;
            score.Level = fmt::format("Chapter{}-{}", chapter, level);
            score.Score = score.Stars = 1;
            players.GetPlayerProfile()->LevelScores.SetScore(score);
        }
    EXPECT_EQ(EndLevel(), 2);
    EXPECT_EQ(EndLevel(), 3);
    // The generator is a static member and would outlive the test with its level.
    game::BoardManager::Generator.reset();
}

} // namespace
