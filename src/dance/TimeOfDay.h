// The light of the places behind the menu, as the diary's tasks name it.
#pragma once
#include "engine/core/Type.h"

namespace game {

enum class TimeOfDay : int32_t { None, Morning, Midday, Sunset, Night, Sunrise, Afternoon };

} // namespace game

template <>
struct engine::EnumerationNames<game::TimeOfDay> {
    static constexpr EnumerationValue values[] = {{"None", 0},  {"Morning", 1}, {"Midday", 2},   {"Sunset", 3},
                                                  {"Night", 4}, {"Sunrise", 5}, {"Afternoon", 6}};
};
