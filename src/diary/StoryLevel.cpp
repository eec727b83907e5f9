/*
 * Finds the day of the story that a pool's level belongs to, and the dance steps learnt before it.
 * The chapters are read from the bundle at each call and walked in order, while two counters run:
 * the level left over within the pool and the number over the whole diary.
 */
#include "diary/StoryLevel.h"

#include "dance/DanceStepManager.h"
#include "diary/DiaryChapterList.h"
#include "engine/core/Asset.h"
#include "framework/JSONBundle.h"
#include "framework/ParseEnum.h"
#include "match3/levels/RecipePoolDatabase.h"

#include <algorithm>

namespace game {

namespace {

int CountSteps(const DiaryChapterList& diary, DanceType dance, int level) {
    int learnt = 0;
    for (const DiaryChapterListChapter& chapter : diary.Chapters)
        for (const DiaryChapterListDay& day : chapter.Days)
            learnt += int(std::ranges::count_if(day.LevelDanceSteps, [&](const DiaryLevelUnlock& unlock) {
                const DanceStepDefinition* const step = DanceStepManager::Instance().GetDefinition(unlock.Item);
                // Strictly less: a step that is unlocked by level 7 itself does not count for
                // level 7.
                return step && step->danceType == dance && unlock.Level < level;
            }));
    return learnt;
}

} // namespace

std::optional<StoryLevel> FindStoryLevel(std::string_view pool, int level) {
    DiaryChapterList diary;
    JSONBundle("Economy", "diary/chapters.json").LoadBundle(diary);
    const engine::Asset<RecipePoolDatabase> pools("RecipePoolDatabase");
    int number = 1;
    for (const DiaryChapterListChapter& chapter : diary.Chapters) {
        const bool isPlayed = pools->GetChapterPoolName(chapter.ChapterID, RecipePoolDatabaseChapterPoolType::Story) == pool;
        for (const DiaryChapterListDay& day : chapter.Days) {
            // Say a chapter of another pool has 5 levels, and the pool's own has days of 3 and 4.
            // Level 4 passes the first day and becomes 1, number has grown to 9, and the second
            // day is returned with number 10.
            if (isPlayed && level < day.Levels) {
                const DanceType dance = ParseEnumWithDefault(day.DanceType, DanceType::Any);
                return StoryLevel{
                    {chapter.ChapterID, day.Day}, number + level, {dance, CountSteps(diary, dance, number + level)}};
            }
            if (isPlayed)
                level -= day.Levels;
            number += day.Levels;
        }
    }
    return std::nullopt;
}

} // namespace game
