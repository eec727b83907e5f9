/*
 * Registers the table's fields by name and answers two look-ups by walking the list from the
 * front, so the earlier of two fitting entries wins.
 */
#include "match3/rules/ObjectiveTypes.h"

#include "engine/core/Describe.h"

#include <algorithm>

namespace game {

void ObjectiveTypes::Describe(engine::Describer<ObjectiveTypes>& type) {
    type.Field<&ObjectiveTypes::m_objectiveTypes>("m_objectiveTypes")
        .Field<&ObjectiveTypes::m_fallbackTargets>("m_fallbackTargets");
}

// The result points into m_objectiveTypes and goes stale once that vector reallocates.
const ObjectiveType* ObjectiveTypes::FindObjectiveType(std::string_view id) const {
    const auto found = std::find_if(m_objectiveTypes.begin(), m_objectiveTypes.end(),
                                    [id](const ObjectiveType& type) { return type.m_idString == id; });
    return found == m_objectiveTypes.end() ? nullptr : &*found;
}

// The view lasts no longer than the m_idString it looks into.
std::string_view ObjectiveTypes::FindObjectiveID(TileType tileType) const {
    for (const ObjectiveType& type : m_objectiveTypes)
        if (std::ranges::count(type.m_suitableTileTypes, tileType))
            return type.m_idString;
    return {};
}

} // namespace game
