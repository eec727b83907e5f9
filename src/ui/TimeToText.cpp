/*
 * Breaks a count of seconds or minutes into units by whole division. The two clock forms pad the
 * digits themselves, while GetDuration only strings tags together and has I2Tags::Expand fill in
 * words and numbers.
 */
#include "ui/TimeToText.h"

#include "ui/I2Tags.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

std::string TimeToText::GetTimeFromSeconds(int64_t seconds) {
    seconds = std::max<int64_t>(seconds, 0);
    const int64_t minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
    std::string text;
    if (days > 0)
        text += fmt::format("{:02}:", days);
    // These are all the hours, not those of the day, so a whole day keeps its field: 86400 gives
    // "01:00:00:00".
    if (hours > 0)
        text += fmt::format("{:02}:", hours % 24);
    return text + fmt::format("{:02}:{:02}", minutes % 60, seconds % 60);
}

std::string TimeToText::GetDuration(int64_t minutes) {
    const StringVariableContextDictionary parts = {
        {"DAYS", minutes / (24 * 60)}, {"HOURS", minutes / 60 % 24}, {"MINS", minutes % 60}};
    std::string text;
    if (minutes >= 24 * 60)
        text += "<TIMER_D> ";
    if (minutes / 60 % 24 > 0)
        text += "<TIMER_H> ";
    if (minutes % 60 > 0 || text.empty())
        text += "<TIMER_M> ";
    // Takes off the space after the last tag. The minutes tag steps in when no other was added, so
    // there is always one.
    text.pop_back();
    return I2Tags::Expand(text, &parts).value_or("");
}

std::string SecondsToCountdown::Convert(int64_t seconds, bool useDays) {
    const int64_t days = useDays ? seconds / 86400 : 0;
    const int64_t rest = seconds - days * 86400;
    return (days ? fmt::format("{}:", days) : "") + fmt::format("{:02}:{:02}:{:02}", rest / 3600, rest / 60 % 60, rest % 60);
}

} // namespace game
