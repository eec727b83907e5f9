#include "LevelTest.h"
#include "engine/data/SceneLoading.h"
#include "match3/play/BoardInput.h"
#include "ui/PopupManager.h"

#include <gmock/gmock.h>

using game::BoardManager;
using game::LevelRecord;

namespace {

// The scene of the game itself, with its board, goals and dancers.
class ShownLevel : public test::LevelTest {};

TEST_F(ShownLevel, PlaysLikeOneThatNobodySees) {
    Recorded recorded = ReadRecorded("Plain");
    ChooseLevel(recorded.record);
    engine::LoadScene("Game", engine::LoadMode::Single);
    RunFrames(5);
    const engine::Ref<BoardManager> driver = engine::FindComponentOfType<BoardManager>();
    ASSERT_TRUE(driver && driver->GetBoardView());
    RunSeconds(8); // the opening

    std::vector<uint64_t> seen{game::HashBoard(driver->GetBoard())};
    for (const LevelRecord::Action& each : recorded.record.actions) {
        const game::TileCoord to = game::MatchRules::GetX2Y2(each.x, each.y, each.move);
        game::BoardInput::OnScaledEndDrag.Raise(each.x, each.y, to.X, to.Y);
        RunSeconds(8);
        if (driver->GetBoardState() == BoardManager::BoardStateType::Idle)
            seen.push_back(game::HashBoard(driver->GetBoard()));
    }
    recorded.boards.pop_back(); // the last move wins, and the bonus phase follows
    EXPECT_EQ(seen, recorded.boards);
}

TEST_F(ShownLevel, IsNotLeftAfterItsEnd) {
    ChooseLevel(ReadRecorded("Plain").record);
    engine::LoadScene("Interface");
    engine::LoadScene("Game");
    RunFrames(5);
    const game::PopupManager& popups = *game::PopupManager::Instance();
    engine::FindObjectByName("Game")->FindChild("PausePopup")->SetActive(true);
    RunFrames(5);
    EXPECT_EQ(popups.GetPopupsCount(), 1u);
    BoardManager::OnLevelEnd.Raise(true);
    EXPECT_EQ(popups.GetPopupsCount(), 0u);
}

} // namespace
