// Times as clocks show them.
#pragma once
#include <cstdint>
#include <string>

namespace game {

struct TimeToText {
    // "02:05", "01:01:01" from an hour on, "01:01:01:01" from a day on. A negative time shows as none.
    static std::string GetTimeFromSeconds(int64_t seconds);
};

} // namespace game
