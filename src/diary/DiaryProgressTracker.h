// The player's place in the diary: the day, which of its tasks are done, and the way to the next day.
#pragma once
#include "diary/DiaryChapterManager.h"
#include "diary/DiaryDayConfig.h"
#include "match3/play/LevelStory.h"

#include <map>
#include <memory>
#include <optional>
#include <span>

namespace game {

struct AnalyticEvent;
struct DiarySettings;
struct Transaction;

struct DiaryTaskProgress {
    int32_t progress = 0; // tasks are paid whole, so there is never a part
    std::string transactionID;
    bool complete = false;
    std::vector<DiaryReward> rewards; // that the player got
};

struct DiaryTaskWithProgress {
    std::shared_ptr<const DiaryTaskConfig> task;
    DiaryTaskProgress progress;
};

struct DiaryDayWithProgress {
    bool HasNoOutroText() const { return config->EndOfDayDiaryEntry.empty(); }

    std::shared_ptr<const DiaryDayConfig> config; // never none
    std::string bundleVersion;
    std::string date; // on which the day began: "2024,7,4"
    int32_t displaySeq = 0;
    std::vector<DiaryTaskProgress> tasks; // in the order of the config's
};

// One for the whole run: DiaryManager::ProgressTracker().
class DiaryProgressTracker final : public LevelStory {
public:
    // Needs a profile. To be repeated when another one has taken its place.
    void Initialise();
    bool Initialised() const override { return m_initialised; }
    bool IsReadyToVisitDiary() const { return m_initialised; }

    DiaryDayID LatestDayID() const override;
    // None as long as there is no such day. It holds until the day or the state of a task changes.
    const DiaryDayWithProgress* GetLatestDayWithProgress() const;
    const DiaryDayWithProgress* LatestDayData() const { return GetLatestDayWithProgress(); }
    bool EndOfDiary() const override;

    // None when there is no such day.
    std::shared_ptr<const DiaryDayConfig> GetDiaryDayConfig(const DiaryDayID& day) const;
    // Of the whole diary without a chapter.
    std::shared_ptr<const DiaryDayConfig> GetDiaryFirstDayConfig(std::string_view chapterId = {}) const;

    // The task that comes next; none when all are done. It can be completed when the player has the stars.
    std::optional<DiaryTaskWithProgress> NextIncompleteTask(bool& completable) const;
    std::shared_ptr<const DiaryTaskConfig> GetNextTaskConfig() const override;
    bool AreAllTasksComplete() const;
    bool NeedMoreStars() const override;
    int CompletedLevels(bool withinChapter = false) const override;
    std::optional<DanceType> GetDanceOfTheDay() const override;
    bool ChapterTypeUnlocked(std::string_view chapterType) const;

    // Fills in the members for the diary.
    void InitDiaryTaskTransaction(Transaction& transaction, const DiaryTaskWithProgress& task) const;
    void RecordTaskComplete(const DiaryTaskConfig& task, std::span<const DiaryReward> rewards, bool notify = true);
    // None after the last day: the flag is then set.
    std::optional<DiaryDayID> GetNextDay(const DiaryDayID& day, bool& endOfDiary) const;
    void StartNextDiaryDay();
    // Brings the saved tasks in line with the content as it is now. False, and nothing changes, without any day to go by.
    bool MigrateProgressForNewBundleVersion();

    void SendCampaignStepAnalytic(std::string_view step) const;
    // On which a day began: "2024,7,4". Today from now on, if it had none.
    std::string GetDisplayDate(const DiaryDayID& day) const;

    // The photos of the loading screen; of the first chapter while no other is known.
    std::span<const DiaryPolaroid> GetPolaroids();
    const DiaryChapterManager& ChapterManager() const { return m_chapter; }

private:
    void StartDay(DiarySettings& settings, const DiaryDayID& day);
    void SendCampaignStep(std::string_view step, AnalyticEvent event) const;

    DiaryChapterManager m_chapter;
    bool m_initialised = false;
    // What was read or put together already.
    mutable std::map<std::string, std::shared_ptr<const DiaryDayConfig>, std::less<>> m_dayConfigs;
    mutable std::optional<DiaryDayWithProgress> m_dayWithProgress;
};

} // namespace game
