// Star levels: each star that the player ever won is one.
#pragma once
#include "framework/InstantMessageSystem.h"
#include "match3/rules/Match3Settings.h"

#include <string_view>

namespace game {

// The way to the next milestone. Past the last one there is no span.
struct StarLevelMilestones {
    const StarLevelMilestone* milestone = nullptr;
    int span = 0; // stars between the milestone before it and this one

    static StarLevelMilestones GetMilestone(const std::vector<StarLevelMilestone>& milestones, int stars);
};

// Counting up those that a level has brought.
struct StarLevels {
    static constexpr std::string_view STARLEVEL_START_MESSAGE = "STARLEVEL_START"; // with the parameters below
    static constexpr std::string_view STARLEVEL_FILL_MESSAGE = "STARLEVEL_FILL";
    static constexpr std::string_view STARLEVEL_INCREASE_MESSAGE = "STARLEVEL_INCREASE"; // once a star
    static constexpr std::string_view STARLEVEL_END_MESSAGE = "STARLEVEL_END";

    struct LevelInstantMessageParameters final : InstantMessageSystem::Parameters {
        LevelInstantMessageParameters(int previousStarLevel, int noofNewStars) :
            m_previousStarLevel(previousStarLevel), m_noofNewStars(noofNewStars) {}
        int m_previousStarLevel;
        int m_noofNewStars;
    };
};

} // namespace game
