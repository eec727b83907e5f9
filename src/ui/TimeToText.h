// Times as clocks show them.
#pragma once
#include <cstdint>
#include <string>

namespace game {

struct TimeToText {
    // "02:05", "01:01:01" from an hour on, "01:01:01:01" from a day on. A negative time shows as none.
    static std::string GetTimeFromSeconds(int64_t seconds);
};

struct SecondsToCountdown {
    // "01:00:00"; with days "1:01:00:00" from a day on, else the hours go on.
    static std::string Convert(int64_t seconds, bool useDays);
};

} // namespace game
