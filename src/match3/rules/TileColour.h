// The colours of tiles.
#pragma once
#include "engine/core/Type.h"

#include <cstdint>

namespace game {

enum class TileColour : uint8_t {
    TileColourNone, // empty cells and all kinds without a colour
    TileColour1,
    TileColour2,
    TileColour3,
    TileColour4,
    TileColour5,
    TileColour6,
    TileColour7,
    TileColour8,
    TileColour9,
    TileColour10,   // never matches
    NotYetColoured, // spawned in this step, its colour comes at the end of it
};
using enum TileColour;

} // namespace game

template <>
struct engine::EnumerationNames<game::TileColour> {
    static constexpr EnumerationValue values[] = {
        {"TileColourNone", 0}, {"TileColour1", 1}, {"TileColour2", 2},   {"TileColour3", 3},
        {"TileColour4", 4},    {"TileColour5", 5}, {"TileColour6", 6},   {"TileColour7", 7},
        {"TileColour8", 8},    {"TileColour9", 9}, {"TileColour10", 10}, {"NotYetColoured", 11},
    };
};
