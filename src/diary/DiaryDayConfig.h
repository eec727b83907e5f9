// A day of the diary as the designers write it: "diary/CHAPTER/day_N.json" of the bundle "Economy".
#pragma once
#include "match3/levels/DiaryLevelInfo.h"
#include "player/DiaryTaskConfig.h"

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// The kinds of rewards, by their names in the files. The diary gives the first five.
enum class EDiaryRewardType : int32_t {
    CUnlock,
    Cosmetic,
    Scenery,
    Dance,
    Currency,
    Trophy,
    Gacha,
    DanceProgressStars,
    OfflineGacha,
    Noof
};

struct DiaryDayConfig {
    static void Describe(engine::Describer<DiaryDayConfig>& type);

    bool IsValid() const { return !ChapterID.empty() && DayNumber != -1 && !DiaryEntry.empty(); }
    game::DiaryDayID GetDiaryDayID() const { return {ChapterID, DayNumber}; }
    // The first task with that id, or none.
    const DiaryTaskConfig* GetTask(std::string_view uid) const;

    // Both read onto what is there. False when that failed; the first also when the result is no valid day.
    bool LoadFromJSON(const std::filesystem::path& file);
    bool LoadFromJSONText(std::string_view text);
    bool SaveToJSON(const std::filesystem::path& file) const;

    std::string ChapterID;
    int32_t DayNumber = -1;
    std::string TransitionTitle; // terms, as all texts here
    std::string TransitionSubtitle;
    std::string PageLayout;
    std::string EndOfDayPageLayout;
    std::string Photo;
    std::string EndOfDayPhoto;
    std::string DiaryEntry;
    std::string EndOfDayDiaryEntry; // empty: the day ends without a page
    int32_t BugFix = 0;
    std::string DanceType;
    std::vector<DiaryTaskConfig> Tasks;
};

// Only tasks that cost stars yield levels: one for each star.
inline bool IsStarTask(const DiaryTaskConfig& task) {
    return task.Currency == "Stars";
}

} // namespace game

template <>
struct engine::EnumerationNames<game::EDiaryRewardType> {
    static constexpr EnumerationValue values[] = {{"CUnlock", 0}, {"Cosmetic", 1},           {"Scenery", 2},
                                                  {"Dance", 3},   {"Currency", 4},           {"Trophy", 5},
                                                  {"Gacha", 6},   {"DanceProgressStars", 7}, {"OfflineGacha", 8}};
};
