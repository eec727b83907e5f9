// Dates in the player's language.
#pragma once
#include "engine/core/Clock.h"

#include <chrono>
#include <string>

namespace game {

struct DateToText {
    // "4 July 2024"
    static std::string GetLongDate(std::chrono::year_month_day date);
    // "Thursday, 4 July 2024 at 18:45", where the player is.
    static std::string GetDateAndTime(engine::TimePoint time);
    static std::string GetMonth(std::chrono::year_month_day date);
};

// "st" of "1st". English only.
constexpr const char* GetDaySuffix(int dayOfMonth) {
    if (dayOfMonth >= 11 && dayOfMonth <= 13)
        return "th";
    constexpr const char* suffixes[] = {"th", "st", "nd", "rd", "th", "th", "th", "th", "th", "th"};
    return suffixes[dayOfMonth % 10];
}

} // namespace game
