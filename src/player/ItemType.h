// The kinds of things that characters wear.
#pragma once
#include "engine/core/Type.h"

namespace game {

// Saves and the catalogue know them by number.
enum class ItemType : int32_t { None, Outfit, Hair, Shoes, Makeup, Earrings, MasksGlasses, Neck, Wrist, Head, HairColour };

} // namespace game

template <>
struct engine::EnumerationNames<game::ItemType> {
    static constexpr EnumerationValue values[] = {
        {"None", 0},         {"Outfit", 1}, {"Hair", 2},  {"Shoes", 3}, {"Makeup", 4},      {"Earrings", 5},
        {"MasksGlasses", 6}, {"Neck", 7},   {"Wrist", 8}, {"Head", 9},  {"HairColour", 10},
    };
};
