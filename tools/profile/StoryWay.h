#pragma once
#include "match3/levels/DiaryLevelInfo.h"

// Leads a new player to a day of the diary, with so many of its levels won, as somebody who takes the first of each choice. False
// when there is no such day, or not so many levels.
bool FollowStory(const game::DiaryDayID& day, int levels);
