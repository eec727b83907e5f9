/*
 * Finds the tile colour that a clothes tag helps with, and fills the shared tables that board
 * setup and the objectives read through plain pointers. Load therefore has to come before any of
 * that work.
 */
#include "match3/levels/BoardGeneratorData.h"

#include "engine/core/Describe.h"
#include "match3/rules/BoardProperties.h"

namespace game {

void TileColourTags::Describe(engine::Describer<TileColourTags>& type) {
    type.Field<&TileColourTags::m_colours>("m_colours");
}

TileColour TileColourTags::GetColourBoosterColour(std::string_view tag) const {
    // The map's comparator is std::less<>, so a string_view is looked up without making a
    // std::string.
    const auto found = m_colours.find(tag);
    return found == m_colours.end() ? TileColourNone : found->second;
}

TileColour TileColourTags::GetColourBoosterColour(std::span<const std::string> tags) const {
    for (const std::string& tag : tags)
        if (const TileColour colour = GetColourBoosterColour(tag); colour != TileColourNone)
            return colour;
    return TileColourNone;
}

void BoardGeneratorData::Load() {
    if (!BoardProperties::ReferenceTiles)
        BoardProperties::ReferenceTiles = engine::Asset<game::ReferenceTiles>("ReferenceTiles");
    if (!ObjectiveTypes)
        ObjectiveTypes = engine::Asset<game::ObjectiveTypes>("ObjectiveTypes");
}

} // namespace game
