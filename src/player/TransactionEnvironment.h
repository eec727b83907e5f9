// From where in the game a transaction comes.
#pragma once
#include "engine/core/Type.h"

#include <cstdint>

namespace game {

// The mode of a match-3 level is one of these: Match3, Tournament or ReplayMatch3.
enum class TransactionEnvironment : int32_t {
    Unknown,
    Wardrobe,
    Diary,
    Shop,
    DailyGiftAdvert,
    DailyGiftFree,
    Match3Reward,
    Match3,
    DressRecommendation,
    ShortfallFlow,
    Tournament,
    TournamentDressRecommendation,
    ReplayMatch3,
    ReplayDressRecommendation,
    Debug,
    DailyRewards,
    InitialInventory,
    PostMatch3,
    OutOfLives,
    InGameRecommendation,
    StarLevelMilestone,
    FreeSpinner,
    AccessoriesRecommendation,
    TournamentAccessoriesRecommendation,
    ReplayAccessoriesRecommendation,
    Challenge,
    Achievement,
    RankUp,
    LifeManager,
    Ftue,
    DailyGiftRespin,
};

} // namespace game

template <>
struct engine::EnumerationNames<game::TransactionEnvironment> {
    static const EnumerationValue values[size_t(game::TransactionEnvironment::DailyGiftRespin) + 1];
};
