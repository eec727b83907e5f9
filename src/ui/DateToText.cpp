/*
 * Turns dates and times into text in the language of the translations, by way of ICU. Both kinds
 * of input reach the first Format as a moment to be read in GMT: a calendar date becomes noon of
 * that day, and a time is first moved by the player's offset.
 */
#include "ui/DateToText.h"

#include "engine/data/Translations.h"

#include <unicode/smpdtfmt.h>

namespace game {

namespace {

// Takes ownership of the format, and answers an empty string when there is none.
std::string Format(engine::TimePoint time, icu::DateFormat* formatToDelete) {
    const std::unique_ptr<icu::DateFormat> format(formatToDelete);
    if (!format)
        return {};
    // Callers have already applied the local offset; another zone here would shift the time twice.
    format->setTimeZone(*icu::TimeZone::getGMT());
    icu::UnicodeString text;
    format->format(UDate(std::chrono::duration_cast<std::chrono::milliseconds>(time.time_since_epoch()).count()), text);
    std::string result;
    return text.toUTF8String(result);
}

std::string Format(std::chrono::year_month_day date, icu::DateFormat* formatToDelete) {
    return Format(engine::TimePoint(std::chrono::sys_days(date) + std::chrono::hours(12)), formatToDelete);
}

icu::Locale GetLocale() {
    return icu::Locale(engine::Translations::GetLanguage().code.c_str());
}

} // namespace

std::string DateToText::GetLongDate(std::chrono::year_month_day date) {
    return Format(date, icu::DateFormat::createDateInstance(icu::DateFormat::LONG, GetLocale()));
}

std::string DateToText::GetDateAndTime(engine::TimePoint time) {
    const engine::TimePoint local = time + engine::GetTimeSource().GetLocalOffset(time);
    return Format(local, icu::DateFormat::createDateTimeInstance(icu::DateFormat::FULL, icu::DateFormat::SHORT, GetLocale()));
}

// LLLL is the stand-alone form of the month, for languages that inflect it beside a day.
std::string DateToText::GetMonth(std::chrono::year_month_day date) {
    UErrorCode error = U_ZERO_ERROR;
    return Format(date, new icu::SimpleDateFormat("LLLL", GetLocale(), error));
}

} // namespace game
