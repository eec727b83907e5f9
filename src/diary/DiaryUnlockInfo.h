// What the diary has opened so far: items of the wardrobe, styles, dance steps.
#pragma once
#include "diary/DiaryChapterList.h"
#include "engine/core/Object.h"
#include "fashion/UnlockInfo.h"
#include "match3/levels/DiaryLevelInfo.h"

#include <map>
#include <optional>
#include <set>

namespace game {

class CatalogueItem;

// One for the whole run: DiaryManager::UnlockInfo().
class DiaryUnlockInfo final : public engine::Object {
public:
    DiaryUnlockInfo();
    ~DiaryUnlockInfo() override;

    const DiaryChapterList& GetChapterList() const { return m_chapterList; }
    // Every day of every chapter, in play order.
    const std::vector<DiaryDayID>& GetDayList() const { return m_dayList; }
    const DiaryChapterListChapter* GetChapter(std::string_view chapterId) const;
    const DiaryChapterListDay* GetDay(const DiaryDayID& day) const;
    int GetNumDaysInFirstChapter() const;

    // None when the diary doesn't lock the item.
    std::optional<UnlockInfo> GetUnlockInfo(const CatalogueItem& item);
    // The chapter is that of a locked item.
    bool IsLockedItemVisible(std::string_view chapterId) const;
    // The chapter that opens the type, or empty when none does or it is open.
    std::string IsChapterTypeLocked(std::string_view chapterType, bool& unlocked) const;
    // Levels of the whole diary to be won first.
    int ChapterTypeRequiredLevel(std::string_view chapterType) const;
    // The first chapter so far that the outfit suits, or none.
    const DiaryChapterListChapter* FirstChapterForOutfit(const CatalogueItem& outfit) const;

    bool IsDanceStepUnlocked(std::string_view danceStepId);
    // Some step of it is.
    bool IsDanceTypeUnlocked(DanceType danceType);
    std::optional<DiaryDayID> FirstDayForDance(DanceType danceType) const;
    // The number of the first level with it, -1 when no level brings it.
    int FirstLevelForDance(DanceType danceType) const;
    const std::string& MostRecentDanceStep() const { return m_mostRecentDanceStep; }
    void SetMostRecentDanceStep(std::string danceStepId) { m_mostRecentDanceStep = std::move(danceStepId); }

    // Plus 1, over the whole diary, it is the number of the day's first level.
    int NumLevelsInPreviousDays(const DiaryDayID& day, bool withinChapter) const;

private:
    bool OnTodayUpdated();
    void Update();
    void AddTodaysDanceSteps();
    void AddDanceStep(const std::string& danceStepId);

    DiaryChapterList m_chapterList;
    std::vector<DiaryDayID> m_dayList;
    bool m_dirty = false;                                                    // what follows is out of date
    std::map<std::string, game::UnlockInfo, std::less<>> m_unlockInfo;       // by item
    std::map<std::string, game::UnlockInfo, std::less<>> m_outfitUnlockInfo; // by chapter type
    std::set<std::string, std::less<>> m_danceSteps;
    std::string m_mostRecentDanceStep;
};

} // namespace game
