// What an outfit is recommended for.
#pragma once
#include "engine/core/Type.h"

namespace game {

enum class RecommendationEnvironment { Campaign, Tournament, Replay };

} // namespace game

template <>
struct engine::EnumerationNames<game::RecommendationEnvironment> {
    static constexpr EnumerationValue values[] = {{"Campaign", 0}, {"Tournament", 1}, {"Replay", 2}};
};
