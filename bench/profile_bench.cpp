// What the profile of a player who was offline for long costs: 5,000 transactions wait for the backend, 2,000 levels have scores.
#include "engine/data/Files.h"
#include "player/DataSaver.h"
#include "player/PlayerProfile.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <unistd.h>

namespace {

using namespace game;

// Builds the profile at the first call and gives the same one to both benchmarks. It is never
// deleted. The process id in the folder's name keeps two runs at the same time apart.
const PlayerProfile& GetProfile() {
    static const auto* profile = [] {
        engine::Folders::SetPersistent(std::filesystem::temp_directory_path() / fmt::format("profile_bench{}", ::getpid()));
        auto* made = new PlayerProfile;
        for (int i = 0; i < 5000; ++i) {
            Transaction transaction(TransactionType::Match3CompleteReward, TransactionEnvironment::Match3);
            transaction.items = {{"coins", 30}, {"stars", 1}};
            auto& score = transaction.levelScore.emplace();
            // 5000 transactions share 2000 levels: level_0 to level_999 come three times, the
            // others twice. Scores rise with i, so level_0 gets 0, then 200000, then 400000, with
            // 1, 3 and 2 stars.
            score.Level = fmt::format("level_{}", i % 2000);
            score.Score = i * 100;
            score.Stars = 1 + i % 3;
            score.Metadata = SavedLevelScores::CurrentMetadata(DanceType::Tango);
            made->Inventory.ApplyTransaction(transaction);
            made->LevelScores.UpdateScore(score);
        }
        for (int i = 0; i < 500; ++i)
            made->Inventory.AddSeenItem(fmt::format("outfit_{}", i));
        return made;
    }();
    return *profile;
}

// Only the main thread's part: the rest is the worker's.
void Save(benchmark::State& state) {
    const PlayerProfile& profile = GetProfile();
    DataSaver saver;
    for (auto _ : state) {
        saver.SavePlayerProfile(profile, false);
        state.PauseTiming();
        // Waiting for the write outside the timing also means that no save begins while the former
        // one is under way.
        saver.FinishSaves(std::chrono::minutes(1));
        state.ResumeTiming();
    }
    std::filesystem::remove_all(engine::Folders::GetPersistent());
}
BENCHMARK(Save)->Unit(benchmark::kMillisecond)->Iterations(50);

void Load(benchmark::State& state) {
    const PlayerProfile& profile = GetProfile();
    DataSaver saver;
    // Load writes its own file and waits for it, so it does not depend on Save, which removes the
    // folder at its end.
    saver.SavePlayerProfile(profile, false);
    saver.FinishSaves(std::chrono::minutes(1));
    for (auto _ : state) {
        const auto job = saver.LoadPlayerProfile();
        saver.FinishSaves(std::chrono::minutes(1));
        // 5000 is the number of transactions that GetProfile applies; both have to change
        // together.
        if (job->GetProfile()->Inventory.TransactionLogLength() != 5000)
            state.SkipWithError("the profile did not come back");
    }
    std::filesystem::remove_all(engine::Folders::GetPersistent());
}
// The main thread mostly waits here, so its processor time would say little; real time includes
// the worker.
BENCHMARK(Load)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace

BENCHMARK_MAIN();
