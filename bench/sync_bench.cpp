// What a sync of a player who was offline for long costs the main thread: 5,000 transactions wait for the backend.
#include "../tests/backend/TestBackend.h"

#include <benchmark/benchmark.h>
#include <ctime>
#include <thread>

namespace {

double GetThreadTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

class Player final : public test::Backend {
public:
    ~Player() override { std::filesystem::remove_all(serverFolder); }
    void TestBody() override {}

    void Prepare() {
        StartGame();
        manager->InitialiseAnalytics();
        Gain("coins", 1);
        Sync();
        for (int i = 0; i < 5000; ++i)
            Gain("coins", 1);
        RunFrames();
    }
    // Seconds of the main thread in all, and of its worst frame. Frames in which nothing comes back are counted too.
    std::pair<double, double> Measure() {
        double all = 0, longest = 0;
        manager->CloudSync(false);
        while (manager->IsCloudLoadingOrSaving()) {
            const double start = GetThreadTime();
            RunFrames(1, 0.016);
            const double cost = GetThreadTime() - start;
            all += cost;
            longest = std::max(longest, cost);
            std::this_thread::sleep_for(std::chrono::milliseconds(8));
        }
        return {all, longest};
    }
    bool IsDone() const { return Profile().Inventory.TransactionLogLength() == 0 && Count("coins") == 5001; }
};

void SyncAfterLong(benchmark::State& state) {
    double all = 0, longest = 0;
    for (auto _ : state) {
        state.PauseTiming();
        Player player;
        player.Prepare();
        state.ResumeTiming();
        const auto cost = player.Measure();
        state.PauseTiming();
        all += cost.first;
        longest = std::max(longest, cost.second);
        if (!player.IsDone())
            state.SkipWithError("the backend lacks something");
        state.ResumeTiming();
    }
    state.counters["main thread ms"] = all * 1000 / double(state.iterations());
    state.counters["longest frame ms"] = longest * 1000;
}
BENCHMARK(SyncAfterLong)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

} // namespace

BENCHMARK_MAIN();
