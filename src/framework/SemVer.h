// Versions of the app, as "1.10.0".
#pragma once
#include <compare>
#include <optional>
#include <string_view>

namespace game {

struct SemVer {
    int Major = 0;
    int Minor = 0;
    int Patch = 0;

    auto operator<=>(const SemVer&) const = default;

    // The first three numbers with one character between them, wherever they stand in the text.
    static std::optional<SemVer> Parse(std::string_view text);
    static SemVer ParseOrZero(std::string_view text) { return Parse(text).value_or(SemVer()); }
};

} // namespace game
