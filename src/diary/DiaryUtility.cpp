/*
 * Adds a task's index within its day to the number of levels in the days before it.
 */
#include "diary/DiaryUtility.h"

#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"

#include <algorithm>

namespace game {

int DiaryUtility::GetCurrentLevel(const DiaryDayID& day, std::string_view taskId, bool withinChapter) {
    const auto config = DiaryManager::ProgressTracker() ? DiaryManager::ProgressTracker()->GetDiaryDayConfig(day) : nullptr;
    if (!config)
        return -1;
    // A task that the day lacks counts as past the last one: with 5 tasks it adds 5.
    const auto task = std::ranges::find(config->Tasks, taskId, &DiaryTaskConfig::UID);
    return int(task - config->Tasks.begin()) + DiaryManager::UnlockInfo()->NumLevelsInPreviousDays(day, withinChapter);
}

} // namespace game
