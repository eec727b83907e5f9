// A small diary of its own: chapters, days and a player, without scenes.
#pragma once
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "engine/EngineTypes.h"
#include "fashion/FashionTypes.h"
#include "framework/BundleFiles.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "support/PlayerFolder.h"

#include <map>

namespace test {

// Two chapters: "1" has the days 1 and 2 with three and two levels, "2" has day 1 with two.
class Diary : public PlayerFolder, public game::BundleFileSource {
protected:
    // The files and their source are in place before the player manager is asked for. The frames
    // and the finished saves let its start come to rest before a test begins.
    Diary() {
        engine::RegisterEngineTypes();
        game::RegisterFashionTypes(); // for the catalogue
        // Levels are counted on through days and chapters: day 1 has 1 to 3, day 2 has 4 and 5,
        // and chapter "2" has 6 and 7. That is why the unlock of day 2 stands at level 5 and the
        // dance step of chapter "2" at level 6.
        files["diary/chapters.json"] = R"({"Chapters": [
            {"ChapterID": "1", "ChapterType": "Classic", "Days": [
                {"Day": 1, "Levels": 3, "DanceType": "Waltz", "LevelUnlocks": [{"Level": 2, "Item": "hat"}], "LevelDanceSteps": [{"Level": 1, "Item": "waltz1"}]},
                {"Day": 2, "Levels": 2, "DanceType": "Waltz", "LevelUnlocks": [{"Level": 5, "Item": "dress"}]}]},
            {"ChapterID": "2", "ChapterType": "Jive", "Days": [{"Day": 1, "Levels": 2, "DanceType": "Jive", "LevelDanceSteps": [{"Level": 6, "Item": "jive1"}]}]}]})";
        // The costs of a day add up to its number of levels, here 1 + 2 = 3, so one star per level
        // pays for everything.
        SetDay("1", 1, R"({"UID": "a", "Currency": "Stars", "Cost": 1, "Rewards": [{"Type": "Dance", "ItemID": "waltz1"}]},
                          {"UID": "b", "Currency": "Stars", "Cost": 2, "Rewards": [{"Type": "Cosmetic", "ItemID": "hat", "Quantity": 1}]})");
        SetDay("1", 2, R"({"UID": "c", "Currency": "Stars", "Cost": 2})");
        SetDay("2", 1, R"({"UID": "d", "Currency": "Stars", "Cost": 2})");
        game::SetBundleFileSource(this);
        game::PlayerManager::Instance();
        RunFrames();
        game::PlayerManager::Instance()->GetDataSaver().FinishSaves();
        RunFrames();
    }
    ~Diary() override {
        // Objects of the scene go first, while the source they may read from is still set. The
        // source is this fixture, so it must be unset before the fixture is gone.
        engine::DestroyEverything();
        game::SetBundleFileSource(nullptr);
    }

    // The tasks are the inside of a JSON array: objects with commas between them, or nothing for a
    // day without tasks. A second call for the same day replaces the first and counts from the
    // next lookup.
    void SetDay(const std::string& chapter, int day, const std::string& tasks) {
        const std::string number = std::to_string(day);
        files["diary/" + chapter + "/day_" + number + ".json"] =
            R"({"ChapterID": ")" + chapter + R"(", "DayNumber": )" + number + R"(, "DiaryEntry": "E", "Tasks": [)" + tasks + "]}";
    }

    // The menu is there for the first time.
    void Start() { engine::SceneObject::Create("Story").AddComponent<game::DiaryManager>(); }
    static game::DiaryProgressTracker& Progress() { return *game::DiaryManager::ProgressTracker(); }
    static game::DiaryUnlockInfo& Unlocks() { return *game::DiaryManager::UnlockInfo(); }
    // Belongs to the current profile, so ask again after the profile has changed.
    static game::DiarySettings& Settings() { return game::PlayerManager::CurrentProfile()->DiarySettings; }
    static void GiveStars(int count) {
        game::Transaction level(game::TransactionType::DevCheat, game::TransactionEnvironment::Debug);
        level.items.emplace_back("stars", count);
        game::PlayerManager::CurrentProfile()->Inventory.ApplyTransaction(level);
    }
    // Pays the next task and records it.
    static void CompleteTask() {
        // There must be a task left, since its cost is read without a check.
        const auto task = Progress().GetNextTaskConfig();
        game::Transaction pay(game::TransactionType::DiaryReward, game::TransactionEnvironment::Diary);
        // The second value is what is gained, the third what is paid.
        pay.items.emplace_back("stars", 0, task->Cost);
        // A failed payment leaves the function here, so a task that was not paid is never
        // recorded.
        ASSERT_TRUE(game::PlayerManager::CurrentProfile()->Inventory.ApplyTransaction(pay));
        Progress().RecordTaskComplete(*task, task->Rewards);
    }

    std::optional<std::filesystem::path> GetFilePath(std::string_view, std::string_view path) override {
        const auto found = files.find(std::string(path));
        if (found == files.end())
            return std::nullopt;
        // The file is written anew at each lookup, so changes to the map show up. The version is
        // part of the path: with "2" the chapters would lie in bundle/2/diary/chapters.json,
        // beside those of "1".
        const std::filesystem::path file = m_folder / "bundle" / version / path;
        engine::WriteFile(file, found->second);
        return file;
    }
    std::optional<std::filesystem::path> GetFilePathFromFilename(std::string_view, std::string_view) override { return {}; }
    std::string GetCurrentVersion(std::string_view) override { return version; }

    std::map<std::string, std::string> files;
    // A test can change this to play a newer bundle.
    std::string version = "1";
};

} // namespace test
