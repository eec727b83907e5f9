#include "engine/text/Letters.h"

#include <memory>
#include <unicode/brkiter.h>
#include <unicode/unistr.h>

namespace engine {

namespace {
icu::UnicodeString Read(std::string_view text) {
    return icu::UnicodeString::fromUTF8({text.data(), int32_t(text.size())});
}
} // namespace

std::string ToSmallLetters(std::string_view text) {
    std::string result;
    return Read(text).toLower(icu::Locale::getRoot()).toUTF8String(result);
}

std::string TrimSpaces(std::string_view text) {
    std::string result;
    return Read(text).trim().toUTF8String(result);
}

std::vector<size_t> FindCharacterEnds(std::string_view text) {
    std::vector<size_t> ends;
    UErrorCode error = U_ZERO_ERROR;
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

} // namespace engine
