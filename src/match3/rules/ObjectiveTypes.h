// The designers' table of all that a level may ask for: content/data/ObjectiveTypes.json.
#pragma once
#include "match3/rules/ObjectiveType.h"

#include <string_view>

namespace game {

class ObjectiveTypes {
public:
    static void Describe(engine::Describer<ObjectiveTypes>& type);

    // None for an unknown id.
    const ObjectiveType* FindObjectiveType(std::string_view id) const;
    // The first type that names the kind among those it counts; empty when there is none.
    std::string_view FindObjectiveID(TileType type) const;

    std::vector<ObjectiveType> m_objectiveTypes;
    std::vector<DressAbilityTarget> m_fallbackTargets; // what boosters aim at when the objectives name nothing
};

} // namespace game
