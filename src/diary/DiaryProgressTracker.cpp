/*
 * Keeps the player's place in the diary in the current profile's settings, and derives from it the
 * tasks, stars and levels that callers ask for. Initialise comes first: it settles the stars, fits
 * the saved tasks to the content and loads the chapter. Readers go through
 * GetLatestDayWithProgress, which pairs the saved tasks with the day's config by index and caches
 * the result. RecordTaskComplete and StartDay change the settings, drop that cache and save the
 * profile before a message goes out, so that listeners find the new state.
 */
#include "diary/DiaryProgressTracker.h"

#include "diary/DiaryManager.h"
#include "diary/DiaryNarrative.h"
#include "diary/DiaryUnlockInfo.h"
#include "diary/OldDiaryFiles.h"
#include "engine/core/Log.h"
#include "framework/BundleFiles.h"
#include "framework/InstantMessageSystem.h"
#include "framework/ParseEnum.h"
#include "framework/TimeUtil.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AnalyticsManager.h"
#include "services/InstallAttribution.h"

#include <algorithm>

namespace game {

namespace {

constexpr std::string_view kBundle = "Economy";

// Day 3 of chapter "2" gives "2-3". The same key names cached configs, the display dates in the
// profile and the day in transactions, so another format would lose touch with dates already
// saved.
std::string GetKey(const DiaryDayID& day) {
    return day.ChapterID + "-" + std::to_string(day.DayNumber);
}

std::string GetDayFile(const DiaryDayID& day) {
    return "diary/" + day.ChapterID + "/day_" + std::to_string(day.DayNumber) + ".json";
}

// Counted in UTC, so the date doesn't depend on the phone's time zone.
std::string GetToday() {
    return TimeUtil::ToShortDateString(std::chrono::floor<std::chrono::days>(TimeUtil::UTCTime()));
}

// Points into the current profile, and is null without one. Fetch it anew in each method, as
// another profile may have taken its place.
DiarySettings* GetSettings() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile ? &profile->DiarySettings : nullptr;
}

// A debt takes no level away.
int GetStars() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile ? std::max(profile->GetStars(), 0) : 0;
}

// Two phones may have spent the same star. Both name this refund alike, so that the backend counts it once.
void ForgiveStars(Inventory& inventory) {
    // Works on a copy, since TakeBackTasks is there for the count alone; the refund itself goes to
    // the real inventory.
    Inventory settled = inventory;
    settled.TakeBackTasks(); // those in the log may still be given back
    const InventoryCounter stars = settled.Get(PlayerProfile::ms_StarsID);
    if (stars.Count() >= 0)
        return;
    Transaction refund(TransactionType::DiaryRefund, TransactionEnvironment::Diary);
    // With 5 gained, 7 spent and a count of -2, the id is "stars:5:7" and 2 stars are given. The
    // id comes from the counters alone, with no time or random part, which is what makes it the
    // same on both phones.
    refund.id = "stars:" + std::to_string(stars.gained) + ":" + std::to_string(stars.spent);
    refund.items.emplace_back(PlayerProfile::ms_StarsID, -stars.Count());
    inventory.ApplyTransaction(refund);
}

// Gives one entry for each configured task, in the same order. Other methods use one index for
// both lists and rely on this.
std::vector<DiaryTaskProgressXML> MakeTaskList(const DiaryDayConfig& config) {
    std::vector<DiaryTaskProgressXML> tasks(config.Tasks.size());
    for (size_t i = 0; i < tasks.size(); ++i)
        tasks[i].UID = config.Tasks[i].UID;
    return tasks;
}

// Empty for a day without tasks, which is also how NextTaskID says that nothing is left to do.
std::string GetFirstTask(const DiaryDayConfig& config) {
    return config.Tasks.empty() ? std::string() : config.Tasks.front().UID;
}

// The player stands at the beginning of that day.
void GoTo(DiarySettings& settings, const DiaryDayConfig& config) {
    settings.ChapterID = config.ChapterID;
    settings.DayNumber = config.DayNumber;
    settings.EndOfDiary = false;
    settings.NextTaskID = GetFirstTask(config);
    // The empty list no longer fits a day that has tasks, so the caller's FitsConfig check leads
    // to RebuildTasks, which fills it.
    settings.Tasks.clear();
}

// The UIDs must match in number and order, and the next task must exist in the config. An empty
// NextTaskID passes, as it stands for a finished day.
bool FitsConfig(const DiarySettings& settings, const DiaryDayConfig& config) {
    return std::ranges::equal(settings.Tasks, config.Tasks, {}, &DiaryTaskProgressXML::UID, &DiaryTaskConfig::UID) &&
           (settings.NextTaskID.empty() || config.GetTask(settings.NextTaskID));
}

// The tasks before the next one stay done, and keep what they gave.
void RebuildTasks(DiarySettings& settings, const DiaryDayConfig& config) {
    // With tasks A, B, C and C as the next one, A and B become complete, even if B is new to the
    // content; B then has no rewards. When the next task is empty or unknown, the player is put at
    // the first task and none is done.
    std::vector<DiaryTaskProgressXML> tasks = MakeTaskList(config);
    const auto next = std::ranges::find(tasks, settings.NextTaskID, &DiaryTaskProgressXML::UID);
    if (settings.NextTaskID.empty() || next == tasks.end()) {
        settings.NextTaskID = GetFirstTask(config);
    } else {
        for (auto task = tasks.begin(); task != next; ++task) {
            task->Complete = true;
            const auto old = std::ranges::find(settings.Tasks, task->UID, &DiaryTaskProgressXML::UID);
            if (old != settings.Tasks.end() && old->Complete)
                task->Rewards = old->Rewards;
        }
    }
    settings.Tasks = std::move(tasks);
}

DiaryTaskProgress ToProgress(const DiaryTaskProgressXML& saved) {
    DiaryTaskProgress progress;
    progress.complete = saved.Complete;
    // The save holds just type, item and quantity, so the last two members of each reward start
    // out empty and zero.
    for (const DiaryRewardXML& reward : saved.Rewards)
        progress.rewards.push_back({reward.Type, reward.ItemID, reward.Quantity, {}, 0});
    return progress;
}

std::string JoinItems(std::span<const DiaryReward> rewards) {
    std::string text;
    // The first reward is told by its address, and each later one gets a comma in front:
    // "hat,shoes".
    for (const DiaryReward& reward : rewards)
        text += (&reward == rewards.data() ? "" : ",") + reward.ItemID;
    return text;
}

} // namespace

void DiaryProgressTracker::Initialise() {
    // Cleared first, so that a failure further down leaves the tracker uninitialised rather than
    // ready with the state of an earlier profile.
    m_initialised = false;
    if (!GetSettings())
        return;
    m_dayWithProgress.reset();
    ForgiveStars(PlayerManager::CurrentProfile()->Inventory);
    if (!MigrateProgressForNewBundleVersion())
        return;
    // Must follow the migration, which may have moved the player to another chapter.
    m_chapter.LoadChapterConfig(LatestDayID().ChapterID);
    m_initialised = true;
    if (DiaryNarrative* const narrative = DiaryNarrative::Instance())
        narrative->BeginNarrative();
    InstantMessageSystem::SendMessage(TODAY_UPDATED);
}

DiaryDayID DiaryProgressTracker::LatestDayID() const {
    const DiarySettings* const settings = GetSettings();
    return settings ? DiaryDayID{settings->ChapterID, settings->DayNumber} : DiaryDayID();
}

bool DiaryProgressTracker::EndOfDiary() const {
    const DiarySettings* const settings = GetSettings();
    return settings && settings->EndOfDiary;
}

// Tries the copies of the file in turn and takes the first that names the day asked for. A copy
// that loads with errors but names the right day is still returned, though not cached, so the next
// call reads it again.
std::shared_ptr<const DiaryDayConfig> DiaryProgressTracker::GetDiaryDayConfig(const DiaryDayID& day) const {
    const std::string key = GetKey(day);
    if (const auto known = m_dayConfigs.find(key); known != m_dayConfigs.end())
        return known->second;
    for (const std::filesystem::path& copy : GetBundleFileCopies(kBundle, GetDayFile(day))) {
        auto config = std::make_shared<DiaryDayConfig>();
        const bool isValid = config->LoadFromJSON(copy);
        if (config->GetDiaryDayID() != day)
            continue; // damaged: it would take the player's tasks along
        if (isValid)
            m_dayConfigs.emplace(key, config);
        return config;
    }
    return nullptr;
}

std::shared_ptr<const DiaryDayConfig> DiaryProgressTracker::GetDiaryFirstDayConfig(std::string_view chapterId) const {
    const DiaryUnlockInfo* const unlocks = DiaryManager::UnlockInfo();
    if (!unlocks)
        return nullptr;
    // Stops at the first day that matches. If its file can't be read the result is null, and no
    // later day is tried.
    for (const DiaryDayID& day : unlocks->GetDayList())
        if (chapterId.empty() || day.ChapterID == chapterId)
            return GetDiaryDayConfig(day);
    return nullptr;
}

const DiaryDayWithProgress* DiaryProgressTracker::GetLatestDayWithProgress() const {
    DiarySettings* const settings = GetSettings();
    const DiaryDayID today = LatestDayID();
    std::string version = GetCurrentBundleVersion(kBundle);
    // The cached day serves while both the day and the bundle version are the same. The pointer
    // handed out leads into m_dayWithProgress, so callers must not keep it across anything that
    // resets the cache.
    if (m_dayWithProgress && m_dayWithProgress->config->GetDiaryDayID() == today && m_dayWithProgress->bundleVersion == version)
        return &*m_dayWithProgress;
    m_dayWithProgress.reset();
    const auto config = settings ? GetDiaryDayConfig(today) : nullptr;
    if (!config)
        return nullptr;
    // Equal sizes are what lets callers use one index for both lists. This also helps a day that
    // StartDay began without a readable config: its empty list is filled here once the file can be
    // read.
    if (settings->Tasks.size() != config->Tasks.size())
        RebuildTasks(*settings, *config);
    DiaryDayWithProgress& day = m_dayWithProgress.emplace();
    day.config = config;
    day.bundleVersion = std::move(version);
    day.date = GetDisplayDate(today);
    std::ranges::transform(settings->Tasks, std::back_inserter(day.tasks), ToProgress);
    return &day;
}

std::optional<DiaryTaskWithProgress> DiaryProgressTracker::NextIncompleteTask(bool& completable) const {
    completable = false;
    const DiaryDayWithProgress* const day = GetLatestDayWithProgress();
    if (!day)
        return std::nullopt;
    const auto next = std::ranges::find(day->tasks, false, &DiaryTaskProgress::complete);
    if (next == day->tasks.end())
        return std::nullopt;
    // The position in the progress list is the position in the config's list.
    const DiaryTaskConfig& task = day->config->Tasks[size_t(next - day->tasks.begin())];
    // A task that costs 3 with 2 stars in hand is next but not completable. One that isn't a star
    // task is not completable here, whatever the stars.
    completable = IsStarTask(task) && GetStars() >= task.Cost - next->progress;
    // The task pointer shares ownership of the whole config, so it stays valid after the cached
    // day has been dropped.
    return DiaryTaskWithProgress{{day->config, &task}, *next};
}

std::shared_ptr<const DiaryTaskConfig> DiaryProgressTracker::GetNextTaskConfig() const {
    bool completable;
    const auto next = NextIncompleteTask(completable);
    return next ? next->task : nullptr;
}

std::optional<DanceType> DiaryProgressTracker::GetDanceOfTheDay() const {
    const DiaryDayWithProgress* const day = m_initialised ? LatestDayData() : nullptr;
    return day ? std::optional(ParseEnum<DanceType>(day->config->DanceType)) : std::nullopt;
}

// A day without tasks counts as complete; no day at all does not.
bool DiaryProgressTracker::AreAllTasksComplete() const {
    const DiaryDayWithProgress* const day = GetLatestDayWithProgress();
    return day && std::ranges::all_of(day->tasks, &DiaryTaskProgress::complete);
}

bool DiaryProgressTracker::NeedMoreStars() const {
    const DiaryDayWithProgress* const day = EndOfDiary() ? nullptr : GetLatestDayWithProgress();
    if (!day)
        return false;
    // Sums the open star tasks of the whole day, not just the next one. With open tasks for 2 and
    // 1 and 2 stars in hand, the answer is true.
    int cost = 0;
    for (size_t i = 0; i < day->tasks.size(); ++i)
        if (const DiaryTaskConfig& task = day->config->Tasks[i]; !day->tasks[i].complete && IsStarTask(task))
            cost += task.Cost;
    return GetStars() < cost;
}

// Counts a star as a level, whether still in hand or already spent. With 2 in hand, a finished
// task that cost 3 and 10 levels in earlier days, the result is 15. Without a day, the stars in
// hand are all there is to count.
int DiaryProgressTracker::CompletedLevels(bool withinChapter) const {
    int levels = GetStars();
    const DiaryDayWithProgress* const day = GetLatestDayWithProgress();
    if (!day)
        return levels;
    for (size_t i = 0; i < day->tasks.size(); ++i)
        if (const DiaryTaskConfig& task = day->config->Tasks[i]; IsStarTask(task))
            levels += day->tasks[i].complete ? task.Cost : day->tasks[i].progress;
    const DiaryUnlockInfo* const unlocks = DiaryManager::UnlockInfo();
    return levels + (unlocks ? unlocks->NumLevelsInPreviousDays(LatestDayID(), withinChapter) : 0);
}

bool DiaryProgressTracker::ChapterTypeUnlocked(std::string_view chapterType) const {
    const DiaryUnlockInfo* const unlocks = DiaryManager::UnlockInfo();
    return unlocks && CompletedLevels() >= unlocks->ChapterTypeRequiredLevel(chapterType);
}

void DiaryProgressTracker::InitDiaryTaskTransaction(Transaction& transaction, const DiaryTaskWithProgress& task) const {
    const DiaryDayWithProgress* const day = GetLatestDayWithProgress();
    if (!day)
        return;
    transaction.diaryDate = day->date;
    transaction.diaryDay = GetKey(day->config->GetDiaryDayID());
    transaction.diaryTask = task.task->UID;
    // Made of player, day and task with no time or random part, so paying the same task twice
    // yields the same id.
    transaction.id = "DiaryTask:" + PlayerManager::CurrentProfile()->OstrelID + ':' + transaction.diaryDay + ':' + task.task->UID;
    transaction.diaryRewardType = task.task->Rewards.empty() ? "" : task.task->Rewards.front().Type;
    transaction.diaryVersion = day->bundleVersion;
}

void DiaryProgressTracker::RecordTaskComplete(const DiaryTaskConfig& task, std::span<const DiaryReward> rewards, bool notify) {
    DiarySettings* const settings = GetSettings();
    if (!settings)
        return;
    // A task that is already complete doesn't match, so a second call for it neither saves,
    // notifies nor reports.
    const auto isPaid = [&task](const DiaryTaskProgressXML& each) { return each.UID == task.UID && !each.Complete; };
    const auto saved = std::ranges::find_if(settings->Tasks, isPaid);
    if (saved == settings->Tasks.end())
        return;
    saved->Complete = true;
    saved->Rewards.clear();
    for (const DiaryReward& reward : rewards)
        saved->Rewards.push_back({reward.Type, reward.ItemID, reward.Quantity});
    const auto next = saved + 1;
    // The next task is the one that follows in the list; after the last it is empty.
    settings->NextTaskID = next == settings->Tasks.end() ? std::string() : next->UID;
    // Dropped before the message, or listeners would read the task as still open. Pointers from
    // GetLatestDayWithProgress end here.
    m_dayWithProgress.reset();
    PlayerManager::SavePlayerProfile();
    if (notify)
        InstantMessageSystem::SendMessage(TODAY_UPDATED);

    // A task without an id is recorded and saved, but not reported.
    if (task.UID.empty())
        return;
    AnalyticEvent event("campaignStep");
    event.Add("taskID", task.UID);
    if (IsStarTask(task) && task.Cost > 0)
        event.Add("taskRequirement", task.Cost);
    if (!rewards.empty())
        event.Add("choice", JoinItems(rewards));
    SendCampaignStep("TaskRewardChoice", std::move(event));
}

// In a chapter with days 1, 2 and 4, day 2 leads to 4. Day 3, which isn't listed, leads back to
// day 1, and day 4 or any later number leads to the next chapter. No result with the flag unset
// means that there is no list to go by, which callers must tell apart from the end.
std::optional<DiaryDayID> DiaryProgressTracker::GetNextDay(const DiaryDayID& day, bool& endOfDiary) const {
    endOfDiary = false;
    const DiaryUnlockInfo* const unlocks = DiaryManager::UnlockInfo();
    if (!unlocks || unlocks->GetDayList().empty())
        return std::nullopt;
    const std::vector<DiaryChapterListChapter>& chapters = unlocks->GetChapterList().Chapters;
    const auto chapter = std::ranges::find(chapters, day.ChapterID, &DiaryChapterListChapter::ChapterID);
    // A chapter that is gone from the list, or has no days left, sends the player to the first day
    // of the diary. The check above made sure that there is one.
    if (chapter == chapters.end() || chapter->Days.empty())
        return unlocks->GetDayList().front();
    const std::vector<DiaryChapterListDay>& days = chapter->Days;
    const auto current = std::ranges::find(days, day.DayNumber, &DiaryChapterListDay::Day);
    if (current == days.end() && day.DayNumber < days.back().Day)
        return DiaryDayID{day.ChapterID, days.front().Day};
    if (current != days.end() && current + 1 != days.end())
        return DiaryDayID{day.ChapterID, current[1].Day};
    // A following chapter without days ends the diary just as the last chapter does.
    if (chapter + 1 != chapters.end() && !chapter[1].Days.empty())
        return DiaryDayID{chapter[1].ChapterID, chapter[1].Days.front().Day};
    endOfDiary = true;
    return std::nullopt;
}

void DiaryProgressTracker::StartNextDiaryDay() {
    DiarySettings* const settings = GetSettings();
    if (!settings)
        return;
    const DiaryDayID today = LatestDayID();
    bool isEnd;
    const std::optional<DiaryDayID> next = GetNextDay(today, isEnd);
    if (!next && !isEnd)
        return; // the diary's files are missing: the day stays
    // Once the end is reached, EndOfDiary keeps later calls from reporting the same chapter again.
    // The end is tested before the next day is read, since there is none then.
    if (!settings->EndOfDiary && (isEnd || next->ChapterID != today.ChapterID))
        InstallAttribution::SendEvent("ChapterFinished", today.ChapterID);
    if (isEnd) {
        settings->EndOfDiary = true;
        settings->NextTaskID.clear();
        // The last day and its tasks stay in the settings. When the list gains a day after it, the
        // next call finds that day, and StartDay clears the flag.
        PlayerManager::SavePlayerProfile();
    } else if (*next != today) {
        // Skipped for the same day, because StartDay would throw away what is done in it.
        StartDay(*settings, *next);
    }
    InstantMessageSystem::SendMessage(TODAY_UPDATED);
    InstantMessageSystem::SendMessage(DAY_UPDATED);
}

void DiaryProgressTracker::StartDay(DiarySettings& settings, const DiaryDayID& day) {
    settings.ChapterID = day.ChapterID;
    settings.DayNumber = day.DayNumber;
    // Overwrites an earlier date for this day, unlike GetDisplayDate, which keeps the one it
    // finds.
    settings.DisplayDates[GetKey(day)] = GetToday();
    settings.EndOfDiary = false;
    const auto config = GetDiaryDayConfig(day);
    if (!config)
        engine::LogError("The story waits at " + GetKey(day) + ", which can't be read");
    // Without a config the day is still entered, with no tasks. GetLatestDayWithProgress returns
    // null until the file can be read, then fills the list.
    settings.Tasks = config ? MakeTaskList(*config) : std::vector<DiaryTaskProgressXML>();
    settings.NextTaskID = config ? GetFirstTask(*config) : std::string();
    m_dayWithProgress.reset();
    PlayerManager::SavePlayerProfile();
    m_chapter.LoadChapterConfig(day.ChapterID);
    // These events take chapter and day from the profile, so they must come after the new day has
    // been stored.
    if (day.DayNumber == 1)
        SendCampaignStepAnalytic("ChapterStarted");
    SendCampaignStepAnalytic("DayStarted");
}

bool DiaryProgressTracker::MigrateProgressForNewBundleVersion() {
    DiarySettings* const saved = GetSettings();
    if (!saved)
        return false;
    const std::string version = GetCurrentBundleVersion(kBundle);
    DiarySettings settings = *saved; // nothing changes before there is a day to go on with
    // Take is asked before the versions are compared, so when it returns true the whole migration
    // runs even for an unchanged version. Otherwise the same version needs no change, just a day
    // that can be read.
    if (!OldDiaryFiles::Take(settings) && !settings.BundleVersion.empty() && settings.BundleVersion == version)
        return GetDiaryDayConfig(LatestDayID()) != nullptr;

    std::shared_ptr<const DiaryDayConfig> config;
    if (!settings.ChapterID.empty())
        config = GetDiaryDayConfig({settings.ChapterID, settings.DayNumber});
    if (!config) {
        // The day still has a file, so the player isn't moved. Returning false leaves the saved
        // place as it was for a later try.
        if (!settings.ChapterID.empty() && GetBundleFilePath(kBundle, GetDayFile({settings.ChapterID, settings.DayNumber})))
            return false; // it is only damaged, and comes again
        // When the day has no file any more, the player goes to the first day of the chapter, or
        // failing that to the first of the diary.
        if (!settings.ChapterID.empty())
            config = GetDiaryFirstDayConfig(settings.ChapterID);
        if (!config)
            config = GetDiaryFirstDayConfig();
        if (!config)
            return false;
        GoTo(settings, *config);
    }
    settings.DisplayDates[GetKey(config->GetDiaryDayID())] = GetToday();
    if (!FitsConfig(settings, *config))
        RebuildTasks(settings, *config);
    // Stored together with the fitted tasks. Written any earlier, it would make the next start
    // take the shortcut above with tasks that don't fit.
    settings.BundleVersion = version;
    *saved = std::move(settings);
    m_dayWithProgress.reset();
    PlayerManager::SavePlayerProfile();
    return true;
}

void DiaryProgressTracker::SendCampaignStepAnalytic(std::string_view step) const {
    SendCampaignStep(step, AnalyticEvent("campaignStep"));
}

void DiaryProgressTracker::SendCampaignStep(std::string_view step, AnalyticEvent event) const {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    event.Add("chapter", profile->DiarySettings.ChapterID);
    event.Add("userDay", profile->DiarySettings.DayNumber);
    event.Add("stepName", step);
    // Raised before it is sent, so the first step after a reset has index 1. "ChapterEnded" still
    // gets the running number, and the reset follows it.
    event.Add("chapterEventIndex", ++profile->DiaryAnalyticsCampaignStep);
    AnalyticsManager::SendEvent(event);
    if (step == "ChapterEnded")
        profile->DiaryAnalyticsCampaignStep = 0;
}

std::string DiaryProgressTracker::GetDisplayDate(const DiaryDayID& day) const {
    DiarySettings* const settings = GetSettings();
    // An existing date is kept; a missing one is set to today in the profile. Nothing is saved
    // here, so the new date waits for the next save.
    return settings ? settings->DisplayDates.try_emplace(GetKey(day), GetToday()).first->second : std::string();
}

std::span<const DiaryPolaroid> DiaryProgressTracker::GetPolaroids() {
    // Chapter "1" then stays loaded until Initialise or StartDay loads another. The span doesn't
    // own the photos, so fetch it again after a chapter change.
    if (!m_chapter.Config())
        m_chapter.LoadChapterConfig("1");
    const DiaryChapterConfig* const config = m_chapter.Config();
    return config ? std::span(config->m_loadscreenPolaroids) : std::span<const DiaryPolaroid>();
}

} // namespace game
