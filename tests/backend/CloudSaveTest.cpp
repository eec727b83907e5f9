/*
 * Plays whole scenarios of cloud saving with a real game on one or more phones, and checks what
 * the player has at the end. A scenario starts the game, mostly earns or pays through
 * transactions, and then syncs or uploads through the manager, while the line between phone and
 * backend loses, doubles or changes requests and answers as the test asks. Sync() is expected to
 * end as saved and Sync(true) as loaded, unless the test provokes a failure. The phones of a test
 * differ in their folder but meet the same backend and the same social account, so what one phone
 * uploads is what the next one finds. Faults set on the line stay until the test takes them back,
 * which is why most tests reset them before the final checks.
 */
#include "TestBackend.h"
#include "backend/NetUtil.h"
#include "player/DiaryServices.h"

#include <gmock/gmock.h>

using game::ECloudSyncResult;
using game::NetUtil;
using testing::ElementsAre;

namespace {

// The phone in hand is whatever folder the running game uses, and the account is whatever
// social.account holds. The two change independently, so switching phones keeps the account.
class CloudSave : public test::Backend {
protected:
    // Only sets the account that the game will find. The backend hears of it with a later sync, so
    // call this before the Sync that should use it.
    void LogIn(const std::string& name) { social.account = {game::EExternalIDType::FACEBOOK, name, "proof"}; }
    // Goes on with a phone used before when the name is known, since its folder still holds that
    // phone's save, and begins with an empty folder otherwise.
    void UsePhone(const std::string& name) {
        // The game has to close before the folder changes, or the running game of one phone would
        // go on with the folder of the other.
        CloseGame();
        engine::Folders::SetPersistent(m_folder / name);
        StartGame();
    }
    // The second one, with the first one's save, stays in the player's hand.
    void PlayOnTwoPhones() {
        // Both phones get the same account, so the Sync(true) on the second one finds the player
        // that the first one has saved.
        LogIn("42");
        // UsePhone begins with closing a game, so one runs here first. It isn't the game of either
        // phone.
        StartGame();
        UsePhone("first");
        // Without this the first sync would register the player, and a second one would be needed
        // to bring the save.
        manager->InitialiseAnalytics();
        EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
        UsePhone("second");
        EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    }
    // The price goes into the item as spent, with nothing gained. Each call names the same task,
    // so two phones that call this on the same day pay for one and the same task.
    void PayForTask(const std::string& currency, int64_t price) {
        game::Transaction task(game::TransactionType::DiaryReward, game::TransactionEnvironment::Diary);
        task.items.emplace_back(currency, 0, price);
        task.diaryTask = "curtains";
        EXPECT_TRUE(Profile().Inventory.ApplyTransaction(task));
    }
    // Sends only the transaction log, as the shop does, without asking for a sync result. The
    // routine reports through the shared object, which is therefore read only after Run has
    // finished it.
    bool Upload() {
        const auto upload = std::make_shared<game::BrixoOstrelManager::FlushTransactionLogResult>();
        Run(manager->FlushToServer(upload));
        return upload->Success;
    }
};

TEST_F(CloudSave, APlayerKeepsEverythingOnANewPhone) {
    LogIn("42");
    StartGame().Name = "Ines";
    Gain("coins", 120);
    Gain("Outfit_F_N001", 1);
    // Set directly and not by a transaction, so this score can reach the backend only with the
    // save itself.
    Profile().LevelScores.SetScore({{9000, 3}, "7"});
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved); // makes the player known
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved); // and brings everything there
    EXPECT_EQ(Profile().Inventory.TransactionLogLength(), 0);
    const std::string id = Profile().OstrelID;

    // The new phone has no save but the account is still set, so the account alone must lead back
    // to the player.
    TakeNewPhone();
    EXPECT_TRUE(StartGame().Name.empty());
    // The answer now lacks the items. Loading the rest of it would give a player with a name but
    // no coins, so the whole load has to fail.
    line.HideMember("items");
    EXPECT_EQ(Sync(true), ECloudSyncResult::Failed) << "a player without her things";
    // Takes the hiding back, so the same sync now gets the full answer.
    line.change = nullptr;
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    EXPECT_EQ(Profile().OstrelID, id);
    EXPECT_EQ(Profile().Name, "Ines");
    EXPECT_EQ(Count("coins"), 120);
    EXPECT_EQ(Count("Outfit_F_N001"), 1);
}

// The connection breaks at each step of the way from a new player to a saved one, before and after the server has done its part.
TEST_F(CloudSave, ABrokenConnectionLosesAndDoublesNothing) {
    LogIn("42");
    // Six steps, each with the request lost and with only the answer lost, make twelve rounds with
    // a new player each.
    for (int step = 1; step <= 6; ++step)
        for (const bool hasArrived : {false, true}) {
            SCOPED_TRACE(testing::Message() << "request " << step << (hasArrived ? " arrives" : " is lost"));
            TakeNewPhone();
            // An account of its own for each round, such as "3a" and "3b" for the third step,
            // keeps a round from finding the player of an earlier one.
            social.account->m_ID = std::to_string(step) + (hasArrived ? "a" : "b");
            // The step to break is counted in requests from here on, so those of earlier rounds
            // must go first.
            line.requests.clear();
            (hasArrived ? line.breaksAfter : line.breaksBefore) = step;
            StartGame();
            manager->InitialiseAnalytics(); // an id that the phone makes up
            Gain("coins", 100);
            // The results of these syncs aren't checked, as the break may hit whichever of them
            // makes the chosen request. What must hold after each is the count on the phone: 101,
            // 102, 103 and 104.
            for (int i = 0; i < 4; ++i) {
                Sync();
                Gain("coins", 1);
                EXPECT_EQ(Count("coins"), 101 + i);
            }
            line.breaksAfter = line.breaksBefore = 0;
            EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
            EXPECT_EQ(Count("coins"), 104);
            // The phone could be right while the backend is wrong. Loading on an empty phone shows
            // what the backend has counted: 104, neither less for a lost request nor more for one
            // sent again.
            TakeNewPhone();
            StartGame();
            EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
            EXPECT_EQ(Count("coins"), 104);
        }
}

// Transactions of different days don't go together.
TEST_F(CloudSave, ALogOfSeveralDaysTravelsDayByDay) {
    // Earns one coin for each day named, and then empties the list of requests so that a test
    // counts only those of the sync or upload that follows.
    const auto playDays = [&](std::initializer_list<const char*> days) {
        for (const char* const day : days) {
            game::Transaction transaction(game::TransactionType::DiaryReward, game::TransactionEnvironment::Unknown);
            transaction.items.emplace_back("coins", 1);
            transaction.diaryDay = day;
            EXPECT_TRUE(Profile().Inventory.ApplyTransaction(transaction));
        }
        line.requests.clear();
    };
    LogIn("42");
    StartGame();
    manager->InitialiseAnalytics();
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    // Kept to compare with later: the three requests of one sync must all name the save the phone
    // knew before it.
    const int32_t csid = Profile().LastCloudSaveID;

    playDays({"1-1", "1-1", "1-2", "1-3"});
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    // Four transactions of three days make three requests, the first with both of day 1-1.
    ASSERT_EQ(line.requests.size(), 3u);
    // The accounts travel with the first request only and the save with the last only, so the
    // backend gets the save when all the transactions before it have arrived.
    const struct {
        size_t transactions;
        bool hasAccounts;
        bool hasSave;
    } expected[] = {{2, true, false}, {1, false, false}, {1, false, true}};
    for (size_t i = 0; i < 3; ++i) {
        engine::Json login;
        std::string error;
        ASSERT_TRUE(engine::Json::Parse(line.requests[i].body, login, error));
        EXPECT_EQ(login["setInventory"]["log"].GetItems().size(), expected[i].transactions) << i;
        EXPECT_EQ(login["setExternalIDs"].IsObject(), expected[i].hasAccounts) << i;
        EXPECT_EQ(login["updateProfile"].IsObject(), expected[i].hasSave) << i;
        EXPECT_EQ(login["csid"].GetInteger(), csid) << i;
    }
    // Three requests but one save, so the number rises by one and not by three.
    EXPECT_EQ(Profile().LastCloudSaveID, csid + 1);

    const auto upload = std::make_shared<game::BrixoOstrelManager::FlushTransactionLogResult>();
    for (const bool isBroken : {true, false}) {
        playDays({"2-1", "2-2", "2-3"});
        // In the broken round the first day arrives and the second is lost. The upload stops
        // there, and two of three transactions stay in the log.
        line.breaksBefore = isBroken ? 2 : 0;
        Run(manager->FlushToServer(upload));
        EXPECT_EQ(upload->Success, !isBroken);
        // The second round begins with those two and adds three more, and all five go. A part that
        // has arrived must leave the log at once, even when the upload fails later.
        EXPECT_EQ(Profile().Inventory.TransactionLogLength(), isBroken ? 2 : 0);
    }
    // 4 coins from the first days and 3 from each of the two rounds.
    EXPECT_EQ(Count("coins"), 10);
}

// The phone falls back to a file from before the upload, with the 10 coins still in its log and
// the number of the older save, and so sends them a second time.
TEST_F(CloudSave, AKillBetweenUploadAndAnswerDoublesNothing) {
    StartGame();
    manager->InitialiseAnalytics();
    Gain("coins", 100);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    Gain("coins", 10);
    CloseGame();
    // Read after closing, so it has the coins that no sync has brought to the backend yet.
    const auto saved = engine::ReadFile(m_file);
    StartGame();
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    CloseGame();
    engine::WriteFile(m_file, *saved); // the phone died before it could save
    StartGame();
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    // 100 and 10 once. Counting the log again would give 120, and dropping the phone's save
    // without a look at the backend's log would give 100.
    EXPECT_EQ(Count("coins"), 110);
}

// Each round uploads a paid task, puts an old file back in place of the newer one and syncs. The
// backend's later state has to win over the copy, though the copy still has all 9 stars.
TEST_F(CloudSave, AnOldCopyOfTheFileUndoesNoTask) {
    StartGame();
    manager->InitialiseAnalytics();
    Gain("stars", 9);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    // This coin is in the log of the copy, so it comes back and is sent again with each round, yet
    // must count once.
    Gain("coins", 1);
    CloseGame();
    const auto copy = engine::ReadFile(m_file);
    for (int tasks = 1; tasks <= 3; ++tasks) {
        StartGame();
        PayForTask("stars", 1);
        Profile().DiarySettings.DayNumber = tasks + 1;
        // An upload and not a sync: the day must reach the backend this way too, as the file that
        // knows it is about to be replaced.
        EXPECT_TRUE(Upload());
        CloseGame();
        engine::WriteFile(m_file, *copy);
        StartGame();
        EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
        EXPECT_EQ(Profile().DiarySettings.DayNumber, tasks + 1);
        // The star paid in the round stays paid: 8, 7 and 6. The next round starts from this
        // loaded state, not from the copy.
        EXPECT_EQ(Count("stars"), 9 - tasks);
        EXPECT_EQ(Count("coins"), 1);
        CloseGame();
    }
}

// The backend has taken a save but the phone never got the answer, so the phone still names the
// older one. It must be recognised as the same phone going on, and not be given the backend's
// state in place of its own newer day.
TEST_F(CloudSave, APhoneThatHasNotHeardOfItsLastSaveGoesOn) {
    StartGame();
    manager->InitialiseAnalytics();
    Gain("stars", 5);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    // breaksAfter lets the request through and loses the answer, so the backend has it while the
    // phone counts the sync as failed.
    const auto loseAnswer = [&] {
        line.requests.clear();
        line.breaksAfter = 1;
        EXPECT_EQ(Sync(), ECloudSyncResult::Failed);
        line.breaksAfter = 0;
    };
    const auto loseAnswerAboutCoin = [&] {
        Gain("coins", 1);
        loseAnswer();
    };
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"nothing new", loseAnswer},
        {"a coin", loseAnswerAboutCoin},
        {"a coin each time",
         [&] {
             // Two answers lost in a row leave the phone two steps behind instead of one.
             loseAnswerAboutCoin();
             loseAnswerAboutCoin();
         }},
        {"a coin, before a day whose transactions travel apart",
         [&] {
             loseAnswerAboutCoin();
             // Has no items. Its other day is enough to split the next sync into several requests.
             game::Transaction later(game::TransactionType::DiaryReward, game::TransactionEnvironment::Unknown);
             later.diaryDay = "1-2";
             EXPECT_TRUE(Profile().Inventory.ApplyTransaction(later));
         }},
        {"all arrives twice",
         [&] {
             Gain("coins", 1);
             // The backend gets each request twice, so the second copy arrives when the first has
             // already been taken.
             line.isDoubled = true;
             EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
             line.isDoubled = false;
         }},
    };
    for (const auto& [name, happen] : cases) {
        SCOPED_TRACE(name);
        happen();
        // The phone moves on after the trouble. Loading the backend's save now would undo both
        // this payment and the new day.
        PayForTask("stars", 1);
        const int day = ++Profile().DiarySettings.DayNumber;
        EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
        EXPECT_EQ(Profile().DiarySettings.DayNumber, day);
    }
    // Five stars, and one paid in each of the five cases.
    EXPECT_EQ(Count("stars"), 0);
    // The cases bring 0, 1, 2, 1 and 1 coins.
    EXPECT_EQ(Count("coins"), 5);
}

// The backend refuses the session token, and the account is the way to a new one. That way is
// taken only when the account leads to the same player.
TEST_F(CloudSave, AnAccountReplacesAKeyThatTheBackendNoLongerTakes) {
    LogIn("42");
    StartGame();
    manager->InitialiseAnalytics();
    Gain("coins", 100);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    const std::string id = Profile().OstrelID;
    Profile().OstrelSessionToken.Set("out of date");
    CloseGame();

    StartGame();
    Gain("coins", 1);
    // Makes the answer tell of a player with another id, as if the account belonged to somebody
    // else.
    line.change = [&](server::Reply& answer) {
        if (const size_t found = answer.body.find(id); found != std::string::npos)
            answer.body.replace(found, id.size(), "another");
    };
    EXPECT_EQ(Sync(), ECloudSyncResult::Failed);
    EXPECT_EQ(Profile().OstrelID, id) << "she is somebody else now";
    line.change = nullptr;
    // With the true answer the account gives the same player back, and the coin that waited in the
    // log arrives too: 101.
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    EXPECT_EQ(Profile().OstrelID, id);
    EXPECT_EQ(Profile().Inventory.TransactionLogLength(), 0);
    EXPECT_EQ(Count("coins"), 101);
}

// This player has no account to fall back on. A single refusal must be followed by another try in
// the same sync, not by a registration as somebody new.
TEST_F(CloudSave, OneRefusalMakesNobodySomebodyElse) {
    StartGame();
    manager->InitialiseAnalytics();
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    const std::string id = Profile().OstrelID;
    // The lambda keeps its own flag, hence mutable: std::exchange gives true at the first answer
    // and false from then on.
    line.change = [refuses = true](server::Reply& answer) mutable {
        if (std::exchange(refuses, false))
            answer.status = 401;
    };
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    EXPECT_EQ(Profile().OstrelID, id);
}

// A database may be lost, and a line may double the request that makes a player known.
TEST_F(CloudSave, WhomTheBackendNoLongerKnowsBringsEverythingAgain) {
    // Three cases: no account, no account with the line cut at the third request, and an account
    // with a whole line.
    for (const auto& [hasAccount, isCut] : {std::pair(false, false), {false, true}, {true, false}}) {
        TakeNewPhone();
        if (hasAccount)
            LogIn("42");
        StartGame();
        manager->InitialiseAnalytics();
        Gain("coins", 100);
        game::Transaction level(game::TransactionType::Match3CompleteReward, game::TransactionEnvironment::Unknown);
        // The same level is won on both days, so it must count as 3 stars and not as 6.
        level.levelScore.emplace().Level = "7";
        level.levelScore->Stars = 3;
        for (const char* const day : {"1-1", "1-2"}) { // which travel apart
            level.diaryDay = day;
            EXPECT_TRUE(Profile().Inventory.ApplyTransaction(level));
        }
        line.requests.clear();
        // In the cut case a part of the log has arrived before the players are lost, and the rest
        // is still on the phone.
        line.breaksBefore = isCut ? 3 : 0;
        EXPECT_EQ(Sync(), isCut ? ECloudSyncResult::Failed : ECloudSyncResult::Success_Saved);
        line.breaksBefore = 0;
        const std::string id = Profile().OstrelID;
        LosePlayers();
        Gain("coins", 5);
        // The log now holds only what the backend hadn't taken, so sending just that would lose
        // the rest. All 105 coins have to come, including those that had left the log long before.
        EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
        EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
        EXPECT_EQ(Profile().OstrelID, id);
        EXPECT_EQ(Count("coins"), 105);
        EXPECT_EQ(Profile().LevelScores.TotalStarsFromLevels(), 3);
    }
}

// There is no InitialiseAnalytics here, so the first sync is the registration, and it reaches the
// backend twice. The next sync has to go on with that player and her 100 coins.
TEST_F(CloudSave, ARegistrationThatArrivesTwiceMakesOnePlayer) {
    StartGame();
    Gain("coins", 100);
    line.isDoubled = true;
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    EXPECT_EQ(Count("coins"), 100);
}

// Transactions of both phones add up, but a payment counts only in the save that has the task.
// Whichever save is chosen, coins and tasks must fit together.
TEST_F(CloudSave, TwoPhonesWithOneAccountShareOneProfile) {
    LogIn("42");
    StartGame();
    UsePhone("first");
    manager->InitialiseAnalytics();
    Gain("coins", 100);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    UsePhone("second");
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    Gain("coins", 20);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);

    // Which hasn't heard of that, has paid for a task that the other save doesn't have, and earned something.
    UsePhone("first");
    PayForTask("coins", 50);
    Gain("coins", 3);
    // With a menu the other save is only offered, in social.kept, and the phone goes on with its
    // own until ApplyCloudSync is run.
    social.hasMenu = true;
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    // 100 and 20 from the other phone, less 50, and 3 earned here.
    EXPECT_EQ(Count("coins"), 73) << "what is paid is paid while this save is played";
    EXPECT_TRUE(Upload()) << "nobody is offline";
    Gain("coins", 4); // the menu still tells of the other save
    Run(manager->ApplyCloudSync(social.kept, ""));
    social.hasMenu = false;
    // 73 and 4 more make 77, and the 50 come back because the save now taken doesn't have the task
    // that they paid for.
    EXPECT_EQ(Count("coins"), 127);
    EXPECT_TRUE(Upload());
    UsePhone("second");
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    EXPECT_EQ(Count("coins"), 127);
}

// The other save was fetched before the last 3 coins were uploaded. Applying it as it was then
// would lose them.
TEST_F(CloudSave, WhatIsUploadedWhileAnotherSaveWaitsIsInItToo) {
    PlayOnTwoPhones();
    Gain("coins", 20);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);

    UsePhone("first");
    social.hasMenu = true;
    // Renames the member in answers to requests that bring no save, so the upload below can't
    // refresh the waiting save by itself. The 15 characters are the name with its quotes.
    line.change = [](test::Answer& answer) { // tells of a save only who brings one
        const size_t found = answer.body.find("\"profileOutput\"");
        if (found != std::string::npos && answer.request.body.find("\"updateProfile\":{") == std::string::npos)
            answer.body.replace(found, 15, "\"unknown\"");
    };
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    // Held here, as social.kept may change with what follows.
    const auto other = social.kept;
    social.hasMenu = false;
    Gain("coins", 3);
    EXPECT_TRUE(Upload());
    Run(manager->ApplyCloudSync(other, ""));
    // 20 from the second phone and 3 uploaded while the save waited. They may come in only after
    // the change, so this waits for them.
    RunUntil([&] { return Count("coins") == 23; });
}

// The first phone takes over the day of the second, but keeps what was bought on it a moment ago,
// which the other save can't know.
TEST_F(CloudSave, AGameThatStaysOpenGoesOnFromWhereAnotherPhoneIs) {
    PlayOnTwoPhones();
    Profile().DiarySettings.DayNumber = 2;
    Gain("stars", 1);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);

    UsePhone("first");
    social.hasMenu = true;
    // Emptied so that the wait below ends with the outcome of this sync and not with an earlier
    // one.
    social.kept = nullptr;
    Gain("stars", 1);
    Profile().LifeModificationData.InfiniteLifeEndTime = 1000; // just bought
    Profile().LatestIapTime = 900;
    Sync();
    RunUntil([&] { return social.kept && social.kept->m_loadedProfile; });
    Run(manager->ApplyCloudSync(social.kept, ""));
    EXPECT_EQ(Profile().DiarySettings.DayNumber, 2);
    EXPECT_EQ(Profile().LifeModificationData.InfiniteLifeEndTime, 1000);
    EXPECT_EQ(Profile().LatestIapTime, 900);
    // One star from each phone.
    RunUntil([&] { return Count("stars") == 2; });
}

TEST_F(CloudSave, OfTwoPhonesThatDanceTheSameLevelOfACupTheFirstCounts) {
    PlayOnTwoPhones();
    const auto reply = std::make_shared<game::GetTournamentStatusOutput>();
    Run(manager->GetTournamentStatus("v", reply));
    const std::string cup = reply->m_leaderboard->TournamentID;
    // Level 0 joins the cup and a higher level posts a score to it. Either way it gives true when
    // the reply names no reason for failure.
    const auto send = [&](int level, int64_t points) {
        game::LeaderboardEntry score;
        score.Score = points;
        Run(level == 0 ? manager->JoinTournament("v", cup, score, false, {}, reply)
                       : manager->PostTournamentScore("v", cup, reply->m_leaderboard->BucketID, level, score, {}, reply));
        return reply->FailureReason.empty();
    };
    // Reads the player's points from the table of the latest reply, so it is valid only after a
    // send that was accepted.
    const auto count = [&] {
        const game::Leaderboard& table = *reply->m_leaderboard;
        return table.Players->at(size_t(table.FindPosition(Profile().OstrelID))).Score;
    };
    // The phone called second is in hand at the start of each round. Its 100 points are taken, the
    // 20 of the other are refused, and the same 100 once more are accepted without counting again.
    for (const int level : {0, 1}) {
        EXPECT_TRUE(send(level, 100));
        UsePhone("first");
        EXPECT_FALSE(send(level, 20));
        UsePhone("second");
        EXPECT_TRUE(send(level, 100)) << "once more: the answer got lost";
        // 100 after joining and 200 after the next level, so the repeated send has added nothing.
        EXPECT_EQ(count(), 100 * (level + 1));
    }
}

// Each would make the other's save an old one, and both are open for long.
TEST_F(CloudSave, ASaveFromAnotherPhoneIsNotSentBack) {
    PlayOnTwoPhones();
    Gain("coins", 20);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);

    UsePhone("first");
    social.hasMenu = true;
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    // Emptied after the load, so that only what applying the save sends is seen.
    line.requests.clear();
    Run(manager->ApplyCloudSync(social.kept, ""));
    // A save that was merely due would not have sent anything yet. Waiting until none is pending
    // makes the empty list below mean something.
    RunUntil([] { return !game::PlayerManager::Instance()->IsCloudSaveInProgressOrPending(); });
    EXPECT_EQ(Count("coins"), 20);
    EXPECT_TRUE(line.requests.empty());
}

// The first phone pays and closes without a sync, and the second is then opened with the older
// state. Its sync must not make the first phone's newer state look old.
TEST_F(CloudSave, AGlanceAtTheGameOnAnotherPhoneUndoesNothing) {
    PlayOnTwoPhones();
    Gain("stars", 1);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    UsePhone("first");
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    PayForTask("stars", 1);
    Profile().DiarySettings.DayNumber = 2;
    UsePhone("second");
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    UsePhone("first");
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    EXPECT_EQ(Profile().DiarySettings.DayNumber, 2);
    EXPECT_EQ(Count("stars"), 0);

    // No transaction tells of this change, so it has to travel with the save itself.
    Profile().DidVisitShop = true; // nothing that is counted
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    UsePhone("second");
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    EXPECT_TRUE(Profile().DidVisitShop);
}

// Both are open when the player has the star for it. The shop uploads what the player has.
TEST_F(CloudSave, TwoPhonesPayOnceForOneTask) {
    LogIn("42");
    StartGame();
    UsePhone("tablet");
    manager->InitialiseAnalytics();
    Gain("stars", 1);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    UsePhone("phone");
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    PayForTask("stars", 1);
    EXPECT_TRUE(Upload());
    // The tablet hasn't heard of the payment: its own save still has the star and lets the player
    // pay again.
    UsePhone("tablet");
    PayForTask("stars", 1);
    Gain("coins", 5);
    EXPECT_TRUE(Upload());
    UsePhone("phone");
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    // The two payments are for one task, so they take one star together and not two, while the 5
    // coins earned beside them still count.
    EXPECT_EQ(Count("stars"), 0);
    EXPECT_EQ(Count("coins"), 5);
}

// Each phone exchanges the diamonds when it starts, without knowing of the other. The backend must
// see both as one exchange, else there would be 1600 coins.
TEST_F(CloudSave, TwoPhonesMakeCoinsOfTheSameDiamondsOnce) {
    LogIn("42");
    StartGame();
    UsePhone("tablet");
    manager->InitialiseAnalytics();
    Gain("diamonds", 100); // which a start of the game makes 800 coins
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    UsePhone("phone");
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    EXPECT_EQ(Count("coins"), 800);
    UsePhone("tablet");
    EXPECT_EQ(Count("coins"), 800);
    // Going round the phones again shows that neither a later start nor a later upload exchanges
    // them once more.
    for (const char* const name : {"tablet", "phone", "tablet"}) {
        UsePhone(name);
        EXPECT_TRUE(Upload());
        EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
        EXPECT_EQ(Count("coins"), 800);
        EXPECT_EQ(Count("diamonds"), 0);
    }
}

TEST_F(CloudSave, ThePlayerMayChooseAmongProfilesOfOneAccount) {
    StartGame();
    manager->InitialiseAnalytics();
    Profile().Name = "Old";
    game::Transaction level(game::TransactionType::DiaryReward, game::TransactionEnvironment::Unknown);
    level.items.emplace_back("coins", 100);
    level.levelScore.emplace().Level = "1";
    level.levelScore->Stars = 3;
    EXPECT_TRUE(Profile().Inventory.ApplyTransaction(level));
    LogIn("42");
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    const std::string old = Profile().OstrelID;

    // Without the account the new phone becomes a player of its own. Only after that does it log
    // in to the account that the old one already belongs to.
    social.account.reset();
    TakeNewPhone();
    StartGame();
    manager->InitialiseAnalytics();
    Gain("coins", 7);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    LogIn("42");
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    EXPECT_EQ(Count("coins"), 7) << "the choice is the player's";
    ASSERT_TRUE(social.kept);
    ASSERT_EQ(social.kept->m_otherProfiles.size(), 1u);
    // What the player sees to choose by: the name, the account, the coins and the level stars of
    // the profile that isn't in play.
    const game::LoginV1Output::CompareProfile& other = social.kept->m_otherProfiles[0];
    EXPECT_EQ(other.Profile.PlayerName, "Old");
    EXPECT_EQ(other.ExternalIDs.at(0).Id, "42");
    EXPECT_EQ(other.Inventory.at(0).Gained, 100);
    EXPECT_EQ(other.LevelStars, 3);

    const auto choice = social.kept;
    const std::string young = Profile().OstrelID;
    // A copy with a loaded profile, but nobody waits for it any more, so applying it must change
    // nothing.
    const auto late = std::make_shared<game::CloudSyncOutcome>(*choice);
    late->m_loadedProfile = std::make_shared<game::PlayerProfile>();
    social.isAwaited = false;
    Run(manager->ApplyCloudSync(late, ""));
    EXPECT_EQ(Profile().OstrelID, young) << "she has gone on";
    social.isAwaited = true;
    // Belongs to the profile that is about to be left, and must be uploaded for that one before
    // the change.
    Gain("coins", 3); // a level that was still under way
    const engine::RoutineHandle change = manager->StartRoutine(manager->ApplyCloudSync(choice, old));
    EXPECT_FALSE(manager->CloudSync(false)) << "what one save has earned would go to the other";
    RunUntil([&] { return !change.IsRunning(); });
    EXPECT_EQ(Profile().OstrelID, old);
    EXPECT_EQ(Count("coins"), 100);
    EXPECT_EQ(Profile().LevelScores.TotalStarsFromLevels(), 3);
    social.hasMenu = true;
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    EXPECT_TRUE(social.kept->m_otherProfiles.empty()) << "nobody is asked twice";
    // Back to the young profile: its 7 coins and the 3 earned just before leaving it.
    Run(manager->ApplyCloudSync(choice, young));
    EXPECT_EQ(Count("coins"), 10) << "the save that was left lacks its last level";

    // Holds the change at its login, so that a coin can be earned after its upload has begun.
    line.Hang("/login/v1/");
    const engine::RoutineHandle haste = manager->StartRoutine(manager->ApplyCloudSync(choice, old));
    RunUntil([&] { return line.IsHanging(); });
    Gain("coins", 1);
    line.GoOn();
    RunUntil([&] { return !haste.IsRunning(); });
    // The coin came too late for that upload, so the change is given up instead of leaving the
    // coin behind.
    EXPECT_EQ(Profile().OstrelID, young) << "a save is left only once all of it is uploaded";
}

// A friend signs in on this phone now and then.
TEST_F(CloudSave, EachAccountComesBackToItsOwnSave) {
    std::map<std::string, std::string> saves;
    const std::string accounts[] = {"friend", "mine"};
    for (const std::string& account : accounts) {
        TakeNewPhone();
        LogIn(account);
        StartGame();
        manager->InitialiseAnalytics();
        game::Transaction level(game::TransactionType::Match3CompleteReward, game::TransactionEnvironment::Unknown);
        level.levelScore.emplace().Level = "1";
        EXPECT_TRUE(Profile().Inventory.ApplyTransaction(level));
        EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
        saves[account] = Profile().OstrelID;
    }
    // Both players exist by now, each with an account of its own, and the phone still has the save
    // of the last one.
    social.hasMenu = true;
    for (int visit = 0; visit < 2; ++visit)
        for (const std::string& account : accounts) {
            SCOPED_TRACE(testing::Message() << account << " " << visit);
            LogIn(account);
            EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
            ASSERT_EQ(social.kept->m_otherProfiles.size(), 1u);
            // Choosing by id ties the account to that save, so the sync right after it has no
            // other profile to offer.
            Run(manager->ApplyCloudSync(social.kept, saves[account]));
            EXPECT_EQ(Profile().OstrelID, saves[account]);
            EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
            EXPECT_TRUE(social.kept->m_otherProfiles.empty()) << "nobody is asked twice";
        }

    LogIn("friend");
    EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    Run(manager->ApplyCloudSync(social.kept, "")); // by mistake, and the phone stays with that account for a while
    for (const std::string& account : {"mine", "friend"}) {
        LogIn(account);
        EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
        // After the mistaken choice the other save must still be offered, so that the player can
        // go back to it.
        ASSERT_EQ(social.kept->m_otherProfiles.size(), 1u) << "the mistake is for ever";
        Run(manager->ApplyCloudSync(social.kept, saves[account]));
    }
    social.hasMenu = false;
    // Empty phones show what the backend itself remembers: each account leads to its own save
    // again.
    for (const std::string& account : accounts) {
        TakeNewPhone();
        LogIn(account);
        StartGame();
        EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
        EXPECT_EQ(Profile().OstrelID, saves[account]);
    }
}

// Whatever else goes on, and though the line breaks now and then.
TEST_F(CloudSave, EachSaveOfAnAccountKeepsWhatWasEarnedInIt) {
    std::map<std::string, int64_t> earned;
    // Credits the coin to the profile in play at this moment, which may change between two calls
    // while a change is running.
    const auto winLevel = [&] {
        game::Transaction level(game::TransactionType::DiaryReward, game::TransactionEnvironment::Unknown);
        level.items.emplace_back("coins", 1);
        level.levelScore.emplace().Level = "1";
        EXPECT_TRUE(Profile().Inventory.ApplyTransaction(level));
        ++earned[Profile().OstrelID];
    };
    LogIn("42");
    for (int i = 0; i < 2; ++i) {
        // The account is taken away while the player is made, so the second one doesn't become the
        // first. It is put back for the sync that joins the player to it.
        const auto account = std::exchange(social.account, std::nullopt);
        TakeNewPhone();
        StartGame();
        manager->InitialiseAnalytics();
        winLevel();
        ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
        social.account = account;
        ASSERT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
    }
    // A copy, because later syncs may replace what social.kept points to. Each round below gets a
    // fresh copy of it in turn.
    const game::CloudSyncOutcome choice = *social.kept;
    ASSERT_EQ(choice.m_otherProfiles.size(), 1u);

    int changes = 0;
    for (int i = 0; i < 20; ++i) {
        // The first ten rounds have a whole line, and the last ten one that breaks again and
        // again.
        line.breaksEach = i < 10 ? 0 : 7;
        // The map has exactly the two players as keys, so whichever end isn't in play is the other
        // one.
        const std::string other = earned.begin()->first == Profile().OstrelID ? earned.rbegin()->first : earned.begin()->first;
        const auto uploaded = std::make_shared<game::BrixoOstrelManager::FlushTransactionLogResult>();
        // Costs nothing, but gives the upload a transaction to carry while the change is started
        // beside it.
        PayForTask("stars", 0);
        const engine::RoutineHandle upload = manager->StartRoutine(manager->FlushToServer(uploaded));
        const engine::RoutineHandle change =
            manager->StartRoutine(manager->ApplyCloudSync(std::make_shared<game::CloudSyncOutcome>(choice), other));
        int left = 5;
        RunUntil([&] {
            // Up to five levels are won just when the log has nothing left to flush, the moment at
            // which a change might take the profile to be fully uploaded.
            if (upload.IsRunning() && left > 0 && !game::BrixoOstrelManager::IsTransactionFlushNeeded()) {
                --left;
                winLevel();
            }
            // Asks for a sync at each step as well, so that upload, change and sync compete for
            // the same log.
            if (upload.IsRunning() || change.IsRunning())
                manager->CloudSync(false);
            return !upload.IsRunning() && !change.IsRunning() && !manager->IsCloudLoadingOrSaving();
        });
        // Holds for whichever profile is in play after the round, whether the change went through
        // or was given up.
        ASSERT_EQ(Count("coins"), earned[Profile().OstrelID]) << i;
        changes += Profile().OstrelID == other;
    }
    // A change may fail for good reason, but if few of the 20 went through, the checks above would
    // have tested little.
    EXPECT_GT(changes, 10);
}

// Whatever comes back, the player keeps what is on the phone.
TEST_F(CloudSave, NoAnswerTakesAnythingAway) {
    // From no JSON at all, through wrong types, to answers that look right but lack a part or have
    // a broken one.
    const std::string replies[] = {
        "",
        "null",
        "[]",
        "{}",
        "{\"csid_matched\":true}",
        "<html>",
        R"({"csid_matched":true,"inventoryOutput":{"items":[]},"profileOutput":{"profile":{"id":"x","kv":{}},"csid":9}})",
        R"({"csid_matched":true,"inventoryOutput":{"items":7},"profileOutput":null})",
        R"({"csid_matched":true,"getError":true,"inventoryOutput":{"items":[{"id":"coins","gained":1}]}})",
        R"({"csid_matched":1,"compareOutput":{"otherProfiles":[{}]},"inventoryOutput":null})",
    };
    failOnErrors = false;
    StartGame();
    manager->InitialiseAnalytics();
    Gain("coins", 100);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    // Each reply is tried with and without leave to switch the profile, as both ways read the
    // answer.
    for (const std::string& reply : replies)
        for (const bool maySwitchProfile : {false, true}) {
            line.change = [&](server::Reply& answer) { answer.body = reply; };
            EXPECT_EQ(Sync(maySwitchProfile), ECloudSyncResult::Failed) << reply;
            EXPECT_EQ(Count("coins"), 100) << reply;
        }
    Profile().LevelScores.SetScore({{9000, 3}, "7"});
    // Missing scores are no reason to fail the sync, but they mustn't be read as a player without
    // any.
    line.HideMember("levelscores");
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    EXPECT_EQ(Profile().LevelScores.TotalStarsFromLevels(), 3);
    line.SpoilAnswers();
    // Alternates between the two kinds of sync. Their results don't matter, only that the coins
    // are still 100 afterwards.
    for (int i = 0; i < 60; ++i)
        Sync(i % 2);
    line.change = nullptr;
    EXPECT_NE(Sync(), ECloudSyncResult::Failed);
    EXPECT_EQ(Count("coins"), 100);
}

// What leaves the log depends on what the answer proves, not on whether the sync succeeds.
TEST_F(CloudSave, WhatTheBackendHasTakenIsNotSentAgain) {
    StartGame();
    manager->InitialiseAnalytics();
    Gain("coins", 100);
    EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    Gain("coins", 1);
    // Says that the log was taken but reading the player failed. The sync fails, yet sending the
    // coin again would be needless, so the log is empty.
    line.change = [](server::Reply& answer) { answer.body = R"({"csid_matched":true,"getError":true})"; };
    EXPECT_EQ(Sync(), ECloudSyncResult::Failed);
    EXPECT_EQ(Profile().Inventory.TransactionLogLength(), 0);
    EXPECT_EQ(Count("coins"), 101);
    Gain("coins", 1);
    // Without the error or any output this is no proof that the transaction was taken, so it stays
    // in the log.
    line.change = [](server::Reply& answer) { answer.body = R"({"csid_matched":true})"; };
    EXPECT_EQ(Sync(), ECloudSyncResult::Failed);
    EXPECT_EQ(Profile().Inventory.TransactionLogLength(), 1) << "anybody may have said so";
    EXPECT_FALSE(manager->GetLastCloudSyncResult().m_mayRetry);
}

// Cups, shop and friends wait for that.
TEST_F(CloudSave, WhoStartsWithoutALineIsKnownSoonAfterItIsBack) {
    // Stands in for the diary's menu and reports that a level could be played. It lives on the
    // stack, so it has to be unset before the test ends.
    struct Menu final : game::DiaryServices {
        bool IsReadyToPlayLevel() override { return true; }
    } menu;
    StartGame();
    manager->InitialiseAnalytics();
    Gain("coins", 100);
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    CloseGame();

    StartGame();
    ASSERT_EQ(Profile().Inventory.TransactionLogLength(), 0) << "nothing to upload";
    game::DiaryServices::Set(&menu);
    // The player was known in the last run, but this start can't confirm it without a line.
    line.isBroken = true;
    game::PlayerManager& player = *game::PlayerManager::Instance();
    player.CloudSync(true);
    RunUntil([&] { return !player.IsCloudSaveInProgressOrPending(); });
    EXPECT_FALSE(player.HaveOstrelID());
    line.isBroken = false;
    // Nothing here calls for another sync. The game has to try again by itself, although its log
    // gives it no cause to.
    RunUntil([&] { return player.HaveOstrelID(); });
    game::DiaryServices::Set(nullptr);
}

// Login pages of networks, those of overloaded servers, and what stands in front of a backend that is being mended.
TEST_F(CloudSave, WhoeverAnswersInTheBackendsPlaceCostsNothing) {
    using enum game::TransactionType;
    // Some have a good status with a wrong body, and some even valid JSON. Neither alone may count
    // as the backend's word that it has taken something.
    const engine::HttpResponse answers[] = {{.status = 200, .body = "\n<!DOCTYPE html><p>We are back soon</p>"},
                                            {.status = 200, .body = "Welcome to our Wi-Fi"},
                                            {.status = 204},
                                            {.status = 302, .body = "{}"},
                                            {.status = 307},
                                            {.status = 200, .body = R"({"error":"login"})"},
                                            {.status = 200, .body = R"({"maintenance":true})"},
                                            {.status = 200, .body = R"({"status":"ok"})"},
                                            {.status = 200, .body = "{}"},
                                            {.status = 200, .body = "[]"}};
    StartGame();
    manager->InitialiseAnalytics();
    Gain("coins", 100);
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    int day = 0;
    for (const engine::HttpResponse& answer : answers) {
        SCOPED_TRACE(testing::Message() << answer.status << " " << answer.body);
        // Gives each round a level and an outfit of its own, so that nothing earned in one round
        // hides a loss in another.
        ++day;
        line.stranger = answer;
        game::Transaction level(Match3CompleteReward, game::TransactionEnvironment::Unknown);
        level.items.emplace_back("coins", 500);
        level.levelScore.emplace().Level = std::to_string(day);
        level.levelScore->Stars = 3;
        EXPECT_TRUE(Profile().Inventory.ApplyTransaction(level));
        game::Transaction pack(IAP, game::TransactionEnvironment::Shop);
        pack.items.emplace_back("coins", 2400, 0, 2400);
        EXPECT_TRUE(Profile().Inventory.ApplyTransaction(pack));
        Gain("Outfit_F_N00" + std::to_string(day), 1);
        // Both ways to the backend must see through the answer and keep the log.
        EXPECT_FALSE(Upload());
        EXPECT_EQ(Sync(), ECloudSyncResult::Failed);

        line.stranger.reset();
        EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
        // The restart and the load show that neither the phone's file nor the backend has lost or
        // doubled anything.
        CloseGame();
        StartGame();
        EXPECT_EQ(Sync(true), ECloudSyncResult::Success_Loaded);
        // Each round brings 500 for the level and 2400 for the pack: 3000 after the first and
        // 29100 after the tenth.
        EXPECT_EQ(Count("coins"), 100 + day * 2900);
        EXPECT_EQ(Count("Outfit_F_N00" + std::to_string(day)), 1);
        EXPECT_EQ(Profile().LevelScores.TotalStarsFromLevels(), day * 3);
    }
}

TEST_F(CloudSave, ADeveloperTakesTheInternetAwayAndGivesItBack) {
    StartGame();
    ASSERT_NE(Sync(), ECloudSyncResult::Failed);
    // Empties the list of the first sync's requests, so that the check below sees only what is
    // sent without a network.
    line.TakePaths();
    NetUtil::DebugToggleFakeNoInternet();
    EXPECT_FALSE(NetUtil::IsConnectedToNetwork());
    EXPECT_EQ(Sync(), ECloudSyncResult::Failed);
    EXPECT_TRUE(line.requests.empty());
    // The switch is static and the same call turns it back, so without this it would stay on for
    // tests that follow.
    NetUtil::DebugToggleFakeNoInternet();
    EXPECT_TRUE(NetUtil::IsConnectedToNetwork());
    EXPECT_NE(Sync(), ECloudSyncResult::Failed);
}

// Setting the server comes before the start. The sync then fails without a single request and
// allows no retry, as waiting would change nothing, and the coins stay.
TEST_F(CloudSave, WithoutServerASyncEndsAtOnce) {
    game::OstrelSettings::SetServer("");
    StartGame();
    Gain("coins", 100);
    EXPECT_EQ(Sync(), ECloudSyncResult::Failed);
    EXPECT_FALSE(manager->GetLastCloudSyncResult().m_mayRetry);
    EXPECT_EQ(Count("coins"), 100);
    EXPECT_TRUE(line.requests.empty());
}

} // namespace
