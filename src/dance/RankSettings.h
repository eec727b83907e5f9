// The ranks that a player climbs with dance stars: content/data/RankSettings.json.
#pragma once
#include "engine/core/Describe.h"

#include <string>
#include <vector>

namespace game {

struct RankSettings {
    static void Describe(engine::Describer<RankSettings>& type);

    enum class RankType : int32_t {
        Beginner,
        Apprentice,
        Rookie, // from here on there are tournaments
        Amateur,
        SemiPro,
        Professional,
        Champion,
        Conqueror,
        Ultimate,
        Legend,
    };
    struct Rank {
        static void Describe(engine::Describer<Rank>& type);

        game::RankSettings::RankType RankType = game::RankSettings::RankType::Beginner;
        std::string RankName; // a term: shown as "<" + RankName + ">"
        int StarsNeeded = 0;
        std::string TournamentDanceStarConfig; // the backend's name for the tournaments of this rank
    };

    std::vector<Rank> m_ranks; // from the lowest to the highest, the first one for 0 stars
};

} // namespace game

template <>
struct engine::EnumerationNames<game::RankSettings::RankType> {
    static constexpr EnumerationValue values[] = {
        {"Beginner", 0},     {"Apprentice", 1}, {"Rookie", 2},    {"Amateur", 3},  {"SemiPro", 4},
        {"Professional", 5}, {"Champion", 6},   {"Conqueror", 7}, {"Ultimate", 8}, {"Legend", 9},
    };
};
