// The places in the game where a player may watch an advert.
#pragma once
#include "engine/core/Type.h"

namespace game {

enum class AdPlacementType : int32_t {
    None,
    Debug,
    ExtraMoves,
    ExtraMovesTournament,
    FreeGacha, // the shop's daily gift box, the prize wheel's free spin
    DoubleGachaRewards,
    DailyReward, // doubling it
    ExtraLife,
    RapidLifeRecharge,
    FreeCoins,
    TournamentCooldownSkip,
    ReshuffleRecommendedItem,
    Respin,
};

} // namespace game

template <>
struct engine::EnumerationNames<game::AdPlacementType> {
    static constexpr EnumerationValue values[] = {
        {"None", 0},
        {"Debug", 1},
        {"ExtraMoves", 2},
        {"ExtraMovesTournament", 3},
        {"FreeGacha", 4},
        {"DoubleGachaRewards", 5},
        {"DailyReward", 6},
        {"ExtraLife", 7},
        {"RapidLifeRecharge", 8},
        {"FreeCoins", 9},
        {"TournamentCooldownSkip", 10},
        {"ReshuffleRecommendedItem", 11},
        {"Respin", 12},
    };
};
