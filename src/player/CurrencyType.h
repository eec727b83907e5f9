// The currencies of prices and displays.
#pragma once
#include "engine/core/Type.h"

#include <cstdint>

namespace game {

// The table of names below repeats these values as numbers, such as 3 for Real, so a currency
// added or moved here needs the same change there.
enum class CurrencyType : int32_t { Coins, Diamonds, Gacha, Real, Stars, TournamentTickets };

} // namespace game

template <>
struct engine::EnumerationNames<game::CurrencyType> {
    static constexpr EnumerationValue values[] = {{"Coins", 0}, {"Diamonds", 1}, {"Gacha", 2},
                                                  {"Real", 3},  {"Stars", 4},    {"TournamentTickets", 5}};
};
