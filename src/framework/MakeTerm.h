// Terms that belong to a kind of something.
#pragma once
#include <string>
#include <string_view>

namespace game {

// As texts name it: "DANCE_" and "Tango" make "<DANCE_TANGO>".
std::string MakeTerm(std::string_view family, std::string_view name);

} // namespace game
