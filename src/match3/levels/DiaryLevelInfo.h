// A level of the story, as the diary lists it.
#pragma once
#include "match3/levels/RecipePool.h"
#include "player/DiaryTaskConfig.h"

#include <string>

namespace game {

struct DiaryDayID {
    std::string ChapterID;
    int DayNumber = 0;

    bool operator==(const DiaryDayID&) const = default;
};

struct DiaryLevelInfo {
    DiaryDayID ChapterAndDay;
    int LevelInChapter = 0;           // from 0
    int DisplayedLevelNumber = 0;     // from 1, over all chapters
    std::vector<DiaryReward> Rewards; // of the task that this level completes
    std::string LevelIDForScoring;
    game::PreMatchBoosterAvailability PreMatchBoosterAvailability = game::PreMatchBoosterAvailability::Available;
    int NextPreMatchBoosterLevel = 0; // the first one from here on where boosters are available
};

} // namespace game
