/*
 * Reads a fraction from the start of a text with the C library under a fixed "C" locale, and
 * returns how many characters it took.
 */
#include "engine/core/ReadNumber.h"

#include <cerrno>
#include <cmath>
#include <cstdlib>
#include <locale.h>
#include <string>
#if __has_include(<xlocale.h>)
#include <xlocale.h> // where some systems keep the functions for a given locale
#endif

namespace engine::detail {

namespace {

template <class Number>
size_t Read(std::string_view text, Number& number, Number (*read)(const char*, char**, locale_t)) {
    static const locale_t kPlain = newlocale(LC_ALL_MASK, "C", nullptr);
    if (text.empty() || text[0] == '+' || isspace(uint8_t(text[0])))
        return 0;
    // The copy also supplies the ending zero that the C functions need and a string_view may lack.
    const std::string digits(text.substr(0, text.find_first_of("xX"))); // 0x10 is a 0 with something behind it
    char* end = nullptr;
    errno = 0;
    number = read(digits.c_str(), &end, kPlain);
    // ERANGE may also come with a tiny but nonzero result, which is kept; only infinity and zero
    // are refused.
    const bool isOutOfRange = errno == ERANGE && (number == 0 || std::isinf(number));
    return isOutOfRange ? 0 : size_t(end - digits.c_str());
}

} // namespace

size_t ReadFraction(std::string_view text, float& number) {
    return Read(text, number, &strtof_l);
}
size_t ReadFraction(std::string_view text, double& number) {
    return Read(text, number, &strtod_l);
}

} // namespace engine::detail
