// The styles of dance. Each chapter of the diary has one.
#pragma once
#include "engine/core/Type.h"

namespace game {

enum class DanceType : int32_t { Any, Jive, Tango, Salsa, Quickstep, Waltz, Charleston, Breakdance, Jazz, ChaCha };

} // namespace game

template <>
struct engine::EnumerationNames<game::DanceType> {
    static constexpr EnumerationValue values[] = {
        {"Any", 0},   {"Jive", 1},       {"Tango", 2},      {"Salsa", 3}, {"Quickstep", 4},
        {"Waltz", 5}, {"Charleston", 6}, {"Breakdance", 7}, {"Jazz", 8},  {"ChaCha", 9},
    };
};
