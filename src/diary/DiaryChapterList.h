// The chapters of the diary and what each of their days brings: "diary/chapters.json" of the bundle "Economy".
#pragma once
#include "player/DanceType.h"
#include "player/DiaryTaskConfig.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Something that opens once that many levels of the whole diary are won.
struct DiaryLevelUnlock {
    static void Describe(engine::Describer<DiaryLevelUnlock>& type);

    int32_t Level = 0;
    std::string Item;
};

struct DiaryChapterListDay {
    static void Describe(engine::Describer<DiaryChapterListDay>& type);

    int32_t Day = 0;
    std::string Filename;
    int32_t BugFix = 0;
    std::vector<DiaryLevelUnlock> LevelUnlocks;    // items of the catalogue
    std::vector<DiaryLevelUnlock> LevelDanceSteps; // that the day's tasks give
    int32_t Levels = 0;
    std::string DanceType;
};

struct DiaryChapterListChapter {
    static void Describe(engine::Describer<DiaryChapterListChapter>& type);

    std::string ChapterID; // also the folder of its files
    std::vector<DiaryChapterListDay> Days;
    std::string ChapterType; // that outfits are made for
    std::string EnvironmentScene;
};

struct DiaryChapterList {
    static void Describe(engine::Describer<DiaryChapterList>& type);

    // The first chapter with a day of that dance, or none.
    const DiaryChapterListChapter* GetFirstChapterForDance(DanceType danceType) const;
    bool SaveToJSON(const std::filesystem::path& file) const;

    std::vector<DiaryChapterListChapter> Chapters;
};

} // namespace game
