/*
 * Puts the family as given and the name in capitals between angle brackets.
 */
#include "framework/MakeTerm.h"

#include <cctype>

namespace game {

std::string MakeTerm(std::string_view family, std::string_view name) {
    std::string term = "<" + std::string(family);
    // Unsigned, since std::toupper is undefined for negative values.
    for (const unsigned char letter : name)
        term += char(std::toupper(letter));
    return term + ">";
}

} // namespace game
