// Times as clocks show them, and as people say them.
#pragma once
#include <cstdint>
#include <string>

namespace game {

struct TimeToText {
    // "02:05", "01:01:01" from an hour on, "01:01:01:01" from a day on. A negative time shows as none.
    static std::string GetTimeFromSeconds(int64_t seconds);
    // "1 d 4 h", "2 min": days, hours or minutes that are none stay away. In the player's language.
    static std::string GetDuration(int64_t minutes);
};

struct SecondsToCountdown {
    // "01:00:00"; with days "1:01:00:00" from a day on, else the hours go on.
    static std::string Convert(int64_t seconds, bool useDays);
};

} // namespace game
