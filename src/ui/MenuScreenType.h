// The screens of the menu, in their order from left to right.
#pragma once
#include "engine/core/Type.h"

namespace game {

enum class MenuScreenType { Progress, Tournament, Play, Wardrobe, Shop, Any };

} // namespace game

template <>
struct engine::EnumerationNames<game::MenuScreenType> {
    static constexpr EnumerationValue values[] = {{"Progress", 0}, {"Tournament", 1}, {"Play", 2},
                                                  {"Wardrobe", 3}, {"Shop", 4},       {"Any", 5}};
};
