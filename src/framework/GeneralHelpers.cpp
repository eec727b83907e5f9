/*
 * Writes numbers the way the player's language does, through ICU, and helps with labels and
 * rectangles. GetFormat asks for the current language at each call, so a change of language shows
 * in the next text. FormatWithGroups spares ICU the frequent case: GetGroupSeparator learns the
 * separator once per language, and the digits are then placed by hand.
 */
#include "framework/GeneralHelpers.h"

#include "engine/core/RectTransform.h"
#include "engine/data/Translations.h"
#include "engine/text/Text.h"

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

// Between groups of three digits in the player's language; none when it writes numbers in another way.
char GetGroupSeparator() {
    static std::string s_language;
    static char s_separator = 0;
    if (const std::string& language = engine::Translations::GetLanguage().code; language != s_language) {
        s_language = language;
        const std::string text = Format(1'234'567, GetFormat());
        // Nine bytes are seven digits and two separators of one byte each. A separator that takes
        // more bytes in UTF-8 fails here and leaves the work to ICU.
        const char separator = text.size() == 9 ? text[1] : '\0';
        const std::string grouped = {'1', separator, '2', '3', '4', separator, '5', '6', '7'};
        // The whole text must match, which rules out other digits and groupings such as 12,34,567.
        // The second test rules out languages that leave four digits ungrouped, as Spanish does:
        // 1234 has four bytes there, not five.
        s_separator = text == grouped && Format(1234, GetFormat()).size() == 5 ? separator : '\0';
    }
    return s_separator;
}

} // namespace

engine::Vector3 GeneralHelpers::GetCenter(const engine::RectTransform& rect) {
    // Opposite corners, so their mean is the middle even of a turned rectangle.
    const std::array<engine::Vector3, 4> corners = rect.GetWorldCorners();
    return (corners[0] + corners[2]) * 0.5f;
}

void GeneralHelpers::SetAndEnableText(engine::Text* label, std::string_view words) {
    if (!label)
        return;
    if (!words.empty())
        label->SetText(words);
    label->GetObject().SetActive(!words.empty());
}

std::string GeneralHelpers::FormatNumber(int64_t number) {
    constexpr int64_t kThousand = 1000, kMillion = 1000 * kThousand, kBillion = 1000 * kMillion;
    // Negative numbers of any size end here too and are written in full.
    if (number < 100 * kThousand)
        return std::to_string(number);
    // Whole division cuts and doesn't round: 199,999 becomes 199K.
    if (number < kMillion)
        return std::to_string(number / kThousand) + 'K';
    const bool isInMillions = number < kBillion;
    // Half is rounded up, so 1,245,000 becomes 1.25M; ICU's default, half to even, would give
    // 1.24M.
    return Format(number, GetFormat()
                              .scale(icu::number::Scale::powerOfTen(isInMillions ? -6 : -9))
                              .precision(icu::number::Precision::fixedFraction(2))
                              .roundingMode(UNUM_ROUND_HALFUP)
                              .grouping(UNUM_GROUPING_OFF)) +
           (isInMillions ? 'M' : 'B');
}

std::string GeneralHelpers::FormatPercent(int tenths) {
    // The percent unit only adds the sign and doesn't multiply, so the scale alone turns 125 into
    // 12.5.
    return Format(tenths, GetFormat()
                              .unit(icu::MeasureUnit::getPercent())
                              .scale(icu::number::Scale::powerOfTen(-1))
                              .precision(icu::number::Precision::fixedFraction(1)));
}

std::string GeneralHelpers::FormatWithGroups(int64_t number) {
    const char separator = GetGroupSeparator();
    if (!separator || number < 0)
        return Format(number, GetFormat());
    char text[32]; // scores run up every frame
    char* start = std::end(text);
    // Fills the buffer from its end, lowest digit first: 1234 puts down 4, 3, 2, the separator,
    // then 1. The test for no digits yet makes 0 come out as "0". The longest number needs 19
    // digits and 6 separators, which fit into 32.
    for (int digits = 0; digits == 0 || number > 0; number /= 10, ++digits) {
        if (digits > 0 && digits % 3 == 0)
            *--start = separator;
        *--start = char('0' + number % 10);
    }
    return {start, std::end(text)};
}

} // namespace game
