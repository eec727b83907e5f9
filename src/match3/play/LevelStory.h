// What levels, wardrobe, couple and menu ask of the story. The diary answers; without one a level stands by itself.
#pragma once
#include "match3/levels/DiaryLevelInfo.h"
#include "player/DanceType.h"

#include <memory>
#include <optional>
#include <string_view>

namespace game {

class LevelStory {
public:
    virtual ~LevelStory() = default;

    // The player's place in it is known.
    virtual bool Initialised() const = 0;
    // No chapter and day 0 without a profile.
    virtual DiaryDayID LatestDayID() const = 0;
    // The number of levels won: each gave one star, which is there or was spent on a task.
    virtual int CompletedLevels(bool withinChapter = false) const = 0;
    virtual bool EndOfDiary() const = 0;
    // The day's tasks cost more stars than the player has.
    virtual bool NeedMoreStars() const = 0;
    // It names the hour and the weather. None when all of the day are done.
    virtual std::shared_ptr<const DiaryTaskConfig> GetNextTaskConfig() const = 0;
    virtual std::optional<DanceType> GetDanceOfTheDay() const = 0;

    // Sent without parameters when the day is known, a task is done, or another day has begun.
    static constexpr std::string_view TODAY_UPDATED = "DiaryTodayUpdated";
    // Sent when another day has begun.
    static constexpr std::string_view DAY_UPDATED = "DiaryDayUpdated";

    // What the level tells the story, on the bus:
    static constexpr std::string_view MATCH3_FAILED = "Match3Failed";
    static constexpr std::string_view MATCH3_REWARD_APPLY_TRANSACTION = "Match3RewardApplyTransaction";
    static constexpr std::string_view MATCH3_COIN_REWARD_COMPLETE = "Match3CoinRewardComplete"; // all is given and shown

    static inline const LevelStory* Current = nullptr; // none before the diary is loaded
    // None before the player's place in it is known.
    static const LevelStory* Known() { return Current && Current->Initialised() ? Current : nullptr; }
};

} // namespace game
