// The game's notion of dates: Unix seconds in UTC for what is stored or compared, local time where the player's day matters.
#pragma once
#include "engine/core/Clock.h"

#include <optional>
#include <string>
#include <string_view>

namespace game {

using LocalDateTime = std::chrono::local_time<engine::TimePoint::duration>;

struct TimeUtil {
    static engine::TimePoint UTCTime() { return engine::GetUtcNow(); }
    static LocalDateTime LocalTime();

    static int64_t GetUnixTimestampNow() { return ToUnixTimestamp(UTCTime()); }
    // Rounded to whole seconds, a half to the even one.
    static int64_t ToUnixTimestamp(engine::TimePoint time);
    static int64_t ToUnixTimestamp(LocalDateTime time);
    // Times before 1900 or after 2190 give the earliest or the latest date: the difference of two dates can always be counted.
    static engine::TimePoint UnixTimeStampToDateTime(int64_t seconds);
    // Unix seconds of the next local midnight.
    static int64_t GetStartOfNextDay();
    // As the player's clock showed it then.
    static std::chrono::year_month_day GetLocalDate(int64_t seconds);
    // Whether a new day has begun since, for the player or by UTC: one whose year, month or day is greater, each by itself, so
    // that a clock turned back within the month brings none. A time over 40 days ahead counts as long ago.
    static bool IsNewDay(int64_t since);
    static bool IsNewUtcDay(int64_t since);

    // Weeks begin on Monday; the first of a year is the first with four of its days.
    static int GetWeekOfYear(std::chrono::year_month_day date);
    // The year that a week belongs to: the first days of January may be of a week of the year before.
    static int GetYearFromWeek(int week, std::chrono::year_month_day date);
    // Week 7 of 2024 is 202407.
    static int GetWeekYearCombinedFormat(int week, int year) { return year * 100 + week; }
    // With the calendar's year, also around New Year.
    static int GetWeekYearCombinedFormatNow();

    // "2024,3,5"
    static std::string ToShortDateString(std::chrono::year_month_day date);
    static std::optional<std::chrono::year_month_day> FromShortDateString(std::string_view text);

    // Units of 100 ns since 1601; 0 stands for no date, as does one that the game can't count with.
    static int64_t ToFileTime(std::optional<engine::TimePoint> time);
    static std::optional<engine::TimePoint> FromFileTime(int64_t fileTime);
};

} // namespace game
