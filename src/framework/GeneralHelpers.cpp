#include "framework/GeneralHelpers.h"

#include "engine/data/Translations.h"

#include <fmt/format.h>
#include <unicode/numberformatter.h>

namespace game {

std::string GeneralHelpers::FormatNumber(int64_t number) {
    constexpr int64_t thousand = 1000, million = 1000 * thousand, billion = 1000 * million;
    if (number < 100 * thousand)
        return std::to_string(number);
    if (number < million)
        return fmt::format("{}K", number / thousand);
    const int64_t unit = number < billion ? million : billion;
    const int64_t hundredths = number / (unit / 100) + (number % (unit / 100) >= unit / 200);
    return fmt::format("{}.{:02}{}", hundredths / 100, hundredths % 100, unit == million ? 'M' : 'B');
}

std::string GeneralHelpers::FormatWithGroups(int64_t number) {
    UErrorCode error = U_ZERO_ERROR;
    const icu::Locale locale(engine::Translations::GetLanguage().code.c_str());
    std::string text;
    icu::number::NumberFormatter::withLocale(locale).formatInt(number, error).toString(error).toUTF8String(text);
    return text;
}

} // namespace game
