// What a level asks of the story around it. The diary answers; without one a level stands by itself.
#pragma once
#include "match3/levels/DiaryLevelInfo.h"

namespace game {

class LevelStory {
public:
    virtual ~LevelStory() = default;
    virtual int GetCompletedLevels() const = 0;
    virtual bool IsEndOfDiary() const = 0;
    virtual DiaryDayID GetLatestDay() const = 0;
    // The day's tasks cost more stars than the player has.
    virtual bool NeedMoreStars() const = 0;

    // What the level tells the story, on the bus:
    static constexpr std::string_view MATCH3_FAILED = "Match3Failed";
    static constexpr std::string_view MATCH3_REWARD_APPLY_TRANSACTION = "Match3RewardApplyTransaction";
    static constexpr std::string_view MATCH3_COIN_REWARD_COMPLETE = "Match3CoinRewardComplete"; // all is given and shown

    static inline const LevelStory* Current = nullptr; // none before the diary is loaded
};

} // namespace game
