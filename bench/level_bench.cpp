// What a level costs a frame without drawing, how often it takes memory, and how many calls draw it.
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "dance/AnimControlMain.h"
#include "dance/DanceBucketManager.h"
#include "engine/core/Frame.h"
#include "engine/data/Files.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Window.h"
#include "fashion/CharacterCostumeSwapper.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/PoolLevel.h"
#include "match3/play/BoardInput.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/rules/MatchRules.h"
#include "support/Allocations.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <thread>

namespace {

using game::BoardManager;

// One frame's share of game time. Each frame run here moves the game on by a sixtieth of a second,
// however long it really takes.
constexpr double kFrameSeconds = 1.0 / 60;

// Opens one level from nothing and returns its board manager once it has settled. The returned
// reference holds until the next call, which begins with DestroyEverything.
BoardManager& OpenLevel(int number) {
    engine::DestroyEverything();
    game::BoardGeneratorData::Load();
    BoardManager::Generator = std::make_shared<game::BoardGenerator>();
    // Level numbers count from 1 and this argument from 0, so OpenLevel(5) passes 4.
    BoardManager::Generator->SetRecipeGenerator(
        std::make_shared<game::PoolLevel>(game::RecipePoolCache::LoadFromPoolName("Chapter1"), number - 1));
    BoardManager::Generator->CompleteSetup();
    // The seed is the same for each opening, so that runs can be compared with one another.
    BoardManager::ReplaySeed = 1;
    game::LevelBuckets::NextSteps = {game::DanceType::Waltz, 5};
    game::StartAt("Game");           // with the couple and their stage
    // 1200 frames are 20 seconds of game time. The booster choice is answered at frame 600, ten
    // seconds in; if no popup is there at that moment, nothing is pressed.
    for (int i = 0; i < 1200; ++i) { // the opening
        if (auto* const choice = engine::FindComponentOfType<game::BoosterChoicePopup>(); choice && i == 600)
            choice->ContinueButtonPressed();
        engine::RunFrame(kFrameSeconds);
    }
    // The buckets exist only once the scene runs, so this comes after the opening. The 300 frames
    // that follow, five seconds, keep the effects of filling them out of the measurement.
    for (const auto& bucket : engine::FindComponentOfType<game::DanceBucketManager>()->GetDanceBuckets())
        bucket->Fill(); // they turn round
    for (int i = 0; i < 300; ++i)
        engine::RunFrame(kFrameSeconds);
    return *engine::FindComponentOfType<BoardManager>();
}

// Takes the first pair of horizontal neighbours, row by row from y = 0, that the rules let swap,
// and raises the event of a finished drag for it. Without such a pair nothing is raised and the
// frame runs without a move.
void PlayAnyMove(BoardManager& level) {
    game::Board& board = level.GetBoard();
    for (int y = 0; y < board.Height(); ++y)
        for (int x = 0; x + 1 < board.Width(); ++x)
            if (game::MatchRules::CanSwapTiles(board, x, y, x + 1, y) != game::SwapType::None)
                return game::BoardInput::OnScaledEndDrag.Raise(x, y, x + 1, y);
}

// Runs one frame for each iteration. With a player it makes a move whenever the board is idle;
// null leaves the board alone.
void Measure(benchmark::State& state, BoardManager* player) {
    uint64_t allocations = 0;
    for (auto _ : state) {
        if (player && player->GetBoardState() == BoardManager::BoardStateType::Idle)
            PlayAnyMove(*player);
        // The count begins after the move was raised, so what raising it allocates is left out,
        // though its time is measured.
        const uint64_t before = test::CountAllocations();
        engine::RunFrame(kFrameSeconds);
        allocations += test::CountAllocations() - before;
    }
    // kAvgIterations divides the sum by the iterations: 500 allocations in 250 frames show as 2.
    state.counters["allocations"] = benchmark::Counter(double(allocations), benchmark::Counter::kAvgIterations);
    // The draw calls come from one more frame after the timed loop. Because main has drawing only
    // on request, the picture must be asked for before that frame runs.
    engine::Window::AskForPicture();
    engine::RunFrame(kFrameSeconds);
    engine::Window::Show();
    state.counters["draw calls"] = engine::GraphicsDevice::GetCounters().drawCalls;
}

void LevelAtRest(benchmark::State& state) {
    OpenLevel(int(state.range(0)));
    Measure(state, nullptr);
}
// The arguments are level numbers. With a fixed number of iterations the library needs no trial
// runs to find one, and these would each open the level again.
BENCHMARK(LevelAtRest)->Arg(1)->Arg(24)->Arg(34)->Iterations(250)->Unit(benchmark::kMicrosecond); // before the first hint

void LevelInPlay(benchmark::State& state) {
    Measure(state, &OpenLevel(int(state.range(0))));
}
BENCHMARK(LevelInPlay)->Arg(5)->Iterations(600)->Unit(benchmark::kMicrosecond);

// Another dance with its motions and its partner's clothes: no frame may be long for it. One for each change.
void ChangeOfDance(benchmark::State& state) {
    using enum game::DanceType;
    // No dance equals the one after it, nor the last one the first, so each step round the list is
    // a change. 18 iterations go round the nine twice.
    constexpr game::DanceType kDances[] = {Jive, Tango, Salsa, Quickstep, Waltz, Charleston, Breakdance, Jazz, ChaCha};
    OpenLevel(5);
    game::AnimControlMain& couple = *game::AnimControlMain::Instance();
    std::chrono::duration<double, std::milli> longest{0};
    size_t next = 0;
    for (auto _ : state) {
        couple.LoadDance(kDances[next++ % std::size(kDances)], game::AnimControlMain::DancePriority_Replay);
        // At least 60 frames, and more for as long as the dance loads or clothes are swapped, so
        // that late work falls into the same change.
        for (int frame = 0; frame < 60 || couple.LoadingDance() || game::CharacterCostumeSwapper::IsAnySwapping(); ++frame) {
            const auto start = std::chrono::steady_clock::now();
            engine::RunFrame(kFrameSeconds);
            // Only RunFrame lies between the two clock readings. The sleeps count in the
            // iteration's real time, at least 120 ms of it, but not in this maximum.
            longest = std::max<decltype(longest)>(longest, std::chrono::steady_clock::now() - start);
            std::this_thread::sleep_for(std::chrono::milliseconds(2)); // the workers' turn
        }
    }
    state.counters["longest frame, ms"] = longest.count();
}
BENCHMARK(ChangeOfDance)->Iterations(18)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    // A folder of its own keeps the benchmark away from a player's save.
    engine::Folders::SetPersistent(std::filesystem::temp_directory_path() / "level_bench");
    game::RegisterGameTypes();
    game::ConnectGameServices();
    engine::Window::Open({.title = "", .width = 540, .height = 960, .isHidden = true});
    engine::Window::DrawOnlyWhenAsked();
    benchmark::RunSpecifiedBenchmarks();
    // The game's objects go while the window still exists.
    engine::DestroyEverything();
    engine::Window::Close();
}
