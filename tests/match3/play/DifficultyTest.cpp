/*
 * Checks how won and lost levels become a handicap, and how that handicap alters the colours and
 * matches of new tiles. The fixture loads a player's profile, gives the generator a level whose
 * number a test can change, and creates the component under test. Play runs one level's worth of
 * calls: choose the level, apply the difficulty, report the result. What the component remembers
 * lies in the profile, so tests can read it, clear it, or let a second component take it up. Tests
 * of a fixed handicap set ReplayHandicap instead, which the base class resets.
 */
#include "LevelTest.h"
#include "engine/data/Template.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/play/MoveChoice.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <gmock/gmock.h>

using engine::SceneObject;
using game::ColourDistribution;
using game::DynamicDifficulty;
using game::Match3Settings;
using game::PlayerManager;

namespace {

// The same recipe stands for every level of the story: one that takes some moves.
class StoryLevel final : public game::BoardGenerator::RecipeGenerator {
public:
    // Builds a new DiaryLevelInfo for each call, so a later change of number leaves recipes
    // already handed out as they were.
    game::BoardGenerator::GeneratorRecipe Recipe() override {
        game::DiaryLevelInfo level;
        level.DisplayedLevelNumber = number;
        game::BoardGenerator::GeneratorRecipe recipe;
        recipe.m_recipePool = game::RecipePoolCache::LoadFromPoolName("Recorded");
        recipe.m_boardIndexWithinPool = 1;
        recipe.m_diaryLevel = std::make_shared<game::DiaryLevelInfo>(level);
        return recipe;
    }
    int number = 1;
};

class Difficulty : public test::LevelTest {
protected:
    Difficulty() {
        Match3Settings::Instance().DynamicDifficultyIntraSession = {};
        Match3Settings::Instance().DynamicDifficultyIntraLevel = {};
        PlayerManager::Instance();
        RunFrames(); // begins to load the profile
        PlayerManager::Instance()->GetDataSaver().FinishSaves();
        RunFrames(2);
        game::BoardManager::Generator = std::make_shared<game::BoardGenerator>();
        // The generator shares m_level with the fixture, which is how ChooseLevel can renumber it
        // afterwards.
        game::BoardManager::Generator->SetRecipeGenerator(m_level);
        difficulty = &SceneObject::Create("Difficulty").AddComponent<DynamicDifficulty>();
    }
    ~Difficulty() override { PlayerManager::Instance()->GetDataSaver().FinishSaves(); }

    void ChooseLevel(int number) {
        m_level->number = number;
        // Without this the generator would keep the setup of the level before, and with it the old
        // number.
        game::BoardManager::Generator->SetupValid = false;
        EXPECT_TRUE(game::BoardManager::Generator->CompleteSetup());
    }
    // The handicap afterwards.
    float Play(int number, bool win) {
        ChooseLevel(number);
        ColourDistribution colours = MakeColours();
        // The colours are thrown away; the call is here because a level applies its difficulty
        // before it has a result.
        difficulty->ApplyToColourDistribution(colours, m_random);
        difficulty->UpdateDifficulty(win);
        return difficulty->GetHandicap();
    }
    ColourDistribution MakeColours() {
        ColourDistribution colours;
        // Five colours out of five, so each gets a slot, in the order of the list: slot 2 is
        // colour 3, slot 4 is colour 7.
        colours.ChooseColours(m_random, 5, std::vector{1, 2, 3, 4, 7}, {}, {});
        return colours;
    }

    engine::Ref<DynamicDifficulty> difficulty;

private:
    std::shared_ptr<StoryLevel> m_level = std::make_shared<StoryLevel>();
    game::SeededRandom m_random;
};

TEST_F(Difficulty, FollowsThePlayersResults) {
    EXPECT_EQ(difficulty->GetHandicap(), 0) << "of a new player";
    // Each loss on the same level takes one more off, down to -6, where the seventh changes
    // nothing.
    for (const float handicap : {-1, -2, -3, -4, -5, -6, -6})
        EXPECT_EQ(Play(1, false), handicap);
    Play(1, true);
    // The -6 belonged to level 1. On level 2 only the session's win, 0.5, and the long run of
    // losses, -0.175, are left.
    ChooseLevel(2);
    EXPECT_NEAR(difficulty->GetHandicap(), 0.5f - 0.175f, 0.001f) << "one win in this session, after seven losses";
    EXPECT_LT(Play(1, true), 0) << "who plays a level again gets help";
    // Level 1 had been won before, so its second win adds nothing here: the sum is still 0.325.
    ChooseLevel(2);
    EXPECT_NEAR(difficulty->GetHandicap(), 0.5f - 0.175f, 0.001f) << "but not in the next one";
}

TEST_F(Difficulty, ARecordRepeatsTheHelpThatWasGiven) {
    // Help that comes after a tenth of the moves, those of the outfit included.
    Match3Settings::Instance().DynamicDifficultyAutomatch.m_easyCurve = engine::AnimationCurve::FromTo(0.1f, 1, 0.11f, 5);
    // Six losses bring the handicap to -6, the number expected in the code below.
    for (int i = 0; i < 6; ++i)
        Play(1, false);
    ChooseLevel(1);
    // Set between the setup and the level's start. These moves change when a tenth of all moves is
    // reached, so a replay that lost them would give its help at another move.
    game::BoardManager::Generator->Bonus.ExtraMoves = 20;
    SceneObject& level = engine::Asset<engine::Template>("HeadlessLevel")->Instantiate();
    RunFrames();
    std::string code; // begins as the log has it
    for (const std::string& line : TakeLog())
        if (line.starts_with("Level "))
            code = line.substr(6);
    auto& driver = *level.GetComponent<game::BoardManager>();
    game::SeededRandom random;
    // The board before the first move counts too: five moves make six hashes.
    std::vector<uint64_t> played{game::HashBoard(driver.GetBoard())};
    for (int i = 0; i < 5; ++i) {
        const auto move = game::ChooseMove(driver, *level.GetComponent<game::Match3ObjectiveSet>(), random);
        const game::TileCoord to = game::MatchRules::GetX2Y2(move->x, move->y, move->move);
        driver.HandleBoardDrag(move->x, move->y, to.X, to.Y);
        driver.EachFrame();
        played.push_back(game::HashBoard(driver.GetBoard()));
    }
    EXPECT_THAT(code, testing::EndsWith(":-6:*00D"));
    // The logged line was written before any move, so the moves come from RecordCode, read from
    // four characters short of that line's length.
    code += game::BoardGenerator::RecordCode.substr(code.size() - 4);
    engine::DestroyNow(&level);
    // With the losses forgotten, the replay can take the -6 from nowhere but the record.
    PlayerManager::Instance()->GetPlayerProfile()->DynamicDifficultyState = {};

    game::LevelReplay replay;
    game::LevelRecord::Error error;
    ASSERT_TRUE(replay.Read(code, error)) << error.what;
    std::vector<uint64_t> repeated;
    // Begin shows the first board and each Next the one after a move, which gives the same six as
    // above. Comparing the whole lists also catches a replay that stops early or runs on.
    for (bool goesOn = replay.Begin(); goesOn; goesOn = replay.Next())
        repeated.push_back(game::HashBoard(replay.GetLevel().GetDriver().GetBoard()));
    EXPECT_EQ(repeated, played);
}

TEST_F(Difficulty, ARowOfWinsFadesWithTime) {
    const auto& state = PlayerManager::Instance()->GetPlayerProfile()->DynamicDifficultyState;
    // A new level each time, since a level won again would not count. At half a point a win seven
    // would make 3.5, but the sum stops at 3.
    for (int level = 1; level <= 7; ++level)
        Play(level, true);
    EXPECT_EQ(state.m_intraSessionHandicap, 3);
    // A new component stands for the next start of the game: it finds the state in the profile and
    // lets it fade by the time that has passed. The hours of the calls add up.
    const auto comeBackAfter = [&](std::chrono::hours hours) {
        time.utc += hours;
        SceneObject::Create("Later").AddComponent<DynamicDifficulty>();
        return state.m_intraSessionHandicap;
    };
    EXPECT_FLOAT_EQ(comeBackAfter(std::chrono::hours(5)), 2);
    EXPECT_FLOAT_EQ(comeBackAfter(std::chrono::hours(-50)), 2) << "the clock was set back";
    // The clock is now 21 hours behind where it began (5 - 50 + 24), yet a whole day counts,
    // because the start before took the clock that was set back as its new beginning.
    EXPECT_EQ(comeBackAfter(std::chrono::hours(24)), 0);
}

TEST_F(Difficulty, ColoursOfTheOutfitComeMoreOften) {
    const DynamicDifficulty::DressChoiceInstantMessageParameters outfit(game::TileColour3, game::TileColour7);
    EXPECT_TRUE(game::InstantMessageSystem::SendMessage("DRESS_CHOICE_DIFFICULTY", &outfit));
    // Each row adds up to 5, the chance of five equal colours: 1.5 + 1.2 + 2.3, for example. What
    // the two colours of the outfit gain, the other three lose.
    for (const auto& [handicap, best, worn, sumOfOthers] :
         {std::tuple(-10.0f, 1.5f, 1.2f, 2.3f), {0.0f, 1.25f, 1.1f, 2.65f}, {10.0f, 1.0f, 1.0f, 3.0f}}) {
        DynamicDifficulty::ReplayHandicap = handicap;
        ColourDistribution colours = MakeColours();
        game::SeededRandom random;
        difficulty->ApplyToColourDistribution(colours, random);
        const auto& slots = colours.m_colours;
        EXPECT_FLOAT_EQ(slots[2].m_chance, best);
        EXPECT_FLOAT_EQ(slots[4].m_chance, worn);
        EXPECT_FLOAT_EQ(slots[0].m_chance + slots[1].m_chance + slots[3].m_chance, sumOfOthers);
    }
}

// The handicap picks a place between the constant curves of LevelTest, 1 in the middle and 3 at
// the easy end, and that is an index into {0, 1, 2, 4}. At -10 it is 3, which gives 4; at -5 it is
// halfway, 2, which gives 2. As the curves are flat, the 0.5 has no influence.
TEST_F(Difficulty, NewTilesMatchForThoseWhoStruggle) {
    const auto evaluate = [&](float handicap) {
        DynamicDifficulty::ReplayHandicap = handicap;
        return difficulty->EvaluateAutoMatch(0.5f);
    };
    EXPECT_EQ(evaluate(-10), 4);
    EXPECT_EQ(evaluate(-5), 2);
    EXPECT_EQ(evaluate(0), 1);
    EXPECT_EQ(evaluate(10), 0);
    // With an empty table there is no entry to pick, and the answer is 0.
    Match3Settings::Instance().DynamicDifficultyAutomatch.m_autoMatches.clear();
    EXPECT_EQ(evaluate(-10), 0);
}

} // namespace
