// What the story brings to a level of a pool, for tools and replays: there is no player to ask.
#pragma once
#include "match3/levels/DiaryLevelInfo.h"
#include "match3/play/BoardView.h"

#include <string_view>

namespace game {

struct StoryLevel {
    DiaryDayID day;
    int number = 0;            // over the whole diary, from 1
    LevelBuckets::Steps steps; // of the day's dance that the couple has learnt by then
};

// None for levels outside the story. They are counted from 0 within their pool.
std::optional<StoryLevel> FindStoryLevel(std::string_view pool, int level);

} // namespace game
