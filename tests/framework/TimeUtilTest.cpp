/*
 * Checks time helpers at the points where they tend to break: changes of the clocks, the ends of
 * the number range, impossible dates and weeks that cross a year. City stands in for the system's
 * time source with one change of offset, so local midnights can be worked out by hand. Version
 * numbers are tested here too, both how they are found in text and how they compare.
 */
#include "framework/TimeUtil.h"
#include "framework/SemVer.h"
#include "support/TestGame.h"

using game::SemVer;
using game::TimeUtil;
using namespace std::chrono;

namespace {

class Time : public test::Game {};

// Changes its clocks once.
class City final : public engine::TimeSource {
public:
    City(sys_seconds change, seconds before, seconds after) : m_change(change), m_before(before), m_after(after) {}
    nanoseconds GetMonotonic() override { return {}; }
    engine::TimePoint GetUtcNow() override { return now; }
    // The new offset holds from the moment of the change itself.
    seconds GetLocalOffset(engine::TimePoint utc) override { return utc < m_change ? m_before : m_after; }
    engine::TimePoint now;

private:
    sys_seconds m_change;
    seconds m_before, m_after;
};

TEST_F(Time, NextLocalMidnight) {
    City berlin(sys_days(2024y / 10 / 27) + 1h, 2h, 1h);
    City santiago(sys_days(2027y / 9 / 5) + 4h, -4h, -3h); // 0:00 is left out, here and in Beirut
    City beirut(sys_days(2027y / 3 / 27) + 22h, 2h, 3h);
    struct Case {
        City& city;
        sys_seconds now, midnight;
    };
    // In Berlin 22:00 UTC is 0:00 on the 27th; the clocks go back that night, so the next midnight
    // comes 25 hours later, at 23:00 UTC. In Santiago 3:03 UTC is 23:03, and the next day starts
    // at 4:00 UTC, when local clocks jump from 0:00 to 1:00.
    const Case cases[] = {
        {berlin, sys_days(2024y / 10 / 26) + 21h + 59min, sys_days(2024y / 10 / 26) + 22h},
        {berlin, sys_days(2024y / 10 / 26) + 22h, sys_days(2024y / 10 / 27) + 23h},
        {berlin, sys_days(2024y / 12 / 31) + 12h, sys_days(2024y / 12 / 31) + 23h},
        {santiago, sys_days(2027y / 9 / 5) + 3h + 3min, sys_days(2027y / 9 / 5) + 4h},
        {santiago, sys_days(2027y / 9 / 5) + 4h, sys_days(2027y / 9 / 6) + 3h},
        {beirut, sys_days(2027y / 3 / 27) + 21h + 3min, sys_days(2027y / 3 / 27) + 22h},
    };
    for (const Case& each : cases) {
        engine::SetTimeSource(&each.city);
        each.city.now = each.now;
        EXPECT_EQ(TimeUtil::GetStartOfNextDay(), each.midnight.time_since_epoch().count()) << &each - cases;
        // The way to local time and back must give the same second, whichever offset applies.
        EXPECT_EQ(TimeUtil::ToUnixTimestamp(TimeUtil::LocalTime()), TimeUtil::GetUnixTimestampNow());
    }
    // The cities are locals, so the time source must not go on pointing at one of them.
    engine::SetTimeSource(&time);
}

TEST_F(Time, UnixSecondsAndFileTimes) {
    // Halves go to the even second: 2.5 becomes 2 and 3.5 becomes 4.
    EXPECT_EQ(TimeUtil::ToUnixTimestamp(engine::TimePoint(2500ms)), 2);
    EXPECT_EQ(TimeUtil::ToUnixTimestamp(engine::TimePoint(3500ms)), 4);
    EXPECT_EQ(TimeUtil::UnixTimeStampToDateTime(-5), engine::TimePoint(-5s));
    // Seconds beyond the range of a time point must end at its limits, not wrap around; the checks
    // below ask for a span of over 200 years.
    const engine::TimePoint last = TimeUtil::UnixTimeStampToDateTime(INT64_MAX);
    EXPECT_GT(last, sys_days(2100y / 1 / 1));
    EXPECT_GT(last - TimeUtil::UnixTimeStampToDateTime(INT64_MIN), 200 * years(1));
    EXPECT_GT(TimeUtil::ToUnixTimestamp(last), TimeUtil::GetUnixTimestampNow());
    // File times count steps of 100 nanoseconds, so the one second here makes up 10000000 of this
    // value.
    EXPECT_EQ(TimeUtil::ToFileTime(engine::TimePoint(1s)), 116444736010000000);
    EXPECT_EQ(TimeUtil::FromFileTime(116444736010000000), engine::TimePoint(1s));
    EXPECT_EQ(TimeUtil::ToFileTime({}), 0);
    for (const int64_t bad : {int64_t(0), int64_t(-1), INT64_MAX})
        EXPECT_FALSE(TimeUtil::FromFileTime(bad));
}

TEST_F(Time, ShortDates) {
    EXPECT_EQ(TimeUtil::ToShortDateString(2024y / 3 / 5), "2024,3,5");
    EXPECT_EQ(TimeUtil::FromShortDateString("2024, 3 ,5"), 2024y / 3 / 5);
    for (const char* bad : {"", "2024,3", "2024,3,5,1", "2023,2,29", "2024,13,1", "a,3,5"})
        EXPECT_FALSE(TimeUtil::FromShortDateString(bad)) << bad;
}

TEST(Weeks, BeginOnMondayAndBelongToTheYearOfTheirThursday) {
    struct Case {
        year_month_day date;
        int week;
        int year;
    };
    // 1 January 2027 is a Friday. The Thursday of its week is 31 December 2026, so it belongs to
    // week 53 of 2026. 30 December 2024 is a Monday whose Thursday falls in 2025, so it is in week
    // 1 of 2025.
    const Case cases[] = {{2026y / 1 / 1, 1, 2026},   {2027y / 1 / 1, 53, 2026},   {2023y / 1 / 1, 52, 2022},
                          {2024y / 12 / 30, 1, 2025}, {2024y / 12 / 29, 52, 2024}, {2026y / 12 / 24, 52, 2026},
                          {2024y / 2 / 12, 7, 2024}};
    for (const Case& each : cases) {
        EXPECT_EQ(TimeUtil::GetWeekOfYear(each.date), each.week) << int(each.date.year());
        EXPECT_EQ(TimeUtil::GetYearFromWeek(each.week, each.date), each.year);
    }
    // The year times 100 plus the week, so such numbers sort by time.
    EXPECT_EQ(TimeUtil::GetWeekYearCombinedFormat(7, 2024), 202407);
}

TEST(Version, IsFoundInTextAndCompared) {
    struct Case {
        const char* text;
        std::optional<SemVer> version;
    };
    // A single character of whatever kind may separate the numbers, and earlier numbers take as
    // many digits as leave enough for the rest. "1.234" thus reads as 1, 2 and 4 with the 3 as
    // separator, and "12345" as 1, 3 and 5. A number that is too big makes the whole version
    // invalid.
    const Case cases[] = {{"1.10.0", SemVer{1, 10, 0}},
                          {"v1.2.3.4-beta", SemVer{1, 2, 3}},
                          {"1.234", SemVer{1, 2, 4}},
                          {"12345", SemVer{1, 3, 5}},
                          {"1.2", std::nullopt},
                          {"", std::nullopt},
                          {"1.99999999999.3", std::nullopt}};
    for (const Case& each : cases)
        EXPECT_EQ(SemVer::Parse(each.text), each.version) << each.text;
    // Parts compare as numbers; as text, "1.10.0" would come before "1.9.9".
    EXPECT_GT(SemVer::ParseOrZero("1.10.0"), SemVer::ParseOrZero("1.9.9"));
    EXPECT_EQ(SemVer::ParseOrZero("none"), SemVer());
}

} // namespace
