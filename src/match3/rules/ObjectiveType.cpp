#include "match3/rules/ObjectiveType.h"

#include "engine/core/Describe.h"

#include <algorithm>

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

bool ObjectiveType::IsSuitable(TileColour colour, const TileProperties& properties, bool spawned) const {
    const auto has = [](const auto& list, auto value) { return std::find(list.begin(), list.end(), value) != list.end(); };
    if (m_collectionType == (spawned ? ObjectiveCollectionType::Destroy : ObjectiveCollectionType::Create))
        return false;
    if ((!m_suitableTileColours.empty() && !has(m_suitableTileColours, colour)) ||
        (!m_suitableTileTypes.empty() && !has(m_suitableTileTypes, properties.m_tileType)) ||
        has(m_unsuitableTileTypes, properties.m_tileType))
        return false;
    return m_suitableTileProperties.empty() ||
           std::any_of(m_suitableTileProperties.begin(), m_suitableTileProperties.end(),
                       [&](TileProperty property) { return properties.HasProperty(property); });
}

bool ObjectiveType::IsSuitableBooster(int boosterType) const {
    return std::find(m_suitableBoosterTypes.begin(), m_suitableBoosterTypes.end(), boosterType) != m_suitableBoosterTypes.end();
}

} // namespace game
