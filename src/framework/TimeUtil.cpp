/*
 * Converts between UTC moments, local readings of the clock, Unix seconds, file times and short
 * date texts, and tells days and weeks apart. Local time goes through ToLocal and ToUtc, which ask
 * the engine's time source for the offset at a given moment. Numbers from outside are held between
 * kFirst and kLast: Unix seconds are clamped, file times beyond are refused.
 */
#include "framework/TimeUtil.h"

#include "framework/NumberText.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

using namespace std::chrono;
using engine::TimePoint;

namespace {

using FileTicks = duration<int64_t, std::ratio<1, 10'000'000>>;
// 134774 days in ticks of 100 nanoseconds: 116444736000000000.
constexpr FileTicks kFileTimeOfUnixEpoch = sys_days(1970y / 1 / 1) - sys_days(1601y / 1 / 1);

// Dates that data may hold. The difference of any two can be counted.
constexpr TimePoint kFirst = sys_days(1900y / 1 / 1);
// 290 years after kFirst, just within the 292 that a signed 64-bit count of nanoseconds spans.
constexpr TimePoint kLast = sys_days(2190y / 1 / 1);

// The same reading of the clock, taken as UTC.
TimePoint AsUtc(LocalDateTime time) {
    return TimePoint(time.time_since_epoch());
}

// Near a change of the clocks, the offset that holds at the moment meant. A midnight that is left out is when they go forward.
TimePoint ToUtc(LocalDateTime time) {
    engine::TimeSource& source = engine::GetTimeSource();
    const TimePoint guess = AsUtc(time) - source.GetLocalOffset(AsUtc(time));
    // The first offset may come from the wrong side of a change. If +1 becomes +2 at 01:00 UTC,
    // local 01:30 first gives 23:30 UTC; the offset there is +1, which gives the right 00:30.
    const TimePoint better = AsUtc(time) - source.GetLocalOffset(guess);
    const bool exists = better + source.GetLocalOffset(better) == AsUtc(time);
    // Local 02:30, left out by that same change, gives 00:30 and 01:30 UTC. Neither reads as
    // 02:30, so the later one is taken.
    return exists ? better : std::max(guess, better);
}

LocalDateTime ToLocal(TimePoint time) {
    return LocalDateTime((time + engine::GetTimeSource().GetLocalOffset(time)).time_since_epoch());
}

template <class Time>
bool IsNewDay(Time then, Time now) {
    const year_month_day last(floor<days>(then));
    const year_month_day today(floor<days>(now));
    // A time more than 40 days ahead counts as well. Otherwise a 31 December some years ahead
    // would answer false until then.
    return last.year() < today.year() || last.month() < today.month() || last.day() < today.day() || then > now + days(40);
}

} // namespace

LocalDateTime TimeUtil::LocalTime() {
    return ToLocal(UTCTime());
}

int64_t TimeUtil::ToUnixTimestamp(TimePoint time) {
    return round<seconds>(time.time_since_epoch()).count();
}
int64_t TimeUtil::ToUnixTimestamp(LocalDateTime time) {
    return ToUnixTimestamp(ToUtc(time));
}

TimePoint TimeUtil::UnixTimeStampToDateTime(int64_t seconds) {
    constexpr auto first = duration_cast<std::chrono::seconds>(kFirst.time_since_epoch());
    constexpr auto last = duration_cast<std::chrono::seconds>(kLast.time_since_epoch());
    // Clamped while still in seconds, before the conversion to TimePoint's own unit could
    // overflow.
    return TimePoint(std::clamp(std::chrono::seconds(seconds), first, last));
}

int64_t TimeUtil::GetStartOfNextDay() {
    // Adds a day to the local date, not 24 hours to a moment, so days of 23 or 25 hours also end
    // at midnight.
    return ToUnixTimestamp(LocalDateTime(floor<days>(LocalTime()) + days(1)));
}

year_month_day TimeUtil::GetLocalDate(int64_t seconds) {
    return year_month_day(floor<days>(ToLocal(UnixTimeStampToDateTime(seconds))));
}

bool TimeUtil::IsNewDay(int64_t since) {
    return game::IsNewDay(ToLocal(UnixTimeStampToDateTime(since)), LocalTime());
}
bool TimeUtil::IsNewUtcDay(int64_t since) {
    return game::IsNewDay(UnixTimeStampToDateTime(since), UTCTime());
}

int TimeUtil::GetWeekOfYear(year_month_day date) {
    const sys_days day = date;
    // The Thursday of the same Monday-to-Sunday week. For Friday, 1 January 2021, it is 31
    // December 2020, 365 days after that year's start: 365 / 7 + 1 is week 53.
    const sys_days thursday = day + days(4 - int(weekday(day).iso_encoding())); // tells a week's year
    const sys_days newYear = year_month_day(thursday).year() / 1 / 1;
    return int((thursday - newYear).count() / 7 + 1);
}

// Week 53 on 1 January 2021 belongs to 2020, week 1 on 31 December 2024 to 2025.
int TimeUtil::GetYearFromWeek(int week, year_month_day date) {
    const int year = int(date.year());
    if (week > 50 && date.month() == January)
        return year - 1;
    return week < 5 && date.month() == December ? year + 1 : year;
}

int TimeUtil::GetWeekYearCombinedFormatNow() {
    const year_month_day today(floor<days>(LocalTime()));
    return GetWeekYearCombinedFormat(GetWeekOfYear(today), int(today.year()));
}

std::string TimeUtil::ToShortDateString(year_month_day date) {
    return fmt::format("{},{},{}", int(date.year()), unsigned(date.month()), unsigned(date.day()));
}

std::optional<year_month_day> TimeUtil::FromShortDateString(std::string_view text) {
    const size_t first = text.find(',');
    const size_t second = text.find(',', first + 1);
    if (first == std::string_view::npos || second == std::string_view::npos)
        return std::nullopt;
    const auto y = ParseInt(text.substr(0, first));
    const auto m = ParseInt(text.substr(first + 1, second - first - 1));
    const auto d = ParseInt(text.substr(second + 1));
    if (!y || !m || !d || *y < 1 || *y > 9999 || *m < 1 || *m > 12 || *d < 1 || *d > 31)
        return std::nullopt;
    const year_month_day date{year(*y), month(unsigned(*m)), day(unsigned(*d))};
    // Refuses days that the ranges above let through, such as 31 April.
    return date.ok() ? std::optional(date) : std::nullopt;
}

int64_t TimeUtil::ToFileTime(std::optional<TimePoint> time) {
    // None and moments before 1601 both become 0.
    return time ? std::max<int64_t>((duration_cast<FileTicks>(time->time_since_epoch()) + kFileTimeOfUnixEpoch).count(), 0) : 0;
}

std::optional<TimePoint> TimeUtil::FromFileTime(int64_t fileTime) {
    constexpr FileTicks first = duration_cast<FileTicks>(kFirst.time_since_epoch()) + kFileTimeOfUnixEpoch;
    constexpr FileTicks last = duration_cast<FileTicks>(kLast.time_since_epoch()) + kFileTimeOfUnixEpoch;
    // 0 lies below the range, so what ToFileTime writes for none is read back as none.
    if (fileTime < first.count() || fileTime > last.count())
        return std::nullopt;
    return TimePoint(duration_cast<TimePoint::duration>(FileTicks(fileTime) - kFileTimeOfUnixEpoch));
}

} // namespace game
