// What the content updater costs the start: a look at 500 files of which none is new, and the longest frame while 50 MB come in.
#include "engine/core/Frame.h"
#include "engine/data/Files.h"
#include "services/GameUpdater.h"
#include "services/content/ContentBackend.h"
#include "services/content/ManifestMaker.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <httplib.h>
#include <unistd.h>

namespace {

namespace fs = std::filesystem;
using Clock = std::chrono::steady_clock;

double SecondsSince(Clock::time_point start) {
    return std::chrono::duration<double>(Clock::now() - start).count();
}

// Two bundles on a server of this machine. It knows its manifests, as a server with many players does.
class Server final : public game::ContentBackend {
public:
    // The manifests are made from the files as they are now, so all files must be in the folder
    // before a Server is constructed. The port is bound before the thread starts, because the
    // manifests' addresses need it and listen_after_bind does not return until the server stops.
    // The backend registers itself last, when it can answer.
    explicit Server(const fs::path& folder) {
        for (const std::string& bundle : bundles)
            manifests[bundle] = game::MakeManifest(bundle, folder / bundle);
        m_http.set_mount_point("/", folder.string());
        m_port = m_http.bind_to_any_port("127.0.0.1");
        m_thread = std::thread([this] { m_http.listen_after_bind(); });
        Set(this);
    }
    // The constructor's steps backwards: nobody finds the backend any more, then stop lets
    // listen_after_bind return, and only then can join come to an end.
    ~Server() override {
        Set(nullptr);
        m_http.stop();
        m_thread.join();
    }
    bool IsPresent() override { return true; }
    bool IsReachable() override { return true; }
    // The arguments are taken by value, since a coroutine may outlive the caller's variables. This
    // one answers without waiting for a frame.
    engine::Routine GetBundleVersions(std::vector<std::string> names, std::shared_ptr<game::BundleVersions> answer) override {
        answer->isAnswered = true;
        for (const std::string& bundle : names)
            answer->versions[bundle] = manifests[bundle].BundleVersion;
        co_return;
    }
    engine::Routine GetBundleManifest(std::string bundle, std::string,
                                      std::shared_ptr<game::BundleManifestAnswer> answer) override {
        answer->isAnswered = true;
        // The mounted folder holds both bundles, so the path on the server begins with the
        // bundle's name. Each file's URL is just its ClientPath, relative to this root.
        answer->manifest.RootURL = fmt::format("http://127.0.0.1:{}/{}/", m_port, bundle);
        answer->manifest.Files = manifests[bundle].GetFiles();
        for (game::GameUpdaterManifestData::File& file : answer->manifest.Files)
            file.URL = file.ClientPath;
        co_return;
    }

    const std::vector<std::string> bundles{"Economy", "Match3"};
    std::map<std::string, game::GameUpdaterManifest> manifests;

private:
    httplib::Server m_http;
    int m_port = 0;
    std::thread m_thread;
};

// A device whose content came with the game.
class Device {
public:
    // Writes 250 files for each bundle, odd numbers to Economy and even ones to Match3. File 8
    // becomes Match3/part1/file8.json with 2000 times the letter i.
    Device() {
        engine::Folders::SetPersistent(folder / "player");
        engine::Folders::SetContent(folder / "content");
        for (int i = 0; i < 500; ++i)
            engine::WriteFile(builtIn / (i % 2 ? "Economy" : "Match3") / fmt::format("part{}/file{}.json", i % 7, i),
                              std::string(2000, char('a' + i % 26)));
        // The manifests come after the files they list, and lie beside the bundle folders, so that
        // they are no part of a bundle.
        for (const char* bundle : {"Economy", "Match3"})
            game::MakeManifest(bundle, builtIn / bundle).SaveToJSON(builtIn / fmt::format("{}.manifest", bundle));
    }
    // The objects go before the files they may use. In the benchmarks the Server is declared after
    // the Device, so it has already stopped by now.
    ~Device() {
        engine::DestroyEverything();
        fs::remove_all(folder);
    }
    // The longest frame until the routine has ended, in seconds.
    double Run(engine::Routine routine) {
        const engine::RoutineHandle running = updater->StartRoutine(std::move(routine));
        double longest = 0;
        while (running.IsRunning()) {
            const auto start = Clock::now();
            engine::RunFrame(0.001);
            longest = std::max(longest, SecondsSince(start));
            std::this_thread::yield();
        }
        return longest;
    }
    // Plays a new start of the game: the former updater goes with all it knew, and the pointer is
    // set to a new one.
    void Start() {
        engine::DestroyEverything();
        updater = &engine::SceneObject::Create("updater").AddComponent<game::GameUpdater>();
    }

    // Must stay before builtIn, whose initial value is made from it. Both are ready when the
    // constructor's body runs.
    const fs::path folder = fs::temp_directory_path() / fmt::format("update_bench{}", ::getpid());
    const fs::path builtIn = folder / "content/packed/updater-bundles";
    game::GameUpdater* updater = nullptr;
};

void NothingNew(benchmark::State& state) {
    Device device;
    // The server offers the very folder that the device has as its content, so both sides have the
    // same files and the check must find nothing.
    Server server(device.builtIn);
    for (auto _ : state) {
        device.Start();
        const auto check = std::make_shared<game::GameUpdater::CheckResult>();
        device.Run(device.updater->LoadLocalManifests_Coroutine(server.bundles));
        device.Run(device.updater->CheckForUpdates_Coroutine(server.bundles, false, check));
        if (check->result != game::EGameUpdaterCheckResult::NoUpdates || !check->canBootApp)
            state.SkipWithError("something was new");
    }
}
BENCHMARK(NothingNew)->Unit(benchmark::kMillisecond)->UseRealTime();

void FiftyMegabytes(benchmark::State& state) {
    Device device;
    // The server gets a copy, so that the big files do not turn up in the device's own content
    // too.
    fs::copy(device.builtIn, device.folder / "server", fs::copy_options::recursive);
    // 50 files of 1 << 20 = 1,048,576 bytes, each filled with another byte so that no two are
    // alike. Only Match3 grows, and the device's manifest, written earlier, does not list them.
    for (int i = 0; i < 50; ++i)
        engine::WriteFile(device.folder / fmt::format("server/Match3/big{}", i), std::string(1 << 20, char(i)));
    Server server(device.folder / "server");
    double longest = 0;
    for (auto _ : state) {
        // What the last iteration downloaded has to go, or there would be nothing left to fetch.
        fs::remove_all(device.folder / "player");
        device.Start();
        const auto check = std::make_shared<game::GameUpdater::CheckResult>();
        const auto download = std::make_shared<game::GameUpdaterDownloadStatus>();
        const auto apply = std::make_shared<game::GameUpdaterApplyStatus>();
        // The four steps build on each other: known manifests, check, download, apply. Each runs
        // to its end before the next begins, and the maximum is kept over all steps and
        // iterations.
        longest = std::max(longest, device.Run(device.updater->LoadLocalManifests_Coroutine(server.bundles)));
        longest = std::max(longest, device.Run(device.updater->CheckForUpdates_Coroutine(server.bundles, false, check)));
        longest = std::max(longest, device.Run(device.updater->DownloadUpdates_Coroutine(server.bundles, download)));
        longest = std::max(longest, device.Run(device.updater->ApplyUpdate_Coroutine(server.bundles, apply)));
        if (apply->Result != game::EGameUpdaterResult::Succeeded)
            state.SkipWithError("the update did not arrive");
    }
    state.counters["longest frame ms"] = longest * 1000;
}
BENCHMARK(FiftyMegabytes)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

} // namespace

BENCHMARK_MAIN();
