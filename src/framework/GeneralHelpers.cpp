#include "framework/GeneralHelpers.h"

#include "engine/data/Translations.h"

#include <unicode/numberformatter.h>

namespace game {

namespace {

icu::number::LocalizedNumberFormatter GetFormat() {
    return icu::number::NumberFormatter::withLocale(icu::Locale(engine::Translations::GetLanguage().code.c_str()));
}

std::string Format(int64_t number, const icu::number::LocalizedNumberFormatter& format) {
    UErrorCode error = U_ZERO_ERROR;
    std::string text;
    format.formatInt(number, error).toString(error).toUTF8String(text);
    return text;
}

} // namespace

std::string GeneralHelpers::FormatNumber(int64_t number) {
    constexpr int64_t kThousand = 1000, kMillion = 1000 * kThousand, kBillion = 1000 * kMillion;
    if (number < 100 * kThousand)
        return std::to_string(number);
    if (number < kMillion)
        return std::to_string(number / kThousand) + 'K';
    const bool isInMillions = number < kBillion;
    return Format(number, GetFormat()
                              .scale(icu::number::Scale::powerOfTen(isInMillions ? -6 : -9))
                              .precision(icu::number::Precision::fixedFraction(2))
                              .roundingMode(UNUM_ROUND_HALFUP)
                              .grouping(UNUM_GROUPING_OFF)) +
           (isInMillions ? 'M' : 'B');
}

std::string GeneralHelpers::FormatPercent(int tenths) {
    return Format(tenths, GetFormat()
                              .unit(icu::MeasureUnit::getPercent())
                              .scale(icu::number::Scale::powerOfTen(-1))
                              .precision(icu::number::Precision::fixedFraction(1)));
}

std::string GeneralHelpers::FormatWithGroups(int64_t number) {
    return Format(number, GetFormat());
}

} // namespace game
