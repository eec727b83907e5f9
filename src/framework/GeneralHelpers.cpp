#include "framework/GeneralHelpers.h"

#include <fmt/format.h>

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

} // namespace game
