// Where somebody is in the story.
#pragma once
#include <string_view>

namespace game {

struct DiaryDayID;

struct DiaryUtility {
    // The number of levels before that task; -1 when there is no such day.
    static int GetCurrentLevel(const DiaryDayID& day, std::string_view taskId, bool withinChapter);
};

} // namespace game
