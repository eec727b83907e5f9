/*
 * Raises tile removals by hand and checks the points that the goal display of a cup makes of them.
 * The fixture describes a cup with 10 points for T1 and 5 for T2 and hands it to the display,
 * which listens to the removals. No board is played.
 */
#include "match3/play/BoardManager.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/Tile.h"
#include "support/TestGame.h"
#include "tournaments/level/TournamentObjectiveSet.h"
#include "tournaments/level/TournamentObjectiveSetRenderer.h"

#include "backend/Leaderboard.h"
#include "engine/display/Sprite.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/LevelTypes.h"

namespace {

// An empty sprite for any name, so that no picture has to be read.
std::shared_ptr<void> LoadNoSprite(std::string_view) {
    return std::make_shared<engine::Sprite>();
}

class CupScore : public test::Game {
protected:
    CupScore() {
        engine::SetAssetLoader<engine::Sprite>(&LoadNoSprite);
        game::RegisterLevelTypes();
        game::BoardGeneratorData::Load();
        game::Leaderboard cup;
        game::DownloadedTournamentDefinition definition;
        definition.Objectives = {{"T1", 10}, {"T2", 5}};
        cup.Definition = std::make_shared<game::DownloadedTournamentDefinition>(definition);
        display = &engine::SceneObject::Create("goals").AddComponent<game::TournamentObjectiveSetRenderer>();
        display->SetupObjectives(game::TournamentObjectiveSet(cup, 20));
    }
    // The generator is static and would otherwise give the next test a level and its factor.
    ~CupScore() override { game::BoardManager::Generator.reset(); }

    static void Remove(game::TileColour colour, int count, bool scoring = true) {
        game::Tile tile;
        tile.SetProperties(game::BoardProperties::ReferenceTiles->GetProperties(game::TileType::Tile));
        tile.SetColour(colour);
        for (int i = 0; i < count; ++i)
            game::Tile::TileRemoved.Raise(tile, scoring);
    }

    game::TournamentObjectiveSetRenderer* display;
};

TEST_F(CupScore, CountsWhatTheCupAsksFor) {
    Remove(game::TileColour1, 12);
    Remove(game::TileColour2, 9);
    Remove(game::TileColour3, 5);
    Remove(game::TileColour1, 5, false);
    EXPECT_EQ(display->GetTilesCollected(), 21);
    // 12 of T1 at 10 points and 9 of T2 at 5 make 120 + 45. The third colour is not asked for, and
    // the last five removals don't score.
    EXPECT_EQ(display->GetScore(false), 165);
    EXPECT_EQ(display->GetMultiplierIndex(), -1) << "no level, no factors";
    game::BoardManager::Generator = std::make_shared<game::BoardGenerator>();
    game::BoardManager::Generator->Bonus.ScoreMultiplier = 1.5f;
    // 165 times 1.5 is 247.5, which lies between 247 and 248.
    EXPECT_EQ(display->GetScore(true), 248) << "half a point goes to the even number";
    display->Clear();
    // After Clear the colour is no longer asked for, so removals add nothing.
    Remove(game::TileColour1, 3);
    EXPECT_EQ(display->GetScore(false), 0);
}

} // namespace
