/*
 * Works out from the chapter list and the player's progress which items, outfits and dance steps
 * are open, and which level opens the others. The results are kept in tables that Update rebuilds
 * when they are asked for after a change of the day. Other questions, such as counts of levels or
 * the first day of a dance, are answered from the chapter list directly and don't need the tables.
 * The order of chapters and days in the list is the order of the story, and the code relies on it
 * throughout.
 */
#include "diary/DiaryUnlockInfo.h"

#include "dance/DanceStepManager.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "fashion/CatalogueItem.h"
#include "fashion/CatalogueManager.h"
#include "framework/InstantMessageSystem.h"
#include "framework/JSONBundle.h"
#include "framework/ParseEnum.h"

#include <algorithm>

namespace game {

namespace {

int CountLevels(std::span<const DiaryChapterListDay> days) {
    int levels = 0;
    for (const DiaryChapterListDay& day : days)
        levels += day.Levels;
    return levels;
}

int CountLevels(std::span<const DiaryChapterListChapter> chapters) {
    int levels = 0;
    for (const DiaryChapterListChapter& chapter : chapters)
        levels += CountLevels(chapter.Days);
    return levels;
}

UnlockInfo LockedBy(std::string_view chapterId, int level) {
    return {.m_lockType = LockType::Diary, .m_diaryChapterID = std::string(chapterId), .m_diaryLevelNumber = level};
}

// A step without a definition belongs to no dance.
bool IsOfDance(std::string_view danceStepId, DanceType danceType) {
    const DanceStepDefinition* const step = DanceStepManager::Instance().GetDefinition(danceStepId);
    return step && step->danceType == danceType;
}

// Null also while the tracker exists but isn't initialised, so callers have one case to test.
const DiaryProgressTracker* GetProgress() {
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    return progress && progress->Initialised() ? progress : nullptr;
}

} // namespace

DiaryUnlockInfo::DiaryUnlockInfo() {
    JSONBundle("Economy", "diary/chapters.json").LoadBundle(m_chapterList);
    // Flattens the chapters into one list of days in story order.
    for (const DiaryChapterListChapter& chapter : m_chapterList.Chapters)
        for (const DiaryChapterListDay& day : chapter.Days)
            m_dayList.push_back({chapter.ChapterID, day.Day});
    InstantMessageSystem::AddListener(DiaryProgressTracker::TODAY_UPDATED, engine::Bind<&DiaryUnlockInfo::OnTodayUpdated>(this),
                                      true);
}

DiaryUnlockInfo::~DiaryUnlockInfo() {
    // The listener is bound to this object, so it has to go with it.
    InstantMessageSystem::RemoveListener(DiaryProgressTracker::TODAY_UPDATED,
                                         engine::Bind<&DiaryUnlockInfo::OnTodayUpdated>(this));
}

bool DiaryUnlockInfo::OnTodayUpdated() {
    // Marked before the message goes out, so that a listener who asks at once gets fresh results.
    m_dirty = true;
    InstantMessageSystem::SendMessage(CatalogueManager::UNLOCKS_CHANGED);
    return false;
}

// The result points into m_chapterList and is null for an unknown chapter.
const DiaryChapterListChapter* DiaryUnlockInfo::GetChapter(std::string_view chapterId) const {
    const auto found = std::ranges::find(m_chapterList.Chapters, chapterId, &DiaryChapterListChapter::ChapterID);
    return found == m_chapterList.Chapters.end() ? nullptr : &*found;
}

const DiaryChapterListDay* DiaryUnlockInfo::GetDay(const DiaryDayID& day) const {
    const DiaryChapterListChapter* const chapter = GetChapter(day.ChapterID);
    if (!chapter)
        return nullptr;
    const auto found = std::ranges::find(chapter->Days, day.DayNumber, &DiaryChapterListDay::Day);
    return found == chapter->Days.end() ? nullptr : &*found;
}

int DiaryUnlockInfo::GetNumDaysInFirstChapter() const {
    return m_chapterList.Chapters.empty() ? 0 : int(m_chapterList.Chapters.front().Days.size());
}

// Gives nothing for an item that the tables don't know. An item's own entry counts first; for an
// outfit that is still locked, the types of chapter it suits may offer an earlier way.
std::optional<UnlockInfo> DiaryUnlockInfo::GetUnlockInfo(const CatalogueItem& item) {
    Update();
    std::optional<UnlockInfo> result;
    if (const auto own = m_unlockInfo.find(item.m_itemID); own != m_unlockInfo.end())
        result = own->second;
    const bool hasOtherWay = item.m_itemType == ItemType::Outfit && item.HasChapterTypeRestriction();
    if ((result && result->m_lockType != LockType::Diary) || !hasOtherWay)
        return result;
    for (const std::string& chapterType : item.m_chapterTypeTags) {
        const auto lock = m_outfitUnlockInfo.find(chapterType);
        if (lock == m_outfitUnlockInfo.end())
            continue;
        // One open type is enough, whatever the other locks say.
        if (lock->second.m_lockType == LockType::Unlocked)
            return lock->second;
        // The lowest level wins: with an own lock at 40 and types at 25 and 60, the result is 25.
        if (!result || lock->second.m_diaryLevelNumber < result->m_diaryLevelNumber)
            result = lock->second;
    }
    return result;
}

bool DiaryUnlockInfo::IsLockedItemVisible(std::string_view chapterId) const {
    if (chapterId.empty())
        return false;
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    std::string latest = progress ? progress->LatestDayID().ChapterID : std::string();
    // Before the first day is known, the first chapter stands in for it.
    if (latest.empty() || latest == "0")
        latest = "1";
    return GetChapter(latest) && GetChapter(chapterId);
}

std::string DiaryUnlockInfo::IsChapterTypeLocked(std::string_view chapterType, bool& unlocked) const {
    const DiaryProgressTracker* const progress = GetProgress();
    // Until the progress can be read, "Classic" is the one type that counts as open.
    unlocked = !progress && chapterType == "Classic";
    if (!progress)
        return {};
    const std::string today = progress->LatestDayID().ChapterID;
    bool isAhead = false;
    for (const DiaryChapterListChapter& chapter : m_chapterList.Chapters) {
        if (chapter.ChapterType == chapterType) {
            unlocked = !isAhead;
            return isAhead ? chapter.ChapterID : std::string();
        }
        // Set after the comparison, so today's chapter is still open itself. With today in chapter
        // 2, a type that first appears in 3 is locked and gives back "3".
        isAhead |= chapter.ChapterID == today;
    }
    // No chapter has this type: it stays locked, with no chapter to name.
    return {};
}

// Adds up the chapters before the first one of this type. If that is the third, after chapters of
// 20 and 30 levels, the result is 50. For an unknown type the search ends at the end of the list,
// and all levels are counted.
int DiaryUnlockInfo::ChapterTypeRequiredLevel(std::string_view chapterType) const {
    const std::vector<DiaryChapterListChapter>& chapters = m_chapterList.Chapters;
    return CountLevels(
        std::span(chapters.begin(), std::ranges::find(chapters, chapterType, &DiaryChapterListChapter::ChapterType)));
}

const DiaryChapterListChapter* DiaryUnlockInfo::FirstChapterForOutfit(const CatalogueItem& outfit) const {
    if (!outfit.m_unlockedByDefault && !outfit.HasChapterTypeRestriction())
        return nullptr;
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    const std::string today = progress ? progress->LatestDayID().ChapterID : std::string();
    for (const DiaryChapterListChapter& chapter : m_chapterList.Chapters) {
        if (outfit.SuitableForChapterType(chapter.ChapterType))
            return &chapter;
        // Tested after the outfit, so that today's chapter still counts. Without a tracker, today
        // is empty and doesn't stop the search.
        if (chapter.ChapterID == today)
            break;
    }
    return nullptr;
}

bool DiaryUnlockInfo::IsDanceStepUnlocked(std::string_view danceStepId) {
    Update();
    return m_danceSteps.contains(danceStepId);
}

bool DiaryUnlockInfo::IsDanceTypeUnlocked(DanceType danceType) {
    Update();
    return std::ranges::any_of(m_danceSteps, [&](const std::string& step) { return IsOfDance(step, danceType); });
}

// The list holds dances by name, so the enum value is turned into its name once and compared as
// text.
std::optional<DiaryDayID> DiaryUnlockInfo::FirstDayForDance(DanceType danceType) const {
    const std::string name = GetEnumName(danceType);
    for (const DiaryChapterListChapter& chapter : m_chapterList.Chapters)
        for (const DiaryChapterListDay& day : chapter.Days)
            if (day.DanceType == name)
                return DiaryDayID{chapter.ChapterID, day.Day};
    return std::nullopt;
}

int DiaryUnlockInfo::FirstLevelForDance(DanceType danceType) const {
    for (const DiaryChapterListChapter& chapter : m_chapterList.Chapters)
        for (const DiaryChapterListDay& day : chapter.Days)
            for (const DiaryLevelUnlock& step : day.LevelDanceSteps)
                if (IsOfDance(step.Item, danceType))
                    return step.Level + 1;
    return -1;
}

// If the first chapter has 20 levels, and days 1 and 2 of the second have 5 and 6, then day 3 of
// the second gives 31, or 11 within the chapter. An unknown day counts its whole chapter; an
// unknown chapter counts the whole list, or nothing within the chapter.
int DiaryUnlockInfo::NumLevelsInPreviousDays(const DiaryDayID& day, bool withinChapter) const {
    const std::vector<DiaryChapterListChapter>& chapters = m_chapterList.Chapters;
    const auto chapter = std::ranges::find(chapters, day.ChapterID, &DiaryChapterListChapter::ChapterID);
    int levels = withinChapter ? 0 : CountLevels(std::span(chapters.begin(), chapter));
    if (chapter != chapters.end())
        levels += CountLevels(
            std::span(chapter->Days.begin(), std::ranges::find(chapter->Days, day.DayNumber, &DiaryChapterListDay::Day)));
    return levels;
}

// Called in story order, so the last step added is the most recent one. A step that comes again
// isn't stored twice, but becomes the most recent.
void DiaryUnlockInfo::AddDanceStep(const std::string& danceStepId) {
    m_danceSteps.insert(danceStepId);
    m_mostRecentDanceStep = danceStepId;
}

// Today's steps come with the tasks that are done.
void DiaryUnlockInfo::AddTodaysDanceSteps() {
    // Update has checked that there is a day. Tasks of the progress and of the config are matched
    // by their index.
    const DiaryDayWithProgress& today = *DiaryManager::ProgressTracker()->LatestDayData();
    for (size_t i = 0; i < today.tasks.size(); ++i)
        if (today.tasks[i].complete)
            for (const DiaryReward& reward : today.config->Tasks[i].Rewards)
                if (reward.Type == "Dance")
                    AddDanceStep(reward.ItemID);
}

void DiaryUnlockInfo::Update() {
    // Without a day the tables stay marked as old, and the next question tries again.
    if (!m_dirty || !DiaryManager::ProgressTracker() || !DiaryManager::ProgressTracker()->LatestDayData())
        return;
    m_dirty = false;
    m_unlockInfo.clear();
    m_outfitUnlockInfo.clear();
    m_danceSteps.clear();

    const DiaryDayID today = DiaryManager::ProgressTracker()->LatestDayID();
    const int completed = DiaryManager::ProgressTracker()->CompletedLevels();
    bool isBeforeToday = true;
    int levels = 0;
    std::string_view previousChapter;
    for (const DiaryChapterListChapter& chapter : m_chapterList.Chapters) {
        // Runs before the chapter's days are looked at, so today's own chapter is still open. The
        // first chapter of a type decides, as later ones don't replace its entry. The lock names
        // the chapter before and the levels up to its end.
        m_outfitUnlockInfo.try_emplace(chapter.ChapterType,
                                       isBeforeToday ? game::UnlockInfo() : LockedBy(previousChapter, levels));
        for (const DiaryChapterListDay& day : chapter.Days) {
            if (chapter.ChapterID == today.ChapterID && day.Day == today.DayNumber) {
                isBeforeToday = false;
                AddTodaysDanceSteps();
            } else if (isBeforeToday) {
                for (const DiaryLevelUnlock& step : day.LevelDanceSteps)
                    AddDanceStep(step.Item);
            }
            // Compared with the total of completed levels: an unlock at 12 is open with 12
            // completed and locked with 11. If an item is listed twice, the later entry replaces
            // the earlier one.
            for (const DiaryLevelUnlock& unlock : day.LevelUnlocks)
                m_unlockInfo[unlock.Item] =
                    unlock.Level <= completed ? game::UnlockInfo() : LockedBy(chapter.ChapterID, unlock.Level);
            levels += day.Levels;
        }
        previousChapter = chapter.ChapterID;
    }
    // Today isn't in the list, so every chapter was taken for a past one. The locks worked out
    // from that mean nothing and are dropped, while the dance steps stay.
    if (!isBeforeToday)
        return;
    m_unlockInfo.clear();
    m_outfitUnlockInfo.clear();
}

} // namespace game
