/*
 * Takes a version out of a text by regular expression and reads its three groups as numbers.
 */
#include "framework/SemVer.h"

#include "framework/NumberText.h"

#include <regex>

namespace game {

std::optional<SemVer> SemVer::Parse(std::string_view text) {
    // Built once and kept. Each bare dot matches any one character: "1-10-0" gives 1, 10, 0.
    static const std::regex pattern("([0-9]+).([0-9]+).([0-9]+)");
    constexpr size_t longest = 100; // the search takes stack with the length
    std::cmatch match;
    if (!std::regex_search(text.data(), text.data() + std::min(text.size(), longest), match, pattern))
        return std::nullopt;
    const auto major = ParseInt(match[1].str()), minor = ParseInt(match[2].str()), patch = ParseInt(match[3].str());
    // Digits beyond the range of int32_t end here.
    if (!major || !minor || !patch)
        return std::nullopt;
    return SemVer{*major, *minor, *patch};
}

} // namespace game
