/*
 * Turns Unix seconds into a local calendar date and compares two such dates.
 */
#include "rewards/DayChange.h"

namespace game {

std::chrono::year_month_day GetLocalDate(int64_t seconds) {
    // Asked for that moment rather than for now, since daylight saving can change the offset.
    const auto offset = engine::GetTimeSource().GetLocalOffset(TimeUtil::UnixTimeStampToDateTime(seconds));
    return GetLocalDate(LocalDateTime(std::chrono::seconds(seconds) + offset));
}

bool IsNewDay(std::chrono::year_month_day last, std::chrono::year_month_day today) {
    return last.year() < today.year() || last.month() < today.month() || last.day() < today.day();
}

} // namespace game
