/*
 * Takes the content updater through whole updates, with real files in the player folder and a
 * server that lives in the test. The server plays two parts: as the backend it names versions and
 * manifests, as the transport it delivers the files. A usual run is Start(), Check(), Download()
 * and Apply(), in that order, and Read() then tells what the game would get. Around this the tests
 * break the network, the disk, the manifests or the installed files, and expect the old or the new
 * content but never a mixture.
 */
#include "services/GameUpdater.h"
#include "engine/data/JsonFields.h"
#include "engine/net/Http.h"
#include "framework/FileUtil.h"
#include "services/ServiceTypes.h"
#include "services/content/ContentBackend.h"
#include "services/content/GameUpdaterBoot.h"
#include "services/content/ManifestMaker.h"
#include "services/content/UpdaterFolders.h"
#include "support/FailingDisk.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"

#include <climits>
#include <gmock/gmock.h>

using game::EGameUpdaterCheckResult;
using game::EGameUpdaterResult;
using game::GameUpdater;
using game::GameUpdaterManifest;
using testing::ElementsAre;

namespace {

namespace fs = std::filesystem;
using Contents = std::map<std::string, std::string>; // by "Economy/path"

const std::vector<std::string> kBundles{"Economy", "Match3"};
const Contents kOld{
    {"Economy/same.json", "1"}, {"Economy/diary/day.json", "old"}, {"Economy/gone.json", "2"}, {"Match3/board.XML", "3"}};
// Against kOld, day.json changes, gone.json goes, and both bundles gain a file with the same
// bytes, which needs one download. The rest is unchanged and must not be requested.
const Contents kNew{{"Economy/same.json", "1"},
                    {"Economy/diary/day.json", "new"},
                    {"Economy/more.json", "shared"},
                    {"Match3/board.XML", "3"},
                    {"Match3/deep/more.json", "shared"}};

// Serves a folder, and whatever else a server may do.
class Server final : public game::ContentBackend, public engine::HttpTransport {
public:
    // OtherBytes keeps the length and changes the first byte, TooLong adds to the end, and Cut
    // hands over all bytes before it reports an error. So neither the right size nor complete
    // bytes alone make a good download.
    enum class Trouble { None, Missing, OtherBytes, TooLong, Cut };

    bool IsPresent() override { return true; }
    bool IsInitialised() override { return isReady; }
    bool IsReachable() override { return isReachable; }
    // Parameters are taken by value, because the routine goes on in later frames, when the
    // caller's own may be gone.
    engine::Routine GetBundleVersions(std::vector<std::string> bundles, std::shared_ptr<game::BundleVersions> answer) override {
        for (int i = 0; i < framesToAnswer; ++i)
            co_yield engine::NextFrame();
        answer->isAnswered = true;
        answer->forceUpdate = forceUpdate;
        // Worked out from the folder at each question, so changing files there is enough to offer
        // a new version.
        for (const std::string& bundle : bundles)
            answer->versions[bundle] = game::MakeManifest(bundle, folder / bundle).BundleVersion;
    }
    engine::Routine GetBundleManifest(std::string bundle, std::string,
                                      std::shared_ptr<game::BundleManifestAnswer> answer) override {
        answer->isAnswered = true;
        answer->manifest.RootURL = address + bundle + "/";
        answer->manifest.Files = game::MakeManifest(bundle, folder / bundle).GetFiles();
        for (game::GameUpdaterManifestData::File& file : answer->manifest.Files)
            file.URL = file.ClientPath;
        co_return;
    }
    void Send(std::shared_ptr<engine::HttpOperation> operation) override {
        const std::string& url = operation->GetRequest().url;
        // Checked before the path is noted, so requests lists what was asked of this address and
        // nothing else.
        if (!url.starts_with(address))
            return operation->Finish({.error = "nobody is there"});
        const std::string path = url.substr(address.size());
        requests.push_back(path);
        std::string bytes = engine::ReadFile(folder / path).value_or("");
        if (trouble == Trouble::Missing)
            return operation->Finish({.status = 404});
        if (trouble == Trouble::OtherBytes)
            bytes[0] = '?';
        if (trouble == Trouble::TooLong)
            bytes += "and more";
        operation->Receive(bytes);
        if (trouble == Trouble::Cut)
            operation->Finish({.error = "the line is dead"});
        else
            operation->Finish({.status = 200});
    }

    fs::path folder;
    std::string address = "http://server/";
    bool isReady = true;
    bool isReachable = true;
    bool forceUpdate = false;
    int framesToAnswer = 1;
    Trouble trouble = Trouble::None;
    std::vector<std::string> requests;
};

class Updater : public test::PlayerFolder {
protected:
    // m_builtIn lies inside the content folder set here and holds what came with the game. The
    // manifests are made last, since they are worked out from the files just written.
    Updater() {
        engine::Folders::SetContent(m_folder / "content");
        server.folder = m_folder / "server";
        game::ContentBackend::Set(&server);
        engine::SetHttpTransport(&server);
        Write(server.folder, kNew);
        Write(m_builtIn, kOld);
        for (const std::string& bundle : kBundles)
            game::MakeManifest(bundle, m_builtIn / bundle).SaveToJSON(m_builtIn / (bundle + ".manifest"));
    }
    // Objects go first, while the server they may still call is alive. The backend and the
    // transport are global and would otherwise point to a member of a finished test.
    ~Updater() override {
        engine::DestroyEverything();
        engine::SetHttpTransport(nullptr);
        game::ContentBackend::Set(nullptr);
        engine::Folders::SetContent("content");
    }

    static void Write(const fs::path& folder, const Contents& contents) {
        for (const auto& [path, bytes] : contents)
            engine::WriteFile(folder / path, bytes);
    }
    void Run(engine::Routine routine) {
        const engine::RoutineHandle running = updater->StartRoutine(std::move(routine));
        while (running.IsRunning())
            RunFrames();
    }
    // A new start of the game.
    void Start() {
        // Memory is cleared while the files in the player folder stay, so what is read afterwards
        // is what survives a restart.
        engine::DestroyEverything();
        updater = &engine::SceneObject::Create("updater").AddComponent<GameUpdater>();
        Run(updater->LoadLocalManifests_Coroutine(kBundles));
    }
    GameUpdater::CheckResult Check(bool skipIfPossible = false) {
        const auto result = std::make_shared<GameUpdater::CheckResult>();
        Run(updater->CheckForUpdates_Coroutine(kBundles, skipIfPossible, result));
        return *result;
    }
    // Tests call Check() first, on the same updater, because the manifests to download come from
    // there.
    EGameUpdaterResult Download() {
        const auto status = std::make_shared<game::GameUpdaterDownloadStatus>();
        Run(updater->DownloadUpdates_Coroutine(kBundles, status));
        return status->Result;
    }
    // Expects full progress and so suits an update that runs through. Where the disk fails on
    // purpose, the routine is run directly.
    EGameUpdaterResult Apply() {
        const auto status = std::make_shared<game::GameUpdaterApplyStatus>();
        Run(updater->ApplyUpdate_Coroutine(kBundles, status));
        EXPECT_EQ(status->GetProgress(), 1);
        return status->Result;
    }
    // What the game reads now.
    static Contents Read() {
        // Asks for the paths of both sets. A path without a file in the updater's view is left
        // out, so a result equal to kNew also shows that gone.json is no longer offered. "missing"
        // marks a path that was found but couldn't be read.
        Contents found;
        for (const Contents* contents : {&kOld, &kNew})
            for (const auto& [path, bytes] : *contents) {
                const size_t slash = path.find('/');
                if (const auto file = game::GetBundleFilePath(path.substr(0, slash), path.substr(slash + 1)))
                    found[path] = engine::ReadFile(*file).value_or("missing");
            }
        return found;
    }

    Server server;
    GameUpdater* updater = nullptr;
    const fs::path m_builtIn = m_folder / "content/packed/updater-bundles";
};

TEST_F(Updater, BringsWhatIsNewAndKeepsIt) {
    Start();
    EXPECT_EQ(Read(), kOld);
    const GameUpdater::CheckResult check = Check();
    EXPECT_EQ(check.result, EGameUpdaterCheckResult::UpdateAvailable);
    EXPECT_TRUE(check.canBootApp);
    EXPECT_EQ(Download(), EGameUpdaterResult::Succeeded);
    EXPECT_THAT(server.requests, ElementsAre("Economy/diary/day.json", "Economy/more.json")); // what is shared only once
    // A finished download alone changes nothing for the game; Apply() makes it count.
    EXPECT_EQ(Read(), kOld);
    EXPECT_EQ(Apply(), EGameUpdaterResult::Succeeded);
    EXPECT_EQ(Read(), kNew);

    Start();
    EXPECT_EQ(Read(), kNew);
    EXPECT_EQ(Check().result, EGameUpdaterCheckResult::NoUpdates);
    EXPECT_EQ(Check(true).result, EGameUpdaterCheckResult::CheckFailed_Skipped);
    server.isReachable = false;
    EXPECT_EQ(Check().result, EGameUpdaterCheckResult::CheckFailed_NoNetworkConnection);
    // Switches updates off through the stored field. The network is still away, so NoUpdates shows
    // that this setting counts before the network does.
    engine::Json settings = engine::Json::Object();
    settings.Set("m_updatesEnabled", "Disabled");
    engine::JsonReader("").ReadFields(settings, updater, engine::TypeOf<GameUpdater>());
    EXPECT_EQ(Check().result, EGameUpdaterCheckResult::NoUpdates);
}

// Hears how an update goes.
struct Listener final : engine::Object {
    void Checked(EGameUpdaterCheckResult result, bool canBootApp, bool) {
        checked = result;
        canBoot = canBootApp;
    }
    void Downloaded(EGameUpdaterResult result, const game::GameUpdaterDownloadStatus* status) {
        results.push_back(result);
        hasStatus = status;
    }
    void Applied(EGameUpdaterResult result, const game::GameUpdaterApplyStatus*) { results.push_back(result); }
    // The last word, after reports of how far it is.
    EGameUpdaterResult TakeResult() {
        // Empties the list for the next operation. All reports but one must be InProgress: with
        // InProgress, InProgress, Succeeded that is 2 of 3. At least one report must have come.
        const std::vector<EGameUpdaterResult> all = std::exchange(results, {});
        EXPECT_EQ(std::ranges::count(all, EGameUpdaterResult::InProgress), std::ptrdiff_t(all.size()) - 1);
        return all.back();
    }

    std::optional<EGameUpdaterCheckResult> checked;
    std::vector<EGameUpdaterResult> results;
    bool canBoot = false;
    bool hasStatus = false;
};

TEST_F(Updater, CallsBackWhoeverAsksIt) {
    using engine::Bind;
    Start();
    Listener listener;
    const auto waitUntil = [this](auto condition) {
        while (!condition())
            RunFrames();
    };
    const auto isOver = [&] { return !listener.results.empty() && listener.results.back() != EGameUpdaterResult::InProgress; };
    updater->CheckForUpdates(kBundles, Bind<&Listener::Checked>(&listener), false);
    waitUntil([&] { return listener.checked.has_value(); });
    EXPECT_EQ(listener.checked, EGameUpdaterCheckResult::UpdateAvailable);
    EXPECT_TRUE(listener.canBoot);
    updater->DownloadUpdates(kBundles, Bind<&Listener::Downloaded>(&listener));
    waitUntil(isOver);
    EXPECT_EQ(listener.TakeResult(), EGameUpdaterResult::Succeeded);
    updater->ApplyUpdate(kBundles, Bind<&Listener::Applied>(&listener));
    waitUntil(isOver);
    EXPECT_EQ(listener.TakeResult(), EGameUpdaterResult::Succeeded);
    EXPECT_EQ(Read(), kNew);

    // No frames pass from here on, so a backend that isn't ready must lead to an answer within the
    // call itself, and to no status for the download.
    server.isReady = false;
    updater->CheckForUpdates(kBundles, Bind<&Listener::Checked>(&listener), false);
    EXPECT_EQ(listener.checked, EGameUpdaterCheckResult::CantCheck);
    updater->DownloadUpdates(kBundles, Bind<&Listener::Downloaded>(&listener));
    EXPECT_EQ(listener.TakeResult(), EGameUpdaterResult::Failed);
    EXPECT_FALSE(listener.hasStatus);
}

TEST_F(Updater, TroubleWithDownloadsChangesNothing) {
    failOnErrors = false;
    using enum Server::Trouble;
    for (const Server::Trouble trouble : {Missing, OtherBytes, TooLong, Cut}) {
        Start();
        server.trouble = trouble;
        Check();
        EXPECT_EQ(Download(), EGameUpdaterResult::Failed) << int(trouble);
        EXPECT_EQ(Read(), kOld);
    }
    server.trouble = None;
    Check();
    // The manifests from Check() still name the old address, where nobody answers now. A new start
    // and check learn the new one, and what the failed tries left behind must not get in the way.
    server.address = "http://elsewhere/";
    EXPECT_EQ(Download(), EGameUpdaterResult::Failed);
    Start();
    Check();
    EXPECT_EQ(Download(), EGameUpdaterResult::Succeeded);
    EXPECT_EQ(Apply(), EGameUpdaterResult::Succeeded);
    EXPECT_EQ(Read(), kNew);
}

TEST_F(Updater, AKillAtAnyStepLeavesTheOldOrTheNewContent) {
    failOnErrors = false;
    // Number of changes the disk allows before it fails. It grows by one per round until an update
    // gets through, so the update is broken off at one step after another.
    int steps = 0;
    for (bool isInstalled = false; !isInstalled; ++steps) {
        // Back to the built-in content, so that each round installs the same update.
        fs::remove_all(m_folder / "updater");
        Start();
        Check();
        ASSERT_EQ(Download(), EGameUpdaterResult::Succeeded);
        {
            // Lives in its own block, so that the disk works again before the restart.
            test::FailingDisk disk;
            disk.changesLeft = steps;
            const auto status = std::make_shared<game::GameUpdaterApplyStatus>();
            Run(updater->ApplyUpdate_Coroutine({"Economy"}, status));
            isInstalled = status->Result == EGameUpdaterResult::Succeeded;
        }
        Start();
        const Contents found = Read();
        // day.json differs between the sets and decides which of them must hold. A file that the
        // chosen set lacks is compared with "nothing" and fails, so a mixture is noticed.
        const Contents& whole = found.at("Economy/diary/day.json") == "new" ? kNew : kOld;
        for (const auto& [path, bytes] : found)
            if (path.starts_with("Economy"))
                EXPECT_EQ(whole.contains(path) ? whole.at(path) : "nothing", bytes) << path << " after " << steps << " steps";
        EXPECT_NE(game::GetCurrentBundleVersion("Economy"), "");
        EXPECT_TRUE(!isInstalled || &whole == &kNew);
    }
    // The count also grows after the round that succeeds, so it is the number of rounds. More than
    // 5 shows that the update really was broken off several times.
    EXPECT_GT(steps, 5);
}

TEST_F(Updater, BrokenUpdatesGiveWayToWhatCameWithTheGame) {
    failOnErrors = false;
    const fs::path current = game::UpdaterFolders::GetCurrent();
    // The + turns each lambda into a plain function pointer, which gives both the one type that
    // the list needs. The first removes a file that the manifest names, the second leaves a
    // manifest that can't be parsed.
    for (const auto spoil : {+[](const fs::path& folder) { fs::remove(folder / "Economy/diary/day.json"); },
                             +[](const fs::path& folder) { engine::WriteFile(folder / "Economy.manifest", "{\"Files\": ["); }}) {
        fs::remove_all(m_folder / "updater");
        Start();
        Check();
        Download();
        Apply();
        spoil(current);
        Start();
        EXPECT_EQ(Read().at("Economy/diary/day.json"), "old");
        server.isReachable = false;
        EXPECT_TRUE(Check().canBootApp);
        server.isReachable = true;
    }
}

TEST_F(Updater, TheStartOfTheGameGoesOnWithWhatIsThere) {
    failOnErrors = false;
    // Lets the boot component run the whole update by itself, in place of the separate steps used
    // above.
    const auto start = [&] {
        engine::DestroyEverything();
        updater = &engine::SceneObject::Create("updater").AddComponent<GameUpdater>();
        auto& boot = engine::SceneObject::Create("boot").AddComponent<game::GameUpdaterBoot>();
        boot.BeginBootTimeGameUpdate(false);
        while (!boot.IsBootTimeGameUpdateComplete())
            RunFrames();
        return Read();
    };
    server.isReachable = false;
    EXPECT_EQ(start(), kOld);
    server.isReachable = true;
    server.trouble = Server::Trouble::Cut;
    EXPECT_EQ(start(), kOld);
    server.trouble = Server::Trouble::None;
    {
        test::FailingDisk disk;
        const GameUpdaterManifest manifest = game::MakeManifest("Economy", server.folder / "Economy");
        // Trouble with more.json alone must hold back day.json too: a bundle changes as a whole or
        // not at all.
        disk.stuck.insert(game::UpdaterFolders::GetDownloadFilePath(*manifest.GetFile("more.json")));
        EXPECT_EQ(start().at("Economy/diary/day.json"), "old");
    }
    EXPECT_EQ(start(), kNew);
}

TEST_F(Updater, AnAppThatIsTooOldStaysOutsideEvenWithoutANetwork) {
    game::RegisterServiceTypes();
    // True when the start finishes and false when the notice appears, whichever comes first. Once
    // the frames of patience are used up, the boot is told to stop waiting.
    const auto mayEnter = [&](int patience = INT_MAX) { // in frames
        engine::DestroyEverything();
        test::LoadSceneText(R"({"name": "Boot", "GameUpdater": {}, "GameUpdaterBoot": {"m_forceAppUpdatePopup": "Notice"},
                                "children": [{"name": "Notice", "active": false}]})");
        game::GameUpdaterBoot& boot = *game::GameUpdaterBoot::Instance();
        const engine::SceneObject& notice = *engine::FindObjectByName("Boot")->FindChild("Notice");
        boot.BeginBootTimeGameUpdate(false);
        for (; !boot.IsBootTimeGameUpdateComplete() && !notice.IsActiveSelf(); --patience) {
            if (patience <= 0)
                boot.StopWaitingForNetwork();
            RunFrames();
        }
        return !notice.IsActiveSelf();
    };
    // The order matters. In the true round, the starts without a network and with a server slower
    // (50 frames) than the patience (20) rely on the verdict remembered from the first start. The
    // false round then shows that a new answer replaces it.
    for (const bool forceUpdate : {true, false}) {
        server.forceUpdate = forceUpdate;
        server.isReachable = true;
        EXPECT_EQ(mayEnter(), !forceUpdate);
        server.isReachable = false;
        EXPECT_EQ(mayEnter(), !forceUpdate);
        server.isReachable = true;
        server.framesToAnswer = 50;
        EXPECT_EQ(mayEnter(20), !forceUpdate) << "the server is slow, and the start has waited long enough";
        server.framesToAnswer = 1;
    }
}

TEST_F(Updater, AFileIsFoundAfterTheLetterCaseOfItsNameChanged) {
    // The server now offers Day.json, while Read() goes on asking for day.json.
    fs::rename(server.folder / "Economy/diary/day.json", server.folder / "Economy/diary/Day.json");
    Start();
    Check();
    Download();
    EXPECT_EQ(Apply(), EGameUpdaterResult::Succeeded);
    EXPECT_EQ(Read(), kNew);
    Start();
    EXPECT_EQ(Read(), kNew);
}

TEST_F(Updater, AFileMayBecomeAFolderAndAFileAgain) {
    const auto update = [&](const Contents& contents) {
        // Write() only adds or overwrites files, so the old ones must go first, or more.json would
        // stand in the way of the folder of that name.
        fs::remove_all(server.folder);
        Write(server.folder, contents);
        Start();
        Check();
        EXPECT_EQ(Download(), EGameUpdaterResult::Succeeded);
        EXPECT_EQ(Apply(), EGameUpdaterResult::Succeeded);
    };
    update(kNew);
    Contents changed = kNew;
    changed.erase("Economy/more.json");
    // more.json was a file and is now a folder, so applying has to clear the one before it can
    // make the other. The last update does the same in reverse.
    changed["Economy/more.json/part.json"] = "a part";
    update(changed);
    EXPECT_TRUE(game::GetBundleFilePath("Economy", "more.json/part.json"));
    update(kNew);
    EXPECT_EQ(Read(), kNew);
}

TEST_F(Updater, ManifestsMayComeFromAnybody) {
    // Puts path into an entry that is otherwise valid, so a refusal is due to the path. rest can
    // add further entries.
    const auto load = [](const std::string& path, const std::string& rest = {}) {
        GameUpdaterManifest manifest("Economy");
        return manifest.LoadFromJSONText(R"({"Files": [{"ClientPath": ")" + path +
                                         R"(", "Hashes": [{"Algorithm": "md5", "Hash": "0a"}]})" + rest + "]}");
    };
    EXPECT_EQ(load("diary/day.json"), GameUpdaterManifest::ELoadResult::Success);
    // Refused are paths that are empty, absolute, lead upwards or have empty or dot parts. After
    // parsing, the last two are c:\a and a name with a zero byte inside.
    for (const char* bad : {"", "/etc/passwd", "../day.json", "a/../../b", "a//b", "a/", "./a", "c:\\\\a", "a\\u0000b"})
        EXPECT_EQ(load(bad), GameUpdaterManifest::ELoadResult::ParsingError) << bad;
    EXPECT_EQ(load("a", R"(, {"ClientPath": "A", "Hashes": [{}]})"), GameUpdaterManifest::ELoadResult::ParsingError);
    // An entry without hashes is refused, and so is the hash below, which has the form of a path.
    EXPECT_EQ(load("a", R"(, {"ClientPath": "b", "Hashes": []})"), GameUpdaterManifest::ELoadResult::ParsingError);
    EXPECT_EQ(load("a", R"(, {"ClientPath": "b", "Hashes": [{"Algorithm": "MD5", "Hash": "/../x"}]})"),
              GameUpdaterManifest::ELoadResult::ParsingError);
    EXPECT_EQ(GameUpdaterManifest().LoadFromJSONText("{\"Files\": []}"), GameUpdaterManifest::ELoadResult::ParsingError);
}

TEST_F(Updater, ClearsOnlyItsOwnOldFolders) {
    const fs::path root = game::UpdaterFolders::GetRoot();
    // 1.9.0 has the form of a version, three numbers, and is cleared at the start. "1.9" has two,
    // "1..2.3" has an empty part and "temp" has none, so they stay.
    for (const char* name : {"1.9.0", "1.9", "temp", "1..2.3"})
        fs::create_directories(root / name);
    Start();
    EXPECT_FALSE(fs::exists(root / "1.9.0"));
    for (const char* name : {"1.9", "temp", "1..2.3"})
        EXPECT_TRUE(fs::exists(root / name)) << name;

    GameUpdater::SetForceUpdate(true);
    EXPECT_TRUE(GameUpdater::GetForceUpdate());
    // The forced update holds for the version that stored it, so a mark from 0.9.0 no longer
    // counts.
    engine::WriteFile(game::UpdaterFolders::GetDownloadManifests() / "u.dat", "0.9.0"); // of another version of the app
    EXPECT_FALSE(GameUpdater::GetForceUpdate());
    GameUpdater::SetForceUpdate(false);
    EXPECT_FALSE(GameUpdater::GetForceUpdate());
}

} // namespace
