#include "DiaryFixture.h"
#include "dance/DanceStepManager.h"
#include "diary/DiaryHandler.h"
#include "diary/DiaryPlacement.h"
#include "fashion/CatalogueItem.h"
#include "framework/InstantMessageSystem.h"
#include "match3/rules/Match3Settings.h"
#include "player/InventoryModels.h"
#include "player/Transaction.h"

using game::DiaryDayID;

namespace {

class DiaryProgressTest : public test::Diary {
protected:
    static std::string GetTasks() {
        std::string text;
        for (const game::DiaryTaskProgressXML& task : Settings().Tasks)
            text += task.UID + (task.Complete ? "+ " : " ");
        return text + "> " + Settings().NextTaskID;
    }
};

TEST_F(DiaryProgressTest, StarsPayTheTasksOfADayAndTheNextDayBegins) {
    Start();
    EXPECT_EQ(Progress().LatestDayID(), (DiaryDayID{"1", 1}));
    EXPECT_EQ(GetTasks(), "a b > a");
    EXPECT_TRUE(Progress().NeedMoreStars());
    GiveStars(2);
    bool completable;
    EXPECT_EQ(Progress().NextIncompleteTask(completable)->task->UID, "a");
    EXPECT_TRUE(completable);
    game::Transaction payment(game::TransactionType::DiaryReward, game::TransactionEnvironment::Diary);
    Progress().InitDiaryTaskTransaction(payment, *Progress().NextIncompleteTask(completable));
    EXPECT_EQ(payment.id, "DiaryTask::1-1:a") << "each phone names it alike";
    CompleteTask();
    EXPECT_EQ(GetTasks(), "a+ b > b");
    EXPECT_TRUE(Progress().NextIncompleteTask(completable)) << "one star is left, it costs two";
    EXPECT_FALSE(completable);
    EXPECT_EQ(Progress().CompletedLevels(), 2) << "a star is a level, held or spent";
    GiveStars(1);
    EXPECT_FALSE(Progress().NeedMoreStars());
    CompleteTask();
    EXPECT_TRUE(Progress().AreAllTasksComplete());
    EXPECT_EQ(Progress().LatestDayID(), (DiaryDayID{"1", 1}));

    Progress().StartNextDiaryDay();
    EXPECT_EQ(GetTasks(), "c > c");
    EXPECT_EQ(Progress().CompletedLevels(), 3);
    Progress().StartNextDiaryDay();
    EXPECT_EQ(Progress().LatestDayID(), (DiaryDayID{"2", 1}));
    EXPECT_EQ(Progress().CompletedLevels(true), 0);
    Progress().StartNextDiaryDay();
    EXPECT_TRUE(Progress().EndOfDiary());
    EXPECT_EQ(Progress().LatestDayID(), (DiaryDayID{"2", 1}));
    EXPECT_FALSE(Progress().NeedMoreStars());
}

TEST_F(DiaryProgressTest, AStarThatTwoPhonesHaveSpentIsForgiven) {
    Start();
    GiveStars(1);
    CompleteTask();
    game::Inventory& things = game::PlayerManager::CurrentProfile()->Inventory;
    game::rest::InventoryItem stars;
    stars.Id = "stars";
    stars.Gained = 1;
    stars.Spent = 2;
    things.SetInventory(nullptr, {stars}, false);
    EXPECT_EQ(Progress().CompletedLevels(), 1);
    Progress().Initialise();
    EXPECT_EQ(things.Get("stars").Count(), 0);
    EXPECT_EQ(things.GetTransactionLog().back()->id, "stars:1:2") << "each phone names it alike";

    game::Transaction task(game::TransactionType::DiaryReward, game::TransactionEnvironment::Diary);
    task.items.emplace_back("stars", 0, 1);
    task.diaryTask = "b";
    GiveStars(1);
    things.PopTransactionLog(things.TransactionLogLength());
    EXPECT_TRUE(things.ApplyTransaction(task));
    stars.Spent = 1;
    things.SetInventory(nullptr, {stars}, true); // the other phone has paid it too, and its save waits
    Progress().Initialise();
    things.TakeBackTasks();
    EXPECT_EQ(things.Get("stars").Count(), 0);
}

TEST_F(DiaryProgressTest, TheNextDayIsFoundWhateverBecameOfTheSavedOne) {
    Start();
    const struct {
        DiaryDayID day;
        std::optional<DiaryDayID> next;
    } cases[] = {
        {{"1", 1}, DiaryDayID{"1", 2}}, {{"1", 2}, DiaryDayID{"2", 1}}, {{"2", 1}, {}}, {{"gone", 4}, DiaryDayID{"1", 1}},
        {{"1", 0}, DiaryDayID{"1", 1}}, {{"1", 9}, DiaryDayID{"2", 1}}, {{"2", 9}, {}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.day.ChapterID + "-" + std::to_string(each.day.DayNumber));
        bool isEnd;
        EXPECT_EQ(Progress().GetNextDay(each.day, isEnd), each.next);
        EXPECT_EQ(isEnd, !each.next);
    }
}

// The last page is for the end, not for somebody whose story has gone on since he was there.
TEST_F(DiaryProgressTest, TheLastPageWaitsUntilThereIsNoNextDay) {
    Start();
    engine::SceneObject::Create("Page").AddComponent<game::DiaryHandler>();
    for (const auto& [chapter, isLast] : {std::pair("1", false), {"2", true}}) {
        Settings().ChapterID = chapter;
        Settings().DayNumber = 1;
        Settings().EndOfDiary = true;
        RunFrames();
        game::InstantMessageSystem::SendMessage(game::DiaryProgressTracker::TODAY_UPDATED);
        EXPECT_EQ(game::DiaryPlacement::EndOfDiary, isLast);
    }
}

// In the middle of day 1, with task "a" done, the game gets new content.
TEST_F(DiaryProgressTest, NewContentKeepsWhatThePlayerHasDone) {
    Start();
    GiveStars(1);
    CompleteTask();
    const auto task = [](const std::string& uid) { return R"({"UID": ")" + uid + R"(", "Currency": "Stars", "Cost": 1})"; };
    const struct {
        const char* what;
        std::string day; // empty: it is gone
        std::string expected;
    } cases[] = {
        {"the same", task("a") + "," + task("b"), "a+ b > b"},
        {"one before the next", task("a") + "," + task("x") + "," + task("b"), "a+ x+ b > b"},
        {"one at the end", task("a") + "," + task("b") + "," + task("x"), "a+ b x > b"},
        {"all others", task("x") + "," + task("y"), "x y > x"},
    };
    const game::DiarySettings before = Settings();
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        Settings() = before;
        SetDay("1", 1, each.day);
        version += "1";
        game::DiaryProgressTracker next; // the game was started anew
        next.Initialise();
        EXPECT_TRUE(next.Initialised());
        EXPECT_EQ(GetTasks(), each.expected);
        EXPECT_EQ(Settings().BundleVersion, version);
        if (Settings().Tasks.front().Complete) {
            EXPECT_EQ(Settings().Tasks.front().Rewards.front().ItemID, "waltz1");
        }
    }
}

TEST_F(DiaryProgressTest, DamagedContentNeverCostsTheStory) {
    Start();
    Progress().StartNextDiaryDay();
    const game::DiarySettings before = Settings();
    files.erase("diary/1/day_2.json");
    version = "2";
    game::DiaryProgressTracker withoutDay;
    withoutDay.Initialise();
    EXPECT_EQ(withoutDay.LatestDayID(), (DiaryDayID{"1", 1})) << "the chapter begins again";

    Settings() = before;
    files.clear();
    game::DiaryProgressTracker withoutAny;
    withoutAny.Initialise();
    EXPECT_FALSE(withoutAny.Initialised());
    EXPECT_EQ(withoutAny.LatestDayID(), (DiaryDayID{"1", 2})) << "nothing is lost";
}

// A day that no game was ever shipped with, so there is no other copy of it.
TEST_F(DiaryProgressTest, ADamagedDayWaitsForItsFileAndKeepsWhatIsPaid) {
    files["diary/chapters.json"] =
        R"({"Chapters": [{"ChapterID": "new", "Days": [{"Day": 1, "Levels": 2}, {"Day": 2, "Levels": 1}]}]})";
    SetDay("new", 1, R"({"UID": "a", "Currency": "Stars", "Cost": 1}, {"UID": "b", "Currency": "Stars", "Cost": 1})");
    SetDay("new", 2, R"({"UID": "c", "Currency": "Stars", "Cost": 1})");
    Start();
    GiveStars(1);
    CompleteTask();
    failOnErrors = false; // the log tells of each
    std::string& day = files["diary/new/day_1.json"];
    const std::string whole = day;
    for (const std::string& damaged :
         {std::string(), whole.substr(0, whole.size() / 2), std::string("{}"), files["diary/new/day_2.json"]}) {
        SCOPED_TRACE(damaged);
        day = damaged;
        for (const char* newVersion : {"", "2"}) {
            version += newVersion;
            game::DiaryProgressTracker next;
            next.Initialise();
            EXPECT_FALSE(next.Initialised());
            EXPECT_FALSE(next.GetLatestDayWithProgress());
            EXPECT_EQ(GetTasks(), "a+ b > b");
        }
    }
    day = whole;
    game::DiaryProgressTracker repaired;
    repaired.Initialise();
    EXPECT_TRUE(repaired.Initialised());
    EXPECT_EQ(GetTasks(), "a+ b > b");
}

TEST_F(DiaryProgressTest, TasksOfTheSameNameArePaidOneByOne) {
    SetDay("1", 1, R"({"UID": "a", "Currency": "Stars", "Cost": 1}, {"UID": "a", "Currency": "Stars", "Cost": 1})");
    Start();
    GiveStars(2);
    CompleteTask();
    CompleteTask();
    EXPECT_TRUE(Progress().AreAllTasksComplete());
}

TEST_F(DiaryProgressTest, TheFilesOfOldGamesAreTakenOver) {
    engine::WriteFile(m_folder / "diarycache/index.json", R"({"today": {"ChapterID": "1", "DayNumber": 1}})");
    engine::WriteFile(
        m_folder / "diarycache/1-1.json",
        R"({"config": {"Tasks": [{"UID": "a"}, {"UID": "b"}]}, "date": "2020,1,2", "tasks": [{"complete": true}, {}]})");
    Start();
    EXPECT_EQ(GetTasks(), "a+ b > b");
    Progress().Initialise();
    EXPECT_FALSE(std::filesystem::exists(m_folder / "diarycache"));
}

TEST_F(DiaryProgressTest, OnlyStepsOfTheDaysDanceAreDanced) {
    struct AllIsLearnt final : game::UnlockServices {
        AllIsLearnt() { Set(this); }
        ~AllIsLearnt() override { Set(nullptr); }
        bool IsDanceStepUnlocked(std::string_view) override { return true; }
    } const unlocks;
    files["diary/1/day_1.json"].insert(1, R"("DanceType": "Jive",)");
    files["DanceSteps.json"] = R"({"definitions": [{"id": "jive1", "danceType": 1, "animationStepIndex": 1},
                                                   {"id": "waltz2", "danceType": 5, "animationStepIndex": 2}]})";
    Start();
    game::Match3Settings::Instance().DanceBucketDanceSettings = {{"", {{"TileColour1", "", {}}, {"TileColour3", "", {}}}}};
    const game::DanceStepManager steps;
    EXPECT_TRUE(steps.IsBucketUnlocked(game::TileColour1));
    EXPECT_FALSE(steps.IsBucketUnlocked(game::TileColour3));
}

TEST_F(DiaryProgressTest, ThingsOpenWithTheLevelsOfTheDiary) {
    Start();
    const auto getLock = [](const char* id) {
        game::CatalogueItem item;
        item.m_itemID = id;
        const auto lock = Unlocks().GetUnlockInfo(item);
        return !lock ? "unknown"
               : lock->m_lockType == game::LockType::Unlocked
                   ? "open"
                   : lock->m_diaryChapterID + ":" + std::to_string(lock->m_diaryLevelNumber);
    };
    EXPECT_EQ(getLock("hat"), "1:2");
    EXPECT_EQ(getLock("dress"), "1:5");
    EXPECT_EQ(getLock("shoes"), "unknown");
    EXPECT_FALSE(Unlocks().IsDanceStepUnlocked("waltz1"));
    GiveStars(2);
    CompleteTask();
    EXPECT_EQ(getLock("hat"), "open");
    EXPECT_TRUE(Unlocks().IsDanceStepUnlocked("waltz1"));
    EXPECT_EQ(Unlocks().MostRecentDanceStep(), "waltz1");

    game::CatalogueItem outfit;
    outfit.m_itemID = "dress";
    outfit.m_itemType = game::ItemType::Outfit;
    outfit.m_chapterTypeTags = {"Jive", "Classic"};
    EXPECT_EQ(Unlocks().GetUnlockInfo(outfit)->m_lockType, game::LockType::Unlocked) << "it suits a chapter that is open";
    outfit.m_chapterTypeTags = {"Jive"};
    EXPECT_EQ(Unlocks().GetUnlockInfo(outfit)->m_diaryLevelNumber, 5);
    bool isOpen;
    EXPECT_EQ(Unlocks().IsChapterTypeLocked("Jive", isOpen), "2");
    EXPECT_FALSE(isOpen);
    EXPECT_EQ(Unlocks().ChapterTypeRequiredLevel("Jive"), 5);
    EXPECT_FALSE(Progress().ChapterTypeUnlocked("Jive"));
}

} // namespace
