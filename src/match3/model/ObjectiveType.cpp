/*
 * Pairs the fields of an objective type with the names under which the engine's Describer knows
 * them. Each Field call returns something the next can be chained to, so the whole description is
 * one expression. The names are plain strings: renaming a member does not change its string, and
 * the two must be kept in step by hand.
 */
#include "match3/model/ObjectiveType.h"

#include "engine/core/Describe.h"

namespace game {

void ObjectiveType::Describe(engine::Describer<ObjectiveType>& type) {
    type.Field<&ObjectiveType::m_idString>("m_idString")
        .Field<&ObjectiveType::m_collectionType>("m_collectionType")
        .Field<&ObjectiveType::m_suitableTileColours>("m_suitableTileColours")
        .Field<&ObjectiveType::m_suitableTileTypes>("m_suitableTileTypes")
        .Field<&ObjectiveType::m_unsuitableTileTypes>("m_unsuitableTileTypes")
        .Field<&ObjectiveType::m_suitableTileProperties>("m_suitableTileProperties")
        .Field<&ObjectiveType::m_suitableBoosterTypes>("m_suitableBoosterTypes")
        .Field<&ObjectiveType::m_sprite>("m_sprite")
        .Field<&ObjectiveType::m_flySprite>("m_flySprite")
        .Field<&ObjectiveType::m_objectivesBannerText>("m_objectivesBannerText")
        .Field<&ObjectiveType::m_objectivesBannerText2>("m_objectivesBannerText2")
        .Field<&ObjectiveType::m_boosterTargetting>("m_boosterTargetting")
        .Field<&ObjectiveType::m_spriteTerm>("m_spriteTerm");
}

} // namespace game
