// When a new day begins for the player.
#pragma once
#include "framework/TimeUtil.h"

namespace game {

inline std::chrono::year_month_day GetLocalDate(LocalDateTime time) {
    return std::chrono::year_month_day(std::chrono::floor<std::chrono::days>(time));
}
// Of a time in Unix seconds, as his clock showed it then.
std::chrono::year_month_day GetLocalDate(int64_t seconds);

// Whether the second day is another one. A clock that was set back within its month brings none.
bool IsNewDay(std::chrono::year_month_day last, std::chrono::year_month_day today);

} // namespace game
