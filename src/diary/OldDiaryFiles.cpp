/*
 * Carries diary progress from the old JSON files into the settings. Take reads the index for the
 * current day, then that day's own file, and TakeTasks copies the state of its tasks. The files
 * outlast the call that reads them; a later call that finds a chapter in the settings removes
 * them.
 */
#include "diary/OldDiaryFiles.h"

#include "diary/DiaryProgressTracker.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "framework/FileUtil.h"
#include "player/DiarySettings.h"

#include <algorithm>

namespace game {

namespace {

struct OldDay {
    static void Describe(engine::Describer<OldDay>& type) {
        type.Field<&OldDay::chapter>("ChapterID").Field<&OldDay::day>("DayNumber");
    }

    std::string chapter;
    int32_t day = 0;
};

struct OldIndex {
    static void Describe(engine::Describer<OldIndex>& type) { type.Field<&OldIndex::today>("today"); }

    OldDay today;
};

struct OldTask {
    static void Describe(engine::Describer<OldTask>& type) {
        type.Field<&OldTask::complete>("complete").Field<&OldTask::rewards>("rewards");
    }

    bool complete = false;
    std::vector<DiaryReward> rewards;
};

struct OldProgress {
    static void Describe(engine::Describer<OldProgress>& type) {
        type.Field<&OldProgress::config>("config")
            .Field<&OldProgress::bundleVersion>("bundleVersion")
            .Field<&OldProgress::date>("date")
            .Field<&OldProgress::tasks>("tasks");
    }

    DiaryDayConfig config;
    std::string bundleVersion;
    std::string date;
    std::vector<OldTask> tasks;
};

// Appends to the settings' tasks, so the caller empties them first. Old states carry no ID and are
// matched to the config by index, hence nothing is taken when the counts differ.
void TakeTasks(DiarySettings& settings, const OldProgress& old) {
    if (old.tasks.size() != old.config.Tasks.size())
        return;
    for (size_t i = 0; i < old.tasks.size(); ++i) {
        DiaryTaskProgressXML& task = settings.Tasks.emplace_back();
        task.UID = old.config.Tasks[i].UID;
        task.Complete = old.tasks[i].complete;
        for (const DiaryReward& reward : old.tasks[i].rewards)
            task.Rewards.push_back({reward.Type, reward.ItemID, reward.Quantity});
    }
    // The first unfinished task comes next: with done, done, open it is the third. When all are
    // done, NextTaskID stays as the caller left it, empty.
    const auto next = std::ranges::find(settings.Tasks, false, &DiaryTaskProgressXML::Complete);
    if (next != settings.Tasks.end())
        settings.NextTaskID = next->UID;
}

} // namespace

bool OldDiaryFiles::Take(DiarySettings& settings) {
    const std::filesystem::path folder = engine::Folders::GetPersistent() / "diarycache";
    // With an error code the file calls report failure instead of throwing; a folder that can't be
    // checked counts as absent.
    std::error_code error;
    const bool exists = std::filesystem::exists(folder, error);
    // A chapter in the settings is the sign that they hold progress already, which old files must
    // not overwrite.
    if (!settings.ChapterID.empty()) {
        if (exists) {
            engine::Log("MigrateFromDiaryCacheIndex - Deleting old diary cache files: " + folder.string());
            std::filesystem::remove_all(folder, error);
        }
        return false;
    }
    if (!exists)
        return true;
    engine::Log("MigrateFromDiaryCacheIndex - Migrating from old diary cache files");
    OldIndex index;
    if (!FileUtil::ReadJSONFile(folder / "index.json", index) || index.today.chapter.empty())
        return true;
    // Cleared only after the index has proved readable, so a broken one leaves the settings
    // untouched.
    settings.BundleVersion.clear();
    settings.NextTaskID.clear();
    settings.Tasks.clear();
    settings.ChapterID = index.today.chapter;
    settings.DayNumber = index.today.day;
    // Chapter "spring" and day 3 give "spring-3", which names the day's file and its entry in
    // DisplayDates.
    const std::string key = settings.ChapterID + "-" + std::to_string(settings.DayNumber);
    OldProgress old;
    // Without the day's file the chapter and day are still kept, with no tasks.
    if (!FileUtil::ReadJSONFile(folder / (key + ".json"), old))
        return true;
    settings.DisplayDates[key] = old.date;
    settings.BundleVersion = old.bundleVersion;
    TakeTasks(settings, old);
    return true;
}

} // namespace game
