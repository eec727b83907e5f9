/*
 * Changes case, trims and splits texts with the help of ICU. Case and trimming go through a UTF-16
 * copy, while the search for character ends reads the UTF-8 itself and so yields byte offsets. The
 * root locale keeps results the same in every language.
 */
#include "engine/text/Letters.h"

#include <memory>
#include <unicode/brkiter.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace engine {

namespace {
icu::UnicodeString Read(std::string_view text) {
    return icu::UnicodeString::fromUTF8({text.data(), int32_t(text.size())});
}
} // namespace

std::string ToSmallLetters(std::string_view text) {
    std::string result;
    // A Turkish locale would turn "I" into a dotless letter.
    return Read(text).toLower(icu::Locale::getRoot()).toUTF8String(result);
}

std::string TrimSpaces(std::string_view text) {
    std::string result;
    return Read(text).trim().toUTF8String(result);
}

std::vector<size_t> FindCharacterEnds(std::string_view text) {
    std::vector<size_t> ends;
    UErrorCode error = U_ZERO_ERROR;
    // One iterator serves all calls and holds the text of the current one, so calls must not
    // overlap.
    static const std::unique_ptr<icu::BreakIterator> breaker(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), error));
    UText* const view = utext_openUTF8(nullptr, text.data(), int64_t(text.size()), &error);
    if (breaker && U_SUCCESS(error)) {
        breaker->setText(view, error);
        breaker->first();
        for (int32_t end = breaker->next(); end != icu::BreakIterator::DONE; end = breaker->next())
            ends.push_back(size_t(end)); // of a UTF-8 text they are bytes
    }
    utext_close(view);
    return ends;
}

char32_t GetLetter(std::string_view character) {
    const icu::UnicodeString text = Read(character);
    // Takes a whole code point, even one that needs two UTF-16 units. An "e" followed by a
    // combining accent gives "e"; an empty text or a lone zero-width joiner gives 0.
    const UChar32 first = text.isEmpty() ? 0 : text.char32At(0);
    return u_hasBinaryProperty(first, UCHAR_DEFAULT_IGNORABLE_CODE_POINT) ? 0 : char32_t(first);
}

} // namespace engine
