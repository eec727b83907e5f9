// Tables of a hundred players move without asking for memory.
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "engine/canvas/Canvas.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Window.h"
#include "services/SceneController.h"
#include "support/Allocations.h"
#include "support/PlayerFolder.h"
#include "tournaments/TournamentScreen.h"
#include "tournaments/friends/FacebookLeaderboard.h"
#include "tournaments/leaderboards/TournamentLeaderboard.h"

namespace {

// Plays two tournament tables of a hundred players in a hidden window and counts the allocations
// made while they move. The fixture registers the game's types and services, opens the window,
// starts a scene and draws until it has loaded, then leaves an empty canvas under which each test
// instantiates its table. Both tests run the same movement more than once and count only the last
// run.
constexpr int kPlayers = 100;

class TableCost : public test::PlayerFolder {
protected:
    TableCost() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
        EXPECT_TRUE(engine::Window::Open({.width = 54, .height = 96, .isHidden = true}));
        game::StartAt("Sample");
        test::Patience patience;
        // At least 60 frames are drawn, and more while a scene is still loading, until the
        // patience runs out.
        for (int i = 0; patience && (i < 60 || game::SceneController::IsLoading()); ++i)
            Draw();
        canvas = &engine::SceneObject::CreateWithRect("Tables");
        canvas->AddComponent<engine::Canvas>();
    }
    ~TableCost() override {
        engine::DestroyEverything();
        engine::Window::Close();
    }
    void Draw() {
        RunFrames();
        engine::Window::Show();
    }

    engine::SceneObject* canvas;
};

TEST_F(TableCost, OfAClimbIsNoMemory) {
    auto& table = engine::Asset<engine::Template>("FriendsTable")->InstantiateAs<game::FacebookLeaderboard>(canvas);
    table.GetObject().SetActive(true);
    // Overwritten in each frame of each round, so that only the third round reaches the check at
    // the end and the first two may allocate.
    uint64_t asked = 0;
    for (const int round : {1, 2, 3}) { // what comes into sight for the first time needs its place in the picture
        game::FacebookLeaderboard::Entries entries;
        for (int i = 0; i < kPlayers; ++i) {
            entries.push_back(std::make_shared<game::FacebookLeaderboardEntry>());
            entries.back()->Name = "Somebody " + std::to_string(i);
            entries.back()->Score = 20'000 - 150 * i;
        }
        game::FacebookLeaderboard::InsertPlayerInRightSpot(entries, 0);
        table.GenerateLeaderboard(entries, "level", false, false);
        table.SetupToAnimateWholeSequence(10'000);
        for (int i = 0; i < 40; ++i)
            Draw(); // the table comes in
        int frames = 0;
        const uint64_t before = test::CountAllocations();
        for (; table.IsAnimating() && frames < 2000; ++frames) { // the last frame ends its sound
            // Taken before the frame is drawn, so that whatever the last frame of the animation
            // asks for stays out of the count.
            asked = test::CountAllocations() - before;
            Draw();
        }
        // More than 60 frames show that the table really moved; 2000 would mean that the animation
        // never came to its end.
        EXPECT_GT(frames, 60) << round;
        EXPECT_LT(frames, 2000) << round;
    }
    EXPECT_EQ(asked, 0u);
}

TEST_F(TableCost, OfScrollingIsNoMemory) {
    const auto cup = std::make_shared<game::Leaderboard>();
    cup->Status = game::LeaderboardStatus::Entered;
    cup->Players.emplace(kPlayers);
    for (size_t i = 0; i < kPlayers; ++i) {
        (*cup->Players)[i].OstrelID = "bot-" + std::to_string(i);
        (*cup->Players)[i].Score = 900'000 - 1000 * int(i);
    }
    auto& screen = engine::Asset<engine::Template>("TournamentScreen")->InstantiateAs<game::TournamentScreen>(canvas);
    screen.StartRoutine(screen.GetTable()->GetPlayers(cup, nullptr));
    screen.ShowTable(*cup);
    auto* const list = screen.GetTable()->GetObject().GetComponentInChildren<engine::ScrollView>();
    uint64_t asked = 0;
    // Two equal passes of 200 frames: the first may still allocate, and the count starts with the
    // second.
    for (int frame = 0; frame < 400; ++frame) {
        if (frame == 200)
            asked = test::CountAllocations();
        // Runs from 1 at frame 0 down to 0.005 at frame 199, then jumps back to 1 at frame 200 for
        // the second pass.
        list->SetVerticalPosition(1 - float(frame % 200) / 200);
        Draw();
    }
    EXPECT_EQ(test::CountAllocations() - asked, 0u);
    EXPECT_LE(engine::GraphicsDevice::GetCounters().drawCalls, 10);
}

} // namespace
