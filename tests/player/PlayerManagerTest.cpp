/*
 * Runs PlayerManager against a profile file and a cloud that the test controls: loading, upgrading
 * and setting aside profiles, saving them through a worker, and syncing. Load starts the game and
 * completes the first load; after that the manager works as frames pass, so tests alternate their
 * requests with RunFrames, RunSeconds and FinishWork. Backend merely notes that it was asked and
 * stays busy until EndSync delivers a result, while Listener collects what the manager announces.
 */
#include "player/PlayerManager.h"
#include "engine/data/BuildFacts.h"
#include "player/DiaryServices.h"
#include "player/PlayerProfile.h"
#include "support/FailingDisk.h"
#include "support/PlayerFolder.h"

#include <gmock/gmock.h>

using game::ECloudSyncResult;
using game::PlayerManager;
using game::PlayerProfile;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Backend final : game::CloudBackend {
    bool IsInitialised() const override { return true; }
    bool IsConnectedToNetwork() const override { return isConnected; }
    // Only "other" is refused, so a profile that names no environment passes.
    bool ValidateProfile(PlayerProfile& profile) override { return profile.OstrelEnvironment != "other"; }
    bool CloudSync(bool maySwitchProfile) override {
        syncs.push_back(maySwitchProfile);
        isBusy = true;
        return true;
    }
    bool IsCloudLoadingOrSaving() const override { return isBusy; }
    game::CloudSyncResult GetLastCloudSyncResult() const override { return {}; }

    bool isConnected = true;
    bool isBusy = false;
    std::vector<bool> syncs; // for each whether it might switch the profile
};

struct Diary final : game::DiaryServices {
    bool IsReadyToPlayLevel() override { return true; }
    void StartOver() override { ++startsOver; }
    int startsOver = 0;
};

struct Listener final : engine::Component {
    static void Describe(engine::Describer<Listener>& type) { type.Base<engine::Component>(); }
    // Asks the manager for the name during the callback, which shows that the new profile is
    // already in place by then.
    void ProfileLoaded() { names.push_back(PlayerManager::Instance()->GetPlayerProfile()->Name); }
    void SyncEnded(ECloudSyncResult result) { results.push_back(result); }
    std::vector<std::string> names;
    std::vector<ECloudSyncResult> results;
};

class Player : public test::PlayerFolder {
protected:
    Player() {
        game::CloudBackend::Set(&backend);
        game::DiaryServices::Set(&diary);
    }
    ~Player() override {
        game::CloudBackend::Set(nullptr);
        game::DiaryServices::Set(nullptr);
    }

    // Starts the game with a profile of these elements, or with none.
    PlayerProfile& Load(const std::string& elements = {}) {
        if (!elements.empty())
            engine::WriteFile(m_file, game::DataSaver::Pack("<PlayerProfile>" + elements + "</PlayerProfile>"));
        // The file has to be there before the manager starts, and the callbacks have to be added
        // before the first frame, or the listener would miss the first load. The returned
        // reference holds only until a profile from the cloud takes this one's place.
        manager = PlayerManager::Instance();
        listener = &engine::SceneObject::Create("listener").AddComponent<Listener>();
        manager->AddOnLoadCallback(engine::Bind<&Listener::ProfileLoaded>(listener));
        manager->OnCloudLoadingCompleted.Add(engine::Bind<&Listener::SyncEnded>(listener));
        RunFrames();
        FinishWork();
        return *manager->GetPlayerProfile();
    }
    // Lets the worker end what it does and the game notice that.
    void FinishWork() {
        EXPECT_TRUE(manager->GetDataSaver().FinishSaves());
        RunFrames();
    }
    std::string ReadSavedName() const {
        // Goes to the file and not to the manager, so it tells what has really reached the disk.
        return game::DataSaver::Deserialise(game::DataSaver::Unpack(engine::ReadFile(m_file).value_or("")).value_or(""))
            .profile->Name;
    }
    void EndSync(ECloudSyncResult result, std::shared_ptr<PlayerProfile> profile = nullptr) {
        // Comes first, because the manager would otherwise be told of the end while
        // IsCloudLoadingOrSaving still says that a sync is under way.
        backend.isBusy = false;
        manager->OnCloudLoadingComplete(result, std::move(profile));
    }

    Backend backend;
    Diary diary;
    PlayerManager* manager = nullptr;
    Listener* listener = nullptr;
};

constexpr std::string_view kIdentity =
    R"(<OstrelID type="string">p1</OstrelID><OstrelPublicKey type="string">k</OstrelPublicKey>)"
    R"(<OstrelPrivateKey type="string">s</OstrelPrivateKey>)";

std::string WithVersion(std::string_view version, std::string_view rest = {}) {
    return "<AppVersion type=\"string\">" + std::string(version) + "</AppVersion>" + std::string(rest);
}

TEST_F(Player, BeginsWithoutAFile) {
    PlayerProfile& profile = Load();
    const std::string version(engine::BuildFacts::GetVersion());
    EXPECT_EQ(profile.AppVersion, version);
    EXPECT_EQ(profile.LastAppVersion, version);
    EXPECT_EQ(profile.Inventory.TransactionLogLength(), 0);
    EXPECT_EQ(listener->names.size(), 1u);

    manager->InitialiseProfileIfNew({{"coins", 100}, {"lives", 5}});
    // Does nothing, as the profile is no longer new: the coins stay at 100 and do not become 200.
    manager->InitialiseProfileIfNew({{"coins", 100}});
    EXPECT_EQ(profile.GetSoftCurrency(), 100);
    EXPECT_EQ(profile.GetLives(), 5);
    EXPECT_EQ(profile.StartDate, 1715774400);
}

TEST_F(Player, IsUpgradedFromOlderGames) {
    struct Case {
        std::string version;
        int stars, diamonds, coins, transactions;
        bool startsOver;
    };
    const std::string current(engine::BuildFacts::GetVersion());
    // Every profile begins with 5 diamonds and 12 stars. The diamonds become 8 coins each, 5 * 8 =
    // 40, whatever the version. From 1.8.0 the player also starts over, without his stars,
    // choices, diary and scores, and a version that cannot be read is treated the same way. From
    // 1.9.1 he keeps them, and the log still has a second entry. A profile of the current version
    // gets just one.
    for (const Case& each : {Case{"1.8.0", 0, 0, 40, 2, true}, Case{"abc", 0, 0, 40, 2, true}, Case{"1.9.1", 12, 0, 40, 2, false},
                             Case{current, 12, 0, 40, 1, false}}) {
        diary.startsOver = 0;
        const PlayerProfile& profile = Load(WithVersion(each.version, R"(
            <Inventory><Content type="dictionary" keyType="string" valueType="InventoryCounter">
              <InventoryCounter id="diamonds"><gained type="long">5</gained></InventoryCounter>
              <InventoryCounter id="stars"><gained type="long">12</gained></InventoryCounter></Content></Inventory>
            <PlayerSavedChoices><choice id="a" val="b"/></PlayerSavedChoices>
            <DiarySettings><ChapterID type="string">2</ChapterID></DiarySettings>
            <LevelScores><Scores type="dictionary" keyType="string" valueType="LevelScore">
              <LevelScore id="L1"><Stars type="int">2</Stars></LevelScore></Scores></LevelScores>)"));
        EXPECT_EQ(profile.AppVersion, current);
        EXPECT_EQ(profile.GetStars(), each.stars) << each.version;
        EXPECT_EQ(profile.GetHardCurrency(), each.diamonds);
        EXPECT_EQ(profile.GetSoftCurrency(), each.coins);
        EXPECT_EQ(profile.Inventory.TransactionLogLength(), each.transactions) << each.version;
        EXPECT_EQ(diary.startsOver, each.startsOver);
        EXPECT_EQ(profile.DiarySettings.ChapterID, each.startsOver ? "" : "2");
        EXPECT_EQ(profile.PlayerSavedChoices.GetChoice("a"), each.startsOver ? "" : "b");
        EXPECT_EQ(profile.LevelScores.TotalStarsFromLevels(), each.startsOver ? 0 : 2);
        // Lets a save that is still under way end before the next round writes its own file in the
        // same place.
        FinishWork();
        engine::DestroyEverything();
    }
}

TEST_F(Player, OfAnotherBackendIsKeptAside) {
    const std::string bytes =
        game::DataSaver::Pack(R"(<PlayerProfile><OstrelEnvironment type="string">other</OstrelEnvironment></PlayerProfile>)");
    // The file and its predecessor are treated alike. Load gets no elements and so leaves the
    // bytes written here alone; they must turn up unchanged beside the refused file, while the
    // game begins with a fresh profile.
    for (const std::filesystem::path& file : {m_file, engine::GetPreviousFile(m_file)}) {
        engine::WriteFile(file, bytes);
        EXPECT_EQ(Load().OstrelEnvironment, "");
        EXPECT_EQ(engine::ReadFile(file.string() + ".bak-1"), bytes);
        EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("it belongs to another backend")));
        engine::DestroyEverything();
    }
}

TEST_F(Player, IsSavedOnceForManyRequests) {
    PlayerProfile& profile = Load();
    for (const char* name : {"a", "b", "c"}) {
        profile.Name = name;
        manager->SavePlayerProfile();
    }
    // Gives the save of "c" the chance to begin, so that "d" is requested after it. The first
    // FinishWork then ends that save and lets the next begin, and the second one ends the save of
    // "d".
    RunFrames();
    profile.Name = "d";
    manager->SavePlayerProfile();
    EXPECT_TRUE(manager->IsLoadSaveInProgressOrPending());
    FinishWork();
    FinishWork();
    EXPECT_FALSE(manager->IsLoadSaveInProgressOrPending());
    EXPECT_EQ(ReadSavedName(), "d");

    test::FailingDisk disk;
    // The plus turns each lambda into a plain function pointer. Without it the two would have
    // different types, and the list could not be formed.
    for (const auto notify : {+[] { engine::Application::NotifyPause(true); }, +[] { engine::Application::OnQuit().Raise(); }}) {
        profile.Name += "e";
        manager->SavePlayerProfile();
        disk.failingWrites = 1; // there may be no other moment
        notify();
        // There is no FinishWork here: the failed write leaves one message and is repeated at
        // once, so the name is on the disk without any wait for the worker.
        RunFrames();
        EXPECT_EQ(TakeLog().size(), 1u);
        EXPECT_EQ(ReadSavedName(), profile.Name);
    }
}

TEST_F(Player, IsSavedAgainAfterAFailure) {
    PlayerProfile& profile = Load();
    profile.Name = "Zoë";
    test::FailingDisk disk;
    disk.isFull = true;
    manager->SavePlayerProfile();
    // The save fails at once and again when it is repeated some 10 seconds later. Each failure
    // writes its message, but the notice for the player comes only with the first.
    for (const auto& [wait, notice] :
         {std::pair(0.1, PlayerManager::ProgressNotice::CantSave), std::pair(10.1, PlayerManager::ProgressNotice::None)}) {
        RunSeconds(wait);
        FinishWork();
        EXPECT_EQ(TakeLog().size(), 1u);
        EXPECT_EQ(manager->TakeProgressNotice(), notice);
    }
    disk.isFull = false;
    // Nobody asks for a save again; the manager repeats the failed one by itself when the time has
    // come.
    RunSeconds(10.1);
    FinishWork();
    EXPECT_EQ(ReadSavedName(), "Zoë");
}

TEST_F(Player, FollowsTheCloud) {
    Load(WithVersion("2.0.0", std::string(kIdentity) + R"(<Name type="string">old</Name>)"));
    RunFrames(10);
    EXPECT_THAT(backend.syncs, ElementsAre()); // nobody asked yet
    manager->CloudSync(true);
    RunFrames(10);
    EXPECT_THAT(backend.syncs, ElementsAre(true));
    // Still false, though the file names a player; it turns true with the profile loaded below.
    EXPECT_FALSE(manager->HaveOstrelID());

    auto newer = std::make_shared<PlayerProfile>();
    newer->Name = "new";
    newer->AppVersion = engine::BuildFacts::GetVersion();
    newer->OstrelID = newer->OstrelPublicKey = "p1";
    // Put into the old profile only, to show that the cached friends move over to the one from the
    // cloud.
    manager->GetPlayerProfile()->FriendCache.m_cache["friend"] = std::make_shared<game::FriendCache::CachedFriend>();
    EndSync(ECloudSyncResult::Success_Loaded, newer);
    EXPECT_EQ(manager->GetPlayerProfile(), newer.get());
    EXPECT_TRUE(newer->FriendCache.m_cache.contains("friend"));
    EXPECT_THAT(listener->names, ElementsAre("old", "new"));
    EXPECT_TRUE(manager->HaveOstrelID());
    FinishWork();
    FinishWork();

    backend.isConnected = false;
    manager->CloudSync(false);
    // Each of the two frames reports a failure, and the backend is not asked. The request stays
    // open, though, and goes out in the first frame with a connection.
    RunFrames(2);
    EXPECT_THAT(listener->results,
                ElementsAre(ECloudSyncResult::Success_Loaded, ECloudSyncResult::Failed, ECloudSyncResult::Failed));
    backend.isConnected = true;
    RunFrames();
    EXPECT_THAT(backend.syncs, ElementsAre(true, false));

    manager->CloudSync(true); // the player signs in while it is under way
    manager->CloudSync(false);
    // Both requests wait for the running sync and then go out as one. The later false does not
    // take back the true.
    RunFrames();
    EndSync(ECloudSyncResult::Success_Saved);
    RunFrames();
    EXPECT_THAT(backend.syncs, ElementsAre(true, false, true)) << "his other saves would not be found";
}

TEST_F(Player, AsksABackendThatDoesNotHelpLessAndLessOften) {
    // Plays 100 seconds in frames of one second. Whenever the backend has been asked, it notes the
    // second and answers at once with the same result.
    const auto countSeconds = [&](ECloudSyncResult result) {
        std::vector<int> asked;
        for (int second = 0; second < 100; ++second) {
            RunFrames(1, 1);
            if (backend.isBusy) {
                asked.push_back(second);
                EndSync(result);
            }
        }
        return asked;
    };
    Load();
    manager->CloudSync(false);
    // The waits double from 1 to 2, 4, 8 and 16 seconds and then stay at 30, so 31 is followed by
    // 61 and 91.
    EXPECT_THAT(countSeconds(ECloudSyncResult::Failed), ElementsAre(0, 1, 3, 7, 15, 31, 61, 91)) << "nobody knows the player";

    PlayerProfile& profile = *manager->GetPlayerProfile();
    profile.OstrelID = profile.OstrelPublicKey = "p1";
    // Ends the request that kept failing. The next sync comes only from the transaction below, and
    // the waits begin at 1 second again.
    EndSync(ECloudSyncResult::Success_Saved);
    game::Transaction transaction(game::TransactionType::DiaryReward, game::TransactionEnvironment::Unknown);
    transaction.items.emplace_back("coins", 1);
    profile.Inventory.ApplyTransaction(transaction);
    // The first frame already takes a second, so at 10 the transaction is 11 seconds old and due
    // for upload. The syncs succeed but leave it in the log, so it remains due, and the waits grow
    // as they do after failures.
    EXPECT_THAT(countSeconds(ECloudSyncResult::Success_Saved), ElementsAre(10, 11, 13, 17, 25, 41, 71))
        << "another phone is ahead: the transaction stays";
}

TEST_F(Player, PlaysWithoutAServer) {
    // Has to come before Load, as the fixture's constructor has already registered a backend.
    game::CloudBackend::Set(nullptr);
    Load();
    const auto result = std::make_shared<game::CloudSyncResult>();
    const engine::RoutineHandle sync = manager->StartRoutine(manager->CloudSync_Coroutine(result, true));
    RunFrames(10);
    // Without a backend the routine does not give up at once: it is still running after ten frames
    // and has ended a second later, with a result that allows another try.
    EXPECT_TRUE(sync.IsRunning());
    RunSeconds(1);
    EXPECT_FALSE(sync.IsRunning());
    EXPECT_TRUE(result->m_mayRetry);
    EXPECT_THAT(listener->results, ElementsAre(ECloudSyncResult::Failed));
}

} // namespace
